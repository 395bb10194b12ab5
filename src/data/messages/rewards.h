#pragma once
// Messages about what the player receives and spends: rewards from the stash, currencies, keys, gachas and generators.

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

// clang-format off

// ---- Rewards that the player claims ----

MESSAGE(MClaimPendingReward,
    REQUEST(bool RequestingExpiredRewards = false; std::vector<std::string> PendingRewardIDs;
            unsigned RewardOwnerID = 0; RewardSourceType RewardSource = {};)
    REPLY(std::vector<std::string> PendingRewardPIDsToRemove; std::vector<RewardData> Results;
          unsigned RewardOwnerID = 0;))
MESSAGE(MClaimAllPendingRewards,  // all unexpired rewards from these owners and this source
    REQUEST(std::vector<unsigned> RewardOwnerIDs; RewardSourceType RewardSource = {};)
    REPLY(std::vector<std::string> PendingRewardPIDsToRemove; std::vector<RewardData> Results;
          std::vector<unsigned> RewardOwnerIDs;))
MESSAGE(MGetPendingRewards, REQUEST() REPLY(std::vector<RewardData> PendingRewards;))
MESSAGE(MRewardFetch, REQUEST() REPLY())
MESSAGE(MAchievementClaimRewards,
    REQUEST(std::vector<unsigned> AchievementPIDs;)
    REPLY(std::vector<unsigned> AchievementPIDs; std::vector<RewardData> Rewards;))

// ---- Currencies and keys. Types are ZXObjectTypes ----

MESSAGE(MUseCurrency, REQUEST(int RewardType = 0, AmountUsed = 0; unsigned PID = 0;))
MESSAGE(MConvertCurrency,  // buys this amount of a currency with gems
    REQUEST(int DesiredType = 3; int DesiredQuantity = 0;)  // 3: soft currency
    REPLY(std::vector<RewardData> Results; bool Success = false;))
MESSAGE(MKeyRecharge,
    REQUEST(int64_t LastRechargeTime = 0;)
    REPLY(bool RechargeOK = false; int64_t LastRechargeTime = 0; int Keys = 0;))
MESSAGE(MKeyRefill2xBooster, REQUEST(bool IsBoosterActivated = false;) REPLY(int64_t LastRechargeTime = 0;))
MESSAGE(MKeyRefreshReset, REQUEST() REPLY(int64_t LastRechargeTime = 0;))  // keys recharge again from now on

// ---- Gachas and generators ----

MESSAGE(MGacha,  // client and server roll the same creatures, with `Seed`
    REQUEST(
        unsigned GachaID = 0;
        bool IsMulti = false;
        int Seed = 0;
        unsigned Type = 0;
        bool FreeRoll = false, Reroll = false;
        int RerollMUID = 0;
        bool Skip = false, AdWatched = false;)
    REPLY(
        std::vector<RewardData> Rewards;
        std::vector<int> MonsterMIDs;
        double PlayTime = 0;
        unsigned Type = 0;
        bool Skip = false, Reroll = false;
        int RerollMUID = 0;
        bool AdSkip = false, FreeRoll = false;)
    struct ExpectedMonster { unsigned TID = 0; bool Plus = false; };)
MESSAGE(MConfirmGacha, REQUEST(std::vector<unsigned> PIDs;))
// These two fail unless a tutorial is running. The first one gives a ticket to a player who has none of this type.
MESSAGE(MEnsureGachaTicketAvailable, ANONYMOUS_REQUEST(unsigned TicketType = 0;))
MESSAGE(MResetGachaTime, ANONYMOUS_REQUEST(unsigned GachaPID = 0;))
MESSAGE(MGeneratorCollect,
    REQUEST(unsigned GenPID = 0; bool AdSkipped = false;)
    REPLY(double NextGeneratorCollectionTime = 0; std::vector<RewardData> Rewards; unsigned GenPID = 0;))

// clang-format on

}  // namespace game
