#include "arena/arena_team_monster.h"

#include "engine/scene/reference.h"
#include "monsters/monster_data.h"
#include "ui/creature_tile.h"
#include "ui/optional_parts.h"

namespace game {

REGISTER(ArenaTeamMonster)

void ArenaTeamMonster::ShowMonster(const MonsterData& monster, bool hideElement) {
    Tile->Show(monster);
    SetShown(engine::Ref<engine::Object>(Tile->GetObject()->Child("Element")), !hideElement);
    SetShown(Crown, true);
}
void ArenaTeamMonster::ShowNobody() {
    Tile->ShowEmpty();
    SetShown(Crown, false);
}

}  // namespace game
