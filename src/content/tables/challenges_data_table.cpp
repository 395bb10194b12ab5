/*
 * Holds just the SYSTEM line that ChallengesDataTable needs in a .cpp.
 */
#include "content/tables/challenges_data_table.h"

namespace game {

SYSTEM(ChallengesDataTable)

}  // namespace game
