/*
 * Queues reminders at fixed times: those in the content's table, and those for subscription
 * rewards that are about to be removed. The table is read after a major state has loaded, and
 * until that is done SchedulePushNotifications() returns an empty list. PushNotificationSystem
 * calls it when the game is paused, and keeps its general reminders away from the returned times.
 */
#include "notify/scheduled_push_notification_system.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "notify/push_notification_system.h"
#include "online/clock/timer_manager.h"

namespace game {

SYSTEM(ScheduledPushNotificationSystem)

engine::Routine ScheduledPushNotificationSystem::PostLoadMajorStateData() {
    if (!is_initialised_) co_await LoadData();
}

engine::Routine ScheduledPushNotificationSystem::LoadData() {
    co_await engine::Until([] { return !ContentLayer::IsNull() && ContentLayer::Instance()->IsInitialised; });
    is_initialised_ = true;
    // LoadData() is public and may run again; without this, each row would be listed, and its
    // reminder sent, twice.
    scheduledPushNotifications.clear();
    for (const auto& [pid, row] : ContentLayer::GetTableContents<ContentScheduledPushNotificationData>())
        scheduledPushNotifications.push_back(row);
}

std::vector<engine::TimeSpan> ScheduledPushNotificationSystem::SchedulePushNotifications() {
    std::vector<engine::TimeSpan> times;
    if (!is_initialised_) return times;
    for (const auto* row : scheduledPushNotifications) {
        const PNScheduled notification(*row);
        if (notification.CanTrigger())
            times.push_back(PushNotificationSystem::Instance()->QueueScheduledNotification(notification));
    }
    for (const engine::TimeSpan time : AddDailySubscriptionNotifications()) times.push_back(time);
    return times;
}

std::vector<engine::TimeSpan> ScheduledPushNotificationSystem::AddDailySubscriptionNotifications() {
    constexpr double kReminderLead = 4 * 3600;  // seconds before the delivery is removed
    constexpr double kMaxTimeLeft = 4 * 86400;  // seconds; deliveries that stay longer get no reminder yet
    std::vector<engine::TimeSpan> times;
    if (DataLayer::IsNull()) return times;
    for (const auto& [id, entry] : DataLayer::Instance()->PendingRewards) {
        const RewardData& reward = entry->PendingReward;
        const double left = reward.RemovalTotal() - TimerManager::GetTime();
        // With 10 hours left, the reminder is due in 6. If that is 23:00, ClampTime() moves it to
        // 8:00, but the reward is gone at 3:00, so it is skipped. If it is 6:00, it moves to 8:00
        // and is kept, as the reward stays until 10:00.
        if (reward.TrackingSource != RewardSourceType::DailySubscription || left <= kReminderLead ||
            left >= kMaxTimeLeft || PushNotificationSystem::ClampTime(left - kReminderLead) >= left)
            continue;
        ContentScheduledPushNotificationData row;
        row.MessageID = "LOC_PUSH_DAILY_CRYSTALS_MESSAGE";
        row.TriggerTime = reward.RemovalTotal() - kReminderLead;
        row.TriggerTimeType = TimeType::UTC;
        row.PushNotificationCategory = PushNotificationCategory::Other;
        const PNScheduled notification(row, BuildingType::Stash);
        times.push_back(PushNotificationSystem::Instance()->QueueScheduledNotification(notification));
    }
    return times;
}

}  // namespace game
