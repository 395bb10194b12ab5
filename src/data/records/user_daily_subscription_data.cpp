/*
 * Keeps subscriptions in a list that is searched by PID from the front. One that has ended stays
 * there until RemoveSubscription() is called, so IsSubsciptionActive() also compares its end with
 * server time.
 */
#include "data/records/user_daily_subscription_data.h"

#include <algorithm>

#include "content/util/helpers.h"
#include "online/clock/timer_manager.h"

namespace game {

const DailySubscription* UserDailySubscriptionData::GetActiveSubscription(unsigned pid) const {
    const auto found = std::ranges::find(DailySubscriptions, pid, &DailySubscription::PID);
    return found == DailySubscriptions.end() ? nullptr : &*found;
}

// Whole records are compared, so the same PID with other times becomes a second entry.
// RemoveSubscription() takes out one entry per call.
void UserDailySubscriptionData::AddSubscription(const DailySubscription& dailySubscription) {
    UtilityMethods::AddUnique(DailySubscriptions, dailySubscription);
}

bool UserDailySubscriptionData::IsSubsciptionActive(unsigned pid) const {
    const DailySubscription* subscription = GetActiveSubscription(pid);
    return subscription && subscription->SubscriptionEndTime > TimerManager::GetTime();
}

bool UserDailySubscriptionData::RemoveSubscription(unsigned pid) {
    const auto found = std::ranges::find(DailySubscriptions, pid, &DailySubscription::PID);
    if (found == DailySubscriptions.end()) return false;
    DailySubscriptions.erase(found);
    return true;
}

}  // namespace game
