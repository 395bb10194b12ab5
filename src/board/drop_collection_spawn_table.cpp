#include "board/drop_collection_spawn_table.h"

namespace game {

SYSTEM(DropCollectionSpawnTable)

}  // namespace game
