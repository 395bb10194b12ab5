#pragma once
// The tile of a creature, mostly of a team member, on the battle selection and after a defeat.

#include "data/monsters/monster_data.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"

namespace game {

class TeamOption final : public engine::Component {
public:
    engine::Ref<engine::Object> Leader, EnhanceNotify;
    engine::Ref<engine::Button> MainButton;
    std::shared_ptr<MonsterData> Monster;

    // index: place in the team, 0 for the leader; -1: not one of the player's creatures. Hides the tile if `monster` is
    // null.
    void Populate(std::shared_ptr<MonsterData> monster, int index);
    void SetLevel(int level);
    void Enhance();

    DESCRIBE(TeamOption, base(engine::Component), fields(Leader, EnhanceNotify, MainButton), method(Enhance))
};

}  // namespace game
