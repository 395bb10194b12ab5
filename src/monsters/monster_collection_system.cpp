/*
 * Registers a system that is only plain fields, without logic.
 */
#include "monsters/monster_collection_system.h"

namespace game {

SYSTEM(MonsterCollectionSystem)

}  // namespace game
