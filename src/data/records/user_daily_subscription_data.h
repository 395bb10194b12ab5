#pragma once
// Subscriptions: bought once, they give something every day for a while.

#include "core/record/data_object.h"

namespace game {

struct DailySubscription {
    unsigned PID = 0;
    double PurchaseTime = 0, SubscriptionEndTime = 0;  // game time
    bool operator==(const DailySubscription&) const = default;
    DESCRIBE(DailySubscription, stored(PID, "_PID"), stored(PurchaseTime, "_purchaseTime"),
             stored(SubscriptionEndTime, "_subscriptionEndTime"))
};

class UserDailySubscriptionData final : public BaseDataObject<UserDailySubscriptionData> {
public:
    std::vector<DailySubscription> DailySubscriptions;

    // The first one of the PID counts.
    const DailySubscription* GetActiveSubscription(unsigned pid) const;  // also when it has ended; null: none
    void AddSubscription(const DailySubscription& dailySubscription);    // once
    bool HaveSubsciption(unsigned pid) const { return GetActiveSubscription(pid); }
    bool IsSubsciptionActive(unsigned pid) const;
    bool RemoveSubscription(unsigned pid);

    DESCRIBE(UserDailySubscriptionData, stored(DailySubscriptions, "_dailySubscriptions"))
};

}  // namespace game
