#pragma once
// How the player's records reach the client: on request, at login and later, or because they have changed. Where Data
// is a string, it holds the record as JSON, or a SerialisableDataList of records.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

class DevPendingRewardsData;
class DevUserMessageData;
enum class PAUConversionCondition;

// clang-format off

// ---- On request ----

MESSAGE(MUserLogin,  // must be sent before all other requests for records
    ANONYMOUS_REQUEST(std::vector<uint8_t> Account;)  // the user's id, encrypted
    REPLY(std::string UserId, HostName;))
MESSAGE(MUserData, REQUEST() REPLY(std::string Data, Region;))
MESSAGE(MUserCohorts, REQUEST() REPLY(std::string NewCohorts, ChangedCohorts; std::vector<std::string> RemovedCohorts;))
MESSAGE(MUserCurrency, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserBoosterData, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserChallengeEventData, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserDailySubscriptionData, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserPvPData, REQUEST() REPLY(std::string Data; bool IsArenaTutorialComplete = false;))
MESSAGE(MKeyData, REQUEST() REPLY(int KeyCount = 0, KeyLimit = 0; int64_t LastRechargeTime = 0;))
MESSAGE(MGetFactionData, REQUEST() REPLY(std::string Data;))
MESSAGE(MGlobalSeasonLeaderboardData, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserSeasonLeaderboardRankData, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserMonsterCollection,
    REQUEST(int ExpectedMonsterCount = 0;)
    REPLY(std::string Data; int TotalMonsterCount = 0;))
MESSAGE(MUserQuests, REQUEST() REPLY(std::string Data; double QuestRefreshTimestamp = 0;))
MESSAGE(MUserIncubators, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserGenerators, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserPAUConversion, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserDrafts, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserMonsterTokens, REQUEST() REPLY(std::string Data;))
MESSAGE(MUserQuestReroll,
    REQUEST(unsigned QuestPID = 0;)
    REPLY(unsigned OldQuestPID = 0; double LastRerollTime = 0; std::string Data;))

// The first two lists come in pages, and Index is the first item of the page. The inbox comes as a whole.
MESSAGE(MUserAchievements, REQUEST(int Index = 0;) REPLY(std::string Data; bool IsLastMessage = false;))
MESSAGE(MUserPendingRewards, REQUEST(int Index = 0;) REPLY(std::string Data; bool IsLastMessage = false;))
MESSAGE(MUserMessages, REQUEST() REPLY(std::string Data; bool IsLastMessage = false;))

// Gifts and messages from the developers that are newer than the account, and haven't expired.
MESSAGE(MDevPendingRewards, ANONYMOUS_REQUEST(double AccountCreationTime = 0;) REPLY(std::string Data;))
MESSAGE(MDevUserMessages, ANONYMOUS_REQUEST(double AccountCreationTime = 0;) REPLY(std::string Data;))

// ---- Pushes after a change ----

MESSAGE(MAchievementStatus, REPLY(std::string Data;))
MESSAGE(MQuestStatus, REPLY(std::string Data;))
MESSAGE(MPendingRewardUpdate, REPLY(std::string Data;))
MESSAGE(MMessageUpdate, REPLY(std::string Data;))
MESSAGE(MDevPendingRewardUpdate, REPLY(std::shared_ptr<DevPendingRewardsData> Data;))
MESSAGE(MDevUserMessageUpdate, REPLY(std::shared_ptr<DevUserMessageData> Data;))
MESSAGE(MGlobalSeasonLeaderboardDataUpdate, REPLY(std::string Data;))
MESSAGE(MUserSeasonLeaderboardRankDataUpdate, REPLY(std::string Data;))

// ---- Others that belong to a record ----

// Settles an arena battle that was entered, but never reported its result.
MESSAGE(MPvPTrophiesLoseIfClose,
    REQUEST(bool IsFree = false;)  // true if the battle couldn't begin
    REPLY(RewardData Trophies;))
// Sets one of the counters on which offers in the shop can depend.
MESSAGE(MPAUUpdate, REQUEST(PAUConversionCondition Condition = {}; int Value = 0;))

// clang-format on

}  // namespace game
