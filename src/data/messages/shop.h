#pragma once
// Messages about the shop, boosters, offers and the daily bonus. Numbers for types are ZXObjectTypes.

#include <optional>

#include "core/messages/define.h"
#include "data/records/daily_store_item_data.h"
#include "data/records/purchase_meta_data.h"
#include "data/records/set_data.h"
#include "data/records/user_daily_subscription_data.h"

namespace game {

// clang-format off

MESSAGE(MShopConfig,
    REQUEST()
    REPLY(bool ShopOpen = false;)
    struct DailyItemDef { int Type = 0; unsigned TID = 0; };)
MESSAGE(MShopPurchase,
    REQUEST(unsigned TID = 0; int Type = 0, CostParameter = 0;)
    REPLY(std::vector<RewardData> Results; std::vector<SetData> SetResults;))
MESSAGE(MShopRollablePurchase,  // rolls the purchase from a loot table
    REQUEST(std::string TableID; int Type = 0, CostType = 0, CostParameter = 0;
            const engine::TypeInfo* RollableSource = nullptr;)  // the class of the manager that has the table
    REPLY(std::vector<RewardData> Results; std::vector<SetData> SetResults;))
MESSAGE(MDailyPurchase,
    REQUEST(int DailyIndex = 0; DailyStoreItemData DesiredItem;)
    REPLY(int DailyIndex = 0; std::vector<RewardData> Results; double PurchaseTime = 0;))

// ---- With real money: announced before the payment, delivered after it, then confirmed ----

MESSAGE(MIAPMetaCreate, REQUEST(PurchaseMetaData meta;) REPLY())
MESSAGE(MIAPMetaRemove, REQUEST(PurchaseMetaData meta;) REPLY())
MESSAGE(MIAPPurchase,
    REQUEST(
        unsigned PID = 0;
        std::string ReceiptFormat, BundleIdentifier, ProductID, Receipt, TransactionID, CurrencyCode;
        int CostCents = 0;
        double MetaID = 0;)  // the Timestamp of its PurchaseMetaData
    REPLY(
        std::vector<RewardData> Results;
        std::vector<SetData> SetResults;
        std::string ProductID, TransactionID;
        unsigned PID = 0;
        bool InvalidReceipt = false;
        std::string ChestName;
        std::optional<DailySubscription> dailySubscription;))
MESSAGE(MIAPPurchaseConfirm, REQUEST(std::string TransactionID;))

// ---- Boosters, subscriptions and offers ----

MESSAGE(MUserBoosterPurchase,
    REQUEST(unsigned BoosterPID = 0;)
    REPLY(game::RewardData RewardData; unsigned BoosterPID = 0; bool Success = false; double ExpirationTime = 0;))
MESSAGE(MUserActivateBooster,
    REQUEST(unsigned BoosterPID = 0;)
    REPLY(RewardData BoosterRewardData; bool Success = false; double ExpirationTime = 0;))
MESSAGE(MUserDeactivateBooster,
    REQUEST(unsigned BoosterPID = 0;)
    REPLY(unsigned BoosterPID = 0; bool Success = false;))
MESSAGE(MFinishDailySubscription,
    REQUEST(unsigned DailySubscriptionPID = 0;)
    REPLY(bool Success = false; unsigned RemovedDailySubscriptionPID = 0;))
MESSAGE(MAddLastChanceBundle, REQUEST(unsigned BundleID = 0;) REPLY())
MESSAGE(MRemoveLastChanceBundle, REQUEST(unsigned BundleID = 0;) REPLY())
MESSAGE(MPAUSeen, REQUEST(unsigned PAUPID = 0;))
MESSAGE(MPAUSetUnsetSeenTime, REQUEST(unsigned PAUPID = 0;))

MESSAGE(MDailyBonus,  // client and server fill the same wheel, with `Seed`; the server alone draws the prize
    REQUEST(DayOfWeek Day = {}; int Seed = 0; unsigned MonsterPID = 0;)
    REPLY(
        double LastDailyBonusTime = 0, LastDailyBonusAdTime = 0;
        std::vector<RewardData> Rewards;
        int MonsterMUID = -1;  // -1: none
        int PrizeIndex = 0;
        bool MonsterExcluded = false;))

// clang-format on

}  // namespace game
