#include "tutorial/dialogue_data_table.h"

namespace game {

SYSTEM(DialogueDataTable)

}  // namespace game
