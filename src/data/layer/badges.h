#pragma once
// A badge on a button says that something new is behind it, or that something waits for the player. The code that
// notices this lights the badge:
//
//   SetBadge(IGNType::NewMessage, true);

#include "content/types/ig_notification_type.h"

namespace game {

void SetBadge(IGNType badge, bool lit, int number = 0);  // defined in src/notify/ig_notification_system.cpp

}  // namespace game
