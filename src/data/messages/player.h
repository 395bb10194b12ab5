#pragma once
// Messages about the player's progress and settings, and about their inbox.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

class DevPendingRewardsData;
class DevUserMessageData;

// clang-format off

MESSAGE(MTutorialComplete, REQUEST(int TutorialIndex = 0;) REPLY())
MESSAGE(MUserBattleTier, REQUEST(int BattleTier = 0;))  // the player's new difficulty on the map
MESSAGE(MEncyclopediaUpdate, REQUEST(std::vector<int> MonsterPIDs;))  // the player has seen these creatures
MESSAGE(MWriteGenericUserData, REQUEST(std::string Key, Value;) REPLY())
MESSAGE(MUserPlaysToday, REQUEST() REPLY(std::vector<double> LaunchTimes;))  // a new day began while the game was open
MESSAGE(MUserWelcomeBack, REQUEST() REPLY(std::vector<RewardData> Rewards;))
MESSAGE(MUserFeedback, REQUEST(std::string FeedbackMessage, Source;) REPLY())
MESSAGE(MReportProfaneName, REQUEST(std::string ProfaneName;) REPLY(bool reported = false;))

// The reward for allowing notifications: paid at once, or put into the stash.
MESSAGE(MUserPushNotificationReward, REQUEST() REPLY(std::vector<RewardData> Rewards;))
MESSAGE(MUserPushNotificationStashReward, REQUEST() REPLY(bool Success = false;))

// ---- Inbox ----

MESSAGE(MReadMessage, REQUEST(std::vector<std::string> MessageIDs;))
MESSAGE(MDeleteMessage, REQUEST(std::vector<std::string> MessageIDs;))
// Copies messages and gifts from the developers into this player's inbox and stash.
MESSAGE(MDevUserMessageWrite,
    ANONYMOUS_REQUEST(std::vector<std::shared_ptr<DevUserMessageData>> MessagesToWrite;)
    REPLY())
MESSAGE(MDevPendingRewardsWrite,
    ANONYMOUS_REQUEST(std::vector<std::shared_ptr<DevPendingRewardsData>> RewardsToWrite;)
    REPLY())

// clang-format on

}  // namespace game
