/*
 * Fills one small tile with a monster or with an empty place, and keeps the crown in step: shown
 * with a monster, hidden on an empty place.
 */
#include "arena/arena_team_monster.h"

#include "core/optional_parts.h"
#include "data/monsters/monster_data.h"
#include "engine/scene/reference.h"
#include "ui/monster_tile.h"

namespace game {

REGISTER(ArenaTeamMonster)

void ArenaTeamMonster::ShowMonster(const MonsterData& monster, bool hideElement) {
    Tile->Show(monster);
    SetShown(engine::Ref<engine::Object>(Tile->GetObject()->Child("Element")), !hideElement);
    SetShown(Crown, true);
}
void ArenaTeamMonster::ShowEmpty() {
    Tile->ShowEmpty();
    SetShown(Crown, false);
}

}  // namespace game
