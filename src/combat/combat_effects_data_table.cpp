/*
 * Places the SYSTEM macro for the table of battle effects.
 */
#include "combat/combat_effects_data_table.h"

namespace game {

SYSTEM(CombatEffectsDataTable)

}  // namespace game
