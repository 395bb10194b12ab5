/*
 * Applies SYSTEM to two event systems and holds no other code.
 */
#include "meta/event_systems.h"

namespace game {

SYSTEM(SeasonalEventSystem)
SYSTEM(ChallengeEventSystem)

}  // namespace game
