#pragma once
// The languages that the game knows. Preferences store their numbers, so the order must not change.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(Language, English, French, German, Japanese, Korean, Mandarin, Russian, PortugueseBr, Spanish, Italian,
               Max)

}  // namespace game
