/*
 * Applies SYSTEM to both classes; their methods live in the header.
 */
#include "meta/events/event_systems.h"

namespace game {

SYSTEM(SeasonalEventSystem)
SYSTEM(ChallengeEventSystem)

}  // namespace game
