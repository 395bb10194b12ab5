#include "combat/hud/consumables.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "data/util/object_type.h"
#include "engine/base/text.h"
#include "meta/stats.h"
#include "persistence/orvane_accounts.h"
#include "rewards/reward_receiver.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"

namespace game::consumables {

int Held(unsigned pid) {
    const DataLayer* records = DataLayer::Instance();
    return records && records->UserCurrencyData ? records->UserCurrencyData->GetCurrency(ZXObjectType::Consumable, pid)
                                                : 0;
}

void Use(unsigned pid, bool counts_for_quests) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance && board->GameBoardInstance->IsInConsumable()) return;  // a second tap
    const bool arena = Global::BattleMode == BattleModeType::PvP;
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    const std::string battle = story && story->BattleData ? engine::ToText(story->BattleData->PID) : "";
    RewardReceiver::ApplyReward({.RewardType = ZXObjectType::Consumable,
                                 .Quantity = -1,
                                 .ObjectId = pid,
                                 .TrackingSource = arena ? RewardSourceType::Arena : RewardSourceType::Battle,
                                 .TrackingSourceData = arena ? "PvP" : battle});
    const std::string user = OrvaneAccounts::UserID();
    Dispatcher::Send(
        MUseCurrency::CMsg{.UserID = user, .RewardType = ZXObjectType::Consumable, .AmountUsed = 1, .PID = pid});
    if (counts_for_quests) Stats::LogStat(user, StatType::UseBattleItem, 1);
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->TriggerConsumable(pid);
}

void AskToBuy(const engine::Mortal* who, const ContentConsumableData& item, bool with_description,
              std::function<void()> on_buy) {
    PurchaseConfirmation* question = ShopUserInterface::Instance()->ShowPurchaseConfirmation(
        CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Consumable, item.Quantity, item.PID),
        item.InterfaceName, engine::ToText(item.GetCostValue()), "x" + engine::ToText(item.Quantity),
        item.GetCostType(), with_description ? item.InterfaceDescription : "", true);
    if (!question) return;
    question->WhenAnswered(who, [&item, on_buy = std::move(on_buy)] {
        if (on_buy) on_buy();
        Shop::Instance()->PurchaseItem(item);
    });
}

}  // namespace game::consumables
