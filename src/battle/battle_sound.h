#pragma once
// Sounds of the board and of the fight. A battle that nobody watches has no sound system, and is silent.

#include "content/types/sound_event.h"

namespace game {

void PlayBattleSound(SoundEvent sound);

}  // namespace game
