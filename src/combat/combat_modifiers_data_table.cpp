/*
 * Places the SYSTEM macro for the table of battle modifiers.
 */
#include "combat/combat_modifiers_data_table.h"

namespace game {

SYSTEM(CombatModifiersDataTable)

}  // namespace game
