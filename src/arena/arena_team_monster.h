#pragma once
// A member of an arena team, on a small tile.

#include "engine/core/object.h"

namespace game {

class MonsterData;
class MonsterTile;

class ArenaTeamMonster final : public engine::Component {
public:
    void ShowMonster(const MonsterData& monster, bool hideElement);
    void ShowEmpty();

    DESCRIBE(ArenaTeamMonster, base(Component), fields(Tile), optional(Crown))

private:
    engine::Ref<MonsterTile> Tile;
    engine::Ref<engine::Object> Crown;  // only the leader's tile has one
};

}  // namespace game
