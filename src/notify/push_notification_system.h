#pragma once
// Calls players back to the game while it is closed.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class PushNotificationSystem final : public MonoSingleton<PushNotificationSystem> {
public:
    engine::Routine Initialise() {
        NOT_BUILT("notifications outside the game");
        co_return;
    }

    DESCRIBE(PushNotificationSystem)
};

// Decides when to call them.
class ScheduledPushNotificationSystem final : public MonoSingleton<ScheduledPushNotificationSystem> {
public:
    engine::Routine Setup() { co_return; }

    DESCRIBE(ScheduledPushNotificationSystem)
};

}  // namespace game
