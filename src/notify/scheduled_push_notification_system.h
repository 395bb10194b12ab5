#pragma once
// Schedules the reminders that the content defines for certain times, and those of a subscription's deliveries that
// will soon be removed from Lost Property.

#include "core/base/listeners.h"
#include "engine/base/date.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentScheduledPushNotificationData;

class ScheduledPushNotificationSystem final
    : public ListenerHandlerSingleton<ScheduledPushNotificationSystem, IMajorStateTransitionHandler<State::Hub>,
                                      IMajorStateTransitionHandler<State::Map>> {
public:
    engine::Routine Setup() { co_return; }
    bool IsInitialised() const { return is_initialised_; }
    engine::Routine LoadData();
    engine::Routine UnloadData() { co_return; }

    // Both return how long it will take until each reminder is shown; zero if it isn't sent.
    std::vector<engine::TimeSpan> SchedulePushNotifications();
    std::vector<engine::TimeSpan> AddDailySubscriptionNotifications();

    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override { co_return; }

    DESCRIBE(ScheduledPushNotificationSystem)

private:
    bool is_initialised_ = false;
    std::vector<const ContentScheduledPushNotificationData*> scheduledPushNotifications;
};

}  // namespace game
