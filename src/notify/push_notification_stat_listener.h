#pragma once
// Finds the moments at which to ask whether the game may send notifications.

#include "core/base/singleton.h"

namespace game {

class PushNotificationStatListener final : public MonoSingleton<PushNotificationStatListener> {
public:
    bool ShownNotificaionPopUpOnTutorial = false;  // a tutorial asks, and gives the reward

    DESCRIBE(PushNotificationStatListener)
};

}  // namespace game
