#pragma once
// Plays a sound of a battle. Does nothing if there is no sound system, as in simulated battles.

#include "content/types/sound_event.h"

namespace game {

void PlayBattleSound(SoundEvent sound);

}  // namespace game
