/*
 * Decides whether a battle item would do any good now, spends it, and asks before buying more.
 * ReasonNotToUse() is the centre: it compares the item's effect with the state of the player's
 * team and board, and returns a text id, or nothing if the item may be used. CanHelp() just asks
 * for that answer, while Use() also shows it to the player. If nothing stands in the way, Use()
 * takes one item from the stock, reports that, and then starts the effect in the battle.
 * AskToBuy() needs no battle and passes an agreed purchase to the shop.
 */
#include "combat/hud/consumables.h"

#include <algorithm>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "data/rules/stats.h"
#include "engine/base/text.h"
#include "online/orvane_accounts.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"

namespace game::consumables {

// Without loaded records the answer is 0, the same as for an item that has run out.
int Held(unsigned pid) {
    const DataLayer* records = DataLayer::Instance();
    return records && records->UserCurrencyData ? records->UserCurrencyData->GetCurrency(ZXObjectType::Consumable, pid)
                                                : 0;
}

namespace {

// Health is a fraction, so 1 is full and 0.99 is still hurt. Missing and fallen members are
// treated as healthy, because the question is whether somebody still standing needs healing.
bool IsWell(const CombatantBase* combatant) {
    return !combatant || combatant->IsKnockedOut() || combatant->CurrentHealthPercentage() >= 1;
}

// Whether a cure would help, because a modifier that it ends is harmful. It ends those that act at the start or end of
// turns, unless they last the whole battle.
bool HasAilment(const CombatantBase& combatant) {
    const auto lasting = CombatEffectResolver::Instance()->GetActiveModifiers(combatant);
    return std::ranges::any_of(lasting, [](const ICombatModifierBase* modifier) {
        const bool is_wiped = modifier->LifetimePhase == ModifierLifetimePhase::TurnStart ||
                              modifier->LifetimePhase == ModifierLifetimePhase::TurnEnd;
        return is_wiped && !modifier->IsPersistent() && modifier->IsHarmful();
    });
}

// Whether an item acts only on the creature on the field, and is useless if that has fallen.
bool IsForFront(const ContentConsumableData& item) {
    const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(item.CombatEffect);
    // An effect without modifiers passes too, since all_of is true for an empty list; an item
    // without effect data doesn't.
    return effect && std::ranges::all_of(effect->Modifiers, [](const CombatModifierInstanceData& modifier) {
               return modifier.ScopeType == ModifierScope::Self;
           });
}

// Returns the id of a text that says why an item would be wasted now, such as healing for a healthy creature. Otherwise
// empty.
std::string ReasonNotToUse(unsigned pid) {
    const auto* item = ContentLayer::GetDataObject<ContentConsumableData>(pid);
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const TeamBase* team = flow ? flow->LeftTeam.Get() : nullptr;
    const CombatantBase* in_front = team ? team->NextInFront() : nullptr;  // items act only after a running switch
    // Outside a battle or for an unknown id there is no objection, so CanHelp() is true there.
    // Use() has its own check for a running battle.
    if (!item || !in_front) return "";
    // Comes before the health checks, because IsWell() treats a fallen creature as healthy, and
    // the player would be told the wrong reason.
    if (in_front->IsKnockedOut() && IsForFront(*item)) return "LOC_ITEM_FRONT_DOWN";
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const bool all_are_well =
        std::ranges::all_of(team->Combatants, [](const auto& member) { return IsWell(member.Get()); });
    const bool has_fallen =
        std::ranges::any_of(team->Combatants, [](const auto& member) { return member && member->IsKnockedOut(); });
    // With one member fallen and the others at full health, everybody passes IsWell(), but the
    // text has to differ from that for a team without losses.
    const char* nobody_hurt = has_fallen ? "LOC_ITEM_OTHERS_WELL" : "LOC_ITEM_NOBODY_HURT";
    switch (item->CombatEffect) {
        case EffectType::ConsumableHealLow:
        case EffectType::ConsumableHealHigh:
        case EffectType::ConsumableHealFull:
            // With the front at full health and a partner at 40%, this reports
            // LOC_ITEM_FRONT_WELL, whereas the team heal below is allowed.
            return all_are_well ? nobody_hurt : IsWell(in_front) ? "LOC_ITEM_FRONT_WELL" : "";
        case EffectType::ConsumableHealTeamHigh:
            return all_are_well ? nobody_hurt : "";
        case EffectType::ConsumableSpecialCharge:
            return in_front->SpecialIsReady() ? "LOC_ITEM_RING_FULL" : "";
        case EffectType::ConsumableCure:
            return HasAilment(*in_front) ? "" : "LOC_ITEM_NOTHING_AILS";
        case EffectType::ConsumableElementSwap:
            return board && !board->ElementsToSwap() ? "LOC_ITEM_NOTHING_TO_PAINT" : "";
        case EffectType::ConsumableBoardClear:  // also readies the Keeper's special, which the arena doesn't have
            return Global::BattleMode == BattleModeType::PvP ? "LOC_ITEM_NO_LANTERN"
                   : flow->ProtagonistSpecialActivated       ? "LOC_ITEM_LANTERN_READY"
                                                             : "";
        default:
            return "";
    }
}

engine::Sprite IconOf(const ContentConsumableData& item) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Consumable, item.Quantity, item.PID);
}

// False if there is no battle or it has no activation panel, so Use() spends nothing then.
bool CanUseItems() {
    const CombatSystemBase* battle = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    return battle && battle->ConsumableActivationPanel && battle->ConsumableActivationPanel->IsEnabled;
}

}  // namespace

bool CanHelp(unsigned pid) {
    return ReasonNotToUse(pid).empty();
}

// The checks run before anything is spent: an early return leaves the stock, the statistics and
// the battle as they were.
void Use(unsigned pid) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance && board->GameBoardInstance->IsInConsumable()) return;  // an item is at work
    if (!CanUseItems()) return;  // it may be the enemy's turn by now, and the item would act on the enemy
    if (const std::string reason = ReasonNotToUse(pid); !reason.empty())
        return InformationPopUp::ShowInfoPopUp("LOC_ITEM_STAYS", reason, InformationType::Neutral, false);
    const bool arena = Global::BattleMode == BattleModeType::PvP;
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    const std::string battle = story && story->BattleData ? engine::ToText(story->BattleData->PID) : "";
    // A reward of -1 takes one item away: with 3 held, 2 are left. The source data is the battle's
    // id, empty if there is no battle data, or PvP in the arena.
    RewardReceiver::ApplyReward({.RewardType = ZXObjectType::Consumable,
                                 .Quantity = -1,
                                 .ObjectId = pid,
                                 .TrackingSource = arena ? RewardSourceType::Arena : RewardSourceType::Battle,
                                 .TrackingSourceData = arena ? "PvP" : battle});
    const std::string user = OrvaneAccounts::UserID();
    Dispatcher::Send(
        MUseCurrency::CMsg{.UserID = user, .RewardType = ZXObjectType::Consumable, .AmountUsed = 1, .PID = pid});
    Stats::LogStat(user, StatType::UseBattleItem, 1);
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->TriggerConsumable(pid);
}

void AskToBuy(const engine::RefTarget* owner, const ContentConsumableData& item, bool with_description,
              std::function<void()> on_buy) {
    PurchaseConfirmation* question = ShopUserInterface::Instance()->ShowPurchaseConfirmation(
        IconOf(item), item.InterfaceName, UtilityMethods::LocaliseNumberSeperators(item.GetCostValue()),
        WriteAmount(item.Quantity), item.GetCostType(), with_description ? item.InterfaceDescription : "", true);
    // Without a question there is no purchase, and on_buy isn't called.
    if (!question) return;
    // The handler holds a reference to the item, not a copy, so the item must stay alive until the
    // player has answered.
    question->WhenAnswered(owner, [&item, on_buy = std::move(on_buy)] {
        // Runs before the purchase is sent, so what the caller sets up here is ready when the shop
        // answers.
        if (on_buy) on_buy();
        Shop::Instance()->PurchaseItem(item);
    });
}

}  // namespace game::consumables
