#pragma once
// How the player's records come to the client: asked for at login and later, or sent when they have changed. They
// travel as texts, and lists as those of a SerialisableDataList.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/messages/define.h"
#include "data/records/player_pau_conversion_data.h"
#include "rewards/reward_data.h"
#include "server/dev_broadcasts.h"

namespace game {

// clang-format off

// ---- Asked for ----

MESSAGE(MUserLogin,
    REQUEST(std::vector<std::uint8_t> Account;)  // the user's id, encrypted
    REPLY(std::string UserId, HostName;))
MESSAGE(MUserData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data, Region;))
MESSAGE(MUserCohorts,
    REQUEST(std::string UserID;)
    REPLY(std::string NewCohorts, ChangedCohorts; std::vector<std::string> RemovedCohorts;))
MESSAGE(MUserCurrency,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserBoosterData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserChallengeEventData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserDailySubscriptionData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserPvPData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data; bool IsArenaTutorialComplete = false;))
MESSAGE(MKeyData,
    REQUEST(std::string UserID;)
    REPLY(int KeyCount = 0, KeyLimit = 0; std::int64_t LastRechargeTime = 0;))
MESSAGE(MGetFactionData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MGlobalSeasonLeaderboardData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserSeasonLeaderboardRankData,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserMonsterCollection,
    REQUEST(std::string UserID; int ExpectedMonsterCount = 0;)
    REPLY(std::string Data; int TotalMonsterCount = 0;))
MESSAGE(MUserAchievements,
    REQUEST(std::string UserID; int Index = 0;)
    REPLY(std::string Data; bool IsLastMessage = false;))
MESSAGE(MUserQuests,
    REQUEST(std::string UserID;)
    REPLY(std::string Data; double QuestRefreshTimestamp = 0;))
MESSAGE(MUserIncubators,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserGenerators,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserPAUConversion,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserPendingRewards,
    REQUEST(std::string UserID; int Index = 0;)
    REPLY(std::string Data; bool IsLastMessage = false;))
MESSAGE(MUserDrafts,
    REQUEST(std::string UserID;)
    REPLY(std::string Data;))
MESSAGE(MUserMessages,
    REQUEST(std::string UserID;)
    REPLY(std::string Data; bool IsLastMessage = false;))
MESSAGE(MDevPendingRewards,
    REQUEST(double AccountCreationTime = 0;)
    REPLY(std::string Data;))
MESSAGE(MDevUserMessages,
    REQUEST(double AccountCreationTime = 0;)
    REPLY(std::string Data;))

// ---- Sent when something has changed ----

MESSAGE(MAchievementStatus, REPLY(std::string Data;))
MESSAGE(MQuestStatus, REPLY(std::string Data;))
MESSAGE(MPendingRewardUpdate, REPLY(std::string Data;))
MESSAGE(MMessageUpdate, REPLY(std::string Data;))
MESSAGE(MDevPendingRewardUpdate, REPLY(std::shared_ptr<DevPendingRewardsData> Data;))
MESSAGE(MDevUserMessageUpdate, REPLY(std::shared_ptr<DevUserMessageData> Data;))
MESSAGE(MGlobalSeasonLeaderboardDataUpdate, REPLY(std::string Data;))
MESSAGE(MUserSeasonLeaderboardRankDataUpdate, REPLY(std::string Data;))

// ---- Along with them ----

// A started fight in the arena that never told its end is lost.
MESSAGE(MPvPTrophiesLoseIfClose,
    REQUEST(std::string UserID;)
    REPLY(RewardData Trophies;))
MESSAGE(MPAUUpdate,
    REQUEST(std::string UserID; PAUConversionCondition Condition = PAUConversionCondition::PlayForXSeconds; int Value = 0;))

// clang-format on

}  // namespace game
