/*
 * Holds only the SYSTEM line; the table's other code is inline.
 */
#include "content/tables/opponent_collector_config.h"

namespace game {

SYSTEM(OpponentCollectorConfig)

}  // namespace game
