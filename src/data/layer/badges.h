#pragma once
// A badge says that something new is behind a button, or waits for the player. Whoever knows that lights it:
//
//   LightBadge(IGNType::NewMessage, true);

#include "content/types/ig_notification_type.h"

namespace game {

void LightBadge(IGNType badge, bool lit, int number = 0);  // src/notify/ig_notification_system.cpp

}  // namespace game
