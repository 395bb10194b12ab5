#pragma once
// Plays a sound of the board or of the combat. Does nothing without a sound system, as in simulated battles.

#include "content/types/sound_event.h"

namespace game {

void PlayBattleSound(SoundEvent sound);

}  // namespace game
