// The player's settings, and gifts for coming back after a long time and for allowing notifications.

#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/text.h"
#include "loot/reward_container.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

// Records on server and client that the player gets this gift. Returns false if they already had it on this occasion.
bool IsFirstTime(const PlayerRecords& player, UserData& user, const std::string& gift, const std::string& occasion) {
    const std::string* before = user.GenericDataValues.Find(gift);
    // A gift never given has no stored value, so it passes the first test. The new occasion is
    // stored in the same expression, and a refused Set also counts as not the first time. For
    // example, with "1" stored, asking again with "1" returns false.
    if ((before && *before == occasion) || !user.GenericDataValues.Set(gift, occasion)) return false;
    // The lambda captures the gift and occasion by value, so it doesn't depend on the caller's
    // strings.
    ChangeClientCopy(player, &DataLayer::UserGameData,
                     [=](UserData& client) { client.GenericDataValues.Set(gift, occasion); });
    return true;
}

// Returns the reward for allowing notifications, or nothing if the player has already received it.
engine::Async<std::vector<RewardData>> NotificationReward(PlayerRecords player) {
    std::vector<RewardData> rewards = UtilityMethods::GetRewardsFromString(Global::CConfig->PushNotificationReward,
                                                                           RewardSourceType::EnablePushNotification);
    // The order matters: with no reward configured, the test stops before IsFirstTime, so the
    // player's one chance isn't used up. The occasion is the constant "1", which makes this a gift
    // for once only.
    if (rewards.empty() || !IsFirstTime(player, *co_await player.LoadData<UserData>(), "NotificationReward", "1"))
        co_return std::vector<RewardData>();
    RewardContainer::ApplyExpiryTimes(rewards, {});
    co_return rewards;
}

}  // namespace

Reply<MTeamUpdate> DevServerUsers::Serve(MTeamUpdate::CMsg request, PlayerRecords player) {
    (co_await player.LoadData<UserData>())->FromTeamString(request.Teams);
}

Reply<MUserBattleTier> DevServerUsers::Serve(MUserBattleTier::CMsg request, PlayerRecords player) {
    const auto tier = BattleTier(request.BattleTier);
    // Every other number, including one that is no tier at all, is stored as Normal.
    const bool is_harder = tier == BattleTier::Hard || tier == BattleTier::Extreme;
    (co_await player.LoadData<UserData>())->SetCurrentBattleTier(is_harder ? tier : BattleTier::Normal);
}

Reply<MWriteGenericUserData> DevServerUsers::Serve(MWriteGenericUserData::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    user->GenericDataValues.Set(request.Key, request.Value);
    // Change the client's copy immediately: the client doesn't wait for the reply before it reads the value.
    if (const auto seen = DataLayer::Instance()->UserGameData) seen->GenericDataValues.Set(request.Key, request.Value);
    co_return MWriteGenericUserData::SMsg();
}

Reply<MUserWelcomeBack> DevServerUsers::Serve(MUserWelcomeBack::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    // The latest launch identifies the visit. NoteToday adds at most one launch a day, so a second
    // request on the same day produces the same text and gets no gift, while the launch noted on a
    // later day produces a new one.
    const std::string visit = user->LaunchTimes->empty() ? "" : engine::ToText(user->LaunchTimes->back());
    MUserWelcomeBack::SMsg reply;
    if (IsFirstTime(player, *user, "WelcomeBack", visit))
        reply.Rewards = co_await DevServerRewards::ApplyRewards(
            player, UtilityMethods::GetRewardsFromString(Global::GConfig->WelcomeBackConfig.Reward,
                                                         RewardSourceType::WelcomeBack));
    // The client's copy gets the rewards only after the push. The list is captured by value
    // because the reply is gone by then. If the gift was refused, the list is empty and the loop
    // does nothing.
    player.AfterPush([rewards = reply.Rewards] {
        for (const RewardData& reward : rewards) RewardReceiver::ApplyReward(reward);
    });
    co_return reply;
}

// Pays the notification gift directly. It shares its "NotificationReward" record with the stash
// request below, so whichever comes first uses up the gift for both.
Reply<MUserPushNotificationReward> DevServerUsers::Serve(MUserPushNotificationReward::CMsg, PlayerRecords player) {
    co_return MUserPushNotificationReward::SMsg{
        .Rewards = co_await DevServerRewards::ApplyRewards(player, co_await NotificationReward(player))};
}

Reply<MUserPushNotificationStashReward> DevServerUsers::Serve(MUserPushNotificationStashReward::CMsg,
                                                              PlayerRecords player) {
    const std::vector<RewardData> rewards = co_await NotificationReward(player);
    // An empty list means that nothing is configured or the gift was already given. Then no stash
    // entry is made, and the reply reports Success as false.
    if (!rewards.empty())
        co_await DevServerPendingRewards::StashIt(player, UtilityMethods::GetPendingRewards(rewards, "LOC_PN_ON_GIFT"));
    co_return MUserPushNotificationStashReward::SMsg{.Success = !rewards.empty()};
}

}  // namespace game
