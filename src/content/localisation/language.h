#pragma once
// The languages that the game knows. Preferences and files hold them by number or by name.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(Language, English, French, German, Japanese, Korean, Mandarin, Russian, PortugueseBr, Spanish, Italian,
               Max)

}  // namespace game
