#pragma once
// Subscriptions: bought once, they give a reward every day for a while.

#include "core/record/data_object.h"

namespace game {

struct DailySubscription {
    unsigned PID = 0;
    double PurchaseTime = 0, SubscriptionEndTime = 0;  // server time
    bool operator==(const DailySubscription&) const = default;
    DESCRIBE(DailySubscription, stored(PID, "_PID"), stored(PurchaseTime, "_purchaseTime"),
             stored(SubscriptionEndTime, "_subscriptionEndTime"))
};

class UserDailySubscriptionData final : public BaseDataObject<UserDailySubscriptionData> {
public:
    std::vector<DailySubscription> DailySubscriptions;

    // If there are several with the same PID, the first one counts.
    const DailySubscription* GetActiveSubscription(unsigned pid) const;  // even if it has ended; null: none
    void AddSubscription(const DailySubscription& dailySubscription);    // no-op if there is an identical one
    bool HaveSubsciption(unsigned pid) const { return GetActiveSubscription(pid); }
    bool IsSubsciptionActive(unsigned pid) const;
    bool RemoveSubscription(unsigned pid);

    DESCRIBE(UserDailySubscriptionData, stored(DailySubscriptions, "_dailySubscriptions"))
};

}  // namespace game
