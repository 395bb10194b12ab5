// The rewards on a page of the battle selection: the chest, what every victory gives, and tokens of a creature. If the
// player lacks the key for the chest, the chest is shown as locked, and a tap on it offers keys.

#include <algorithm>

#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_view.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise_count.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/player_levels.h"
#include "frame/pop_up_handler.h"
#include "loot/battle_rollables.h"
#include "loot/rollable_managers.h"
#include "map/farming.h"
#include "monsters/view/monster_tokens.h"
#include "navigation/state_manager.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/key_purchase_before_battle_popup.h"
#include "shop/missing_money.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

MedalQuality MedalOf(const BattleTableEntry& battle, BattleTier tier) {
    // The flag goes along with the PID, as the medal is looked up by both.
    const bool is_main = ExtensionMethods::IsMainNode(battle.BattleType);
    return DataLayer::Instance()->UserGameData->GetBattleMedalEarned(battle.PID, tier, is_main);
}

int TokensFound(int battle, BattleTier tier) {
    // A negative count becomes 0, which FillTokenBar needs for its comparison with the maximum.
    return std::max(DataLayer::Instance()->UserGameData->MonsterTokensProgression->GetMonsterTokenCount(tier, battle),
                    0);
}

// A single battle may drop fewer tokens than it takes to summon the creature, so the tooltip names both numbers.
std::string ExplainTokens(const BattleTableEntry& battle, const ContentMonsterData& species) {
    const BattleTier tier = battle.UserSelectedTier();
    // There may be no rules for a rarity; the number needed to summon is then given as 0.
    const ContentTokensData* rules = MonsterTokens::RulesOf(species.Rarity);
    return Localise("LOC_BATTLE_SELECT_TOKENSAVAILABLE_TOOLTIP", TokensFound(battle.PID, tier),
                    UtilityMethods::GetMaxMonsterTokenOnNode(tier, species.RarityString),
                    rules ? rules->TokenRequiredToSummon : 0, species.InterfaceName,
                    WriteCount(MonsterTokens::Held(species.PID)));
}

}  // namespace

// Builds all reward sections anew, so it can run again for the same battle, as it does after keys
// are bought. The chest comes first, then the cards from the common table, then the token card is
// taken out of those, and at the end the labels and key buttons are set. SetupRaidButtons reads
// the visibility that is left here, so it has to run afterwards.
void BattleSelectContent::SetRewardCards(const BattleTableEntry& battle, BattleTier difficulty) {
    for (const auto& layout : {CommonRewardsGuaranteedTransform, CommonRewardsChanceTransform, ChestRewardTransform})
        if (layout) layout->DestroyChildren();
    RewardCards.clear();
    // The code below mostly switches sections on, and later asks whether the common section is
    // active. Without this reset, a section left over from the previous battle would still count.
    for (const auto& part : {CommonAndTokenRewardsParent, CommonRewardsParent, ChanceRewardsParent})
        SetShown(part, false);

    // The chest.
    const bool has_keys = BattleSelectView::OpensChest(battle, difficulty);
    // Any medal above Incomplete means the first victory is over, so the chest comes from
    // SecondaryRewards instead of FirstTimeRewards.
    const bool is_won = MedalOf(battle, difficulty) > MedalQuality::Incomplete;
    const std::string chest_table = ForTier(is_won ? battle.SecondaryRewards : battle.FirstTimeRewards, difficulty);
    const std::string chest = UtilityMethods::GetChestNameFromBattleRollableTable(chest_table);
    // An empty name means that this battle has no chest at this difficulty: the section stays
    // hidden and chestCard is null.
    SetShown(ChestRewardParent, !chest.empty());
    chestCard =
        chest.empty() ? nullptr : ChestSystem::Instance()->GenerateChestCard(chest, ChestRewardTransform, !has_keys);
    if (chestCard && has_keys)
        chestCard->TooltipOverride = Localise(is_won ? "TOOLTIP_CHEST_NO_KEY" : "TOOLTIP_CHEST_FIRST_TIME");
    else if (chestCard)
        chestCard->OnClick([this] { ShowPvPOrKeyBattlePrompt(); });

    // What a victory can give besides the chest.
    const auto table =
        BattleRewardsRollableManager::Instance()->GetTable(ForTier(battle.CommonRewards, difficulty, std::string()));
    if (table) {
        ChestSystem::Cards cards = ChestSystem::Instance()->GenerateCardsFromRollables(
            ForPreview(*table, PendingBattle), nullptr, {.HideQuantity = true, .NonChestReveal = true}, true);
        // Sorted before the cards are moved, since they enter the layout in the order of this
        // list.
        ChestSystem::PutInOrder(cards);
        for (const engine::Ref<ChestRewardCard>& card : cards) {
            card->GetObject()->SetParent(CommonRewardsGuaranteedTransform, engine::Keep::Local);
            // A token card doesn't open the common section, because it moves to its own section
            // below. If tokens are all that the table gives, the common section stays hidden.
            if (card->Reward.RewardType != ZXObjectType::MonsterToken) SetShown(CommonRewardsParent, true);
        }
        RewardCards = std::move(cards);
    }
    // Added only now, because the assignment above replaces the whole list.
    if (chestCard) RewardCards.push_back(chestCard);

    // Tokens have a section of their own: they drop only by chance, and each battle gives a limited number.
    const auto token = std::ranges::find_if(RewardCards, [](const engine::Ref<ChestRewardCard>& card) {
        return card->Reward.RewardType == ZXObjectType::MonsterToken;
    });
    const auto* species = token == RewardCards.end()
                              ? nullptr
                              : ContentLayer::GetDataObject<ContentMonsterData>((*token)->Reward.ObjectId);
    // A card whose creature isn't found counts as available, so it is kept, though without a bar
    // or a new tooltip.
    const bool are_here =
        !species || UtilityMethods::GetMaxMonsterTokenOnNode(battle.UserSelectedTier(), species->RarityString) > 0;
    if (token != RewardCards.end() && !are_here) {  // the rarest creatures drop none at normal difficulty
        (*token)->GetObject()->Destroy();
        // `token` is invalid after this, and nothing below uses it.
        RewardCards.erase(token);
    } else if (token != RewardCards.end()) {
        SetShown(ChanceRewardsParent, true);
        (*token)->GetObject()->SetParent(CommonRewardsChanceTransform, engine::Keep::Local);
        // FillTokenBar sets the bar and also tells whether all tokens of this battle are won,
        // which decides between the two tooltips.
        const bool all_won = species && FillTokenBar(battle.PID, battle.UserSelectedTier(), species->RarityString);
        if (species)
            (*token)->TooltipOverride =
                all_won ? Localise("LOC_BATTLE_SELECT_TOKENSCOMPLETE_TOOLTIP") : ExplainTokens(battle, *species);
    }
    // Done after the cards have been made from the table.
    if (table && table->OwningGroup) table->OwningGroup->ClearValueData();

    // ActiveSelf is the section's own switch. The parent is still hidden at this point, so its
    // visibility on screen would say nothing.
    const bool has_common = CommonRewardsParent && CommonRewardsParent->ActiveSelf();
    SetShown(CommonAndTokenRewardsParent, has_common || !chest.empty());
    SetShown(RewardChestUnavailableText, !has_keys);

    // Not the opposite of has_keys: that one is also true for a chest that opens without a key.
    // With 0 keys and such a chest, the chest looks open while the offer to buy keys is shown.
    const bool lacks_keys = !UtilityMethods::HasKeys();
    const bool is_endless = DataLayer::Instance()->UserBoosterData->IsBoosterActivated(BoosterType::EndlessKeys);
    SetShown(BuyKeysObject, lacks_keys);
    // A cost appears only if a key would really be spent: the player has keys, the booster for
    // endless keys is off, and there is a chest.
    for (const auto& cost : {KeyCost, RaidKeyCost}) SetShown(cost, !lacks_keys && !is_endless && !chest.empty());
    if (BuyKeysObject && lacks_keys) BuyKeysObject->SetSiblingIndex(int(BuyKeysObject->Parent()->Children().size()));
}

bool BattleSelectContent::FillTokenBar(int battleId, BattleTier tier, const std::string& monsterRarity) {
    const int won = TokensFound(battleId, tier);
    const int most = UtilityMethods::GetMaxMonsterTokenOnNode(tier, monsterRarity);
    // A maximum of 0 counts as all won, because `won` is at least 0. The function then returns
    // before the division below. Otherwise 2 tokens of 5 fill the bar to 0.4.
    const bool all_won = won >= most;
    SetShown(TokenRewardBarObject, !all_won);
    SetShown(TokenRewardComplete, all_won);
    if (all_won) return true;
    SetWords(TokenRewardValue, Localise("LOC_BATTLE_SELECT_TOKENSAVAILABLE", won, most));
    if (TokenRewardBar) TokenRewardBar->SetFillAmount(float(won) / float(most));
    return false;
}

// ---- Raids ----

void BattleSelectContent::SetupRaidButtons() {
    const bool has_rewards = CommonAndTokenRewardsParent && CommonAndTokenRewardsParent->ActiveSelf();
    // The medal is looked up only when rewards are shown, and PendingBattle must be set by then.
    // Gold brings the raid button, a lesser medal the inactive one, and Incomplete neither.
    const MedalQuality medal = has_rewards ? MedalOf(*PendingBattle, PendingDifficulty) : MedalQuality::Incomplete;
    SetShown(RaidButton, medal == MedalQuality::Gold);
    SetShown(RaidInactive, medal != MedalQuality::Gold && medal != MedalQuality::Incomplete);
}

void BattleSelectContent::CheckTicketsBeforeRaidEnter() {
    // Raid works with the battle stored in the view, so this page has to become the current one
    // first.
    BattleSelectView::Instance()->SetCurrentContentPanel(*this);
    // The callback runs the whole check again, so the raid starts only once no ticket is missing.
    if (!OfferMissingCurrency({ZXObjectType::RaidTicket, 1}, this, [this] { CheckTicketsBeforeRaidEnter(); }))
        BattleSelectView::Instance()->Raid();
}

// ---- Keys for the chest ----

void BattleSelectContent::ShowPvPOrKeyBattlePrompt() {
    // PurchasingKeyPack is used below without another check, so there must be a pack before the
    // question opens.
    if (!PickKeyPack()) return;
    const UserPvPData* arena = DataLayer::Instance()->PvPData.get();
    // Keys can be won in the arena only if its record exists, still allows keys, and the place is
    // open to the player. This also chooses the text of the question.
    const bool can_win = arena && arena->CanGetKeys() && FeatureController::IsPlaceOpen(State::PvPArena());
    auto* question = dynamic_cast<KeyPurchaseBeforeBattlePopup*>(PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::KeyWarning, "LOC_BSELECT_REFILLKEYS_TITLE",
        can_win ? "LOC_BSELECT_REFILLKEYS_ARENA" : "LOC_BSELECT_REFILLKEYS_BODY",
        UtilityMethods::LocaliseNumberSeperators(PurchasingKeyPack->GetCostValue()), PurchasingKeyPack->GetCostType()));
    // The cast gives null if no pop-up came or if it is of another type.
    if (!question) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    const int keys = KeysInPack();
    // If the shop has this pack, the icon is that of the pack, otherwise that of plain keys.
    const bool in_store = UtilityMethods::FirstRecord<ContentShopPackData>(
        [](const ContentShopPackData& pack) { return pack.TrackingID == "LOC_KEYS_IAP_1"; });
    const CurrencyIconTable& icons = *CurrencyIconTable::Instance();
    question->SetExtraDetails(keys,
                              in_store ? icons.GetCurrencyIcon(ZXObjectType::ShopPack, keys, PurchasingKeyPack->PID)
                                       : icons.GetCurrencyIcon(ZXObjectType::Key, keys),
                              "LOC_MORE_KEYS_ARENA_REDIRECT");

    // The cancel button leads to the arena, if keys can be won there.
    BindKeyPurchase(*question, [this] { MoveToPvP(); });
    // The button is hidden when there is nothing to win, because its action would still lead to
    // the arena.
    if (question->Cancel) question->Cancel->GetObject()->SetActive(can_win);
}

void BattleSelectContent::MoveToPvP() {
    CloseKeyQuestion();
    StateManager::ChangeState<State::PvPArena>();
}

void BattleSelectContent::OnKeysBought() {
    // New keys can unlock the chest and change the key buttons, so the cards are built again.
    if (PendingBattle) SetRewardCards(*PendingBattle, PendingDifficulty);
}

}  // namespace game
