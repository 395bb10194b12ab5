#pragma once
// A member of the team, as the choice of a battle shows him.

#include "data/monsters/monster_data.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"

namespace game {

class TeamOption final : public engine::Component {
public:
    engine::Ref<engine::Object> Leader, EnhanceNotify;
    engine::Ref<engine::Button> MainButton;
    std::shared_ptr<MonsterData> Monster;

    // The one at place 0 leads; -1: it is none of the player's. Hidden without one.
    void Populate(std::shared_ptr<MonsterData> monster, int index);
    void SetLevel(int level);
    void Enhance();

    DESCRIBE(TeamOption, base(engine::Component), fields(Leader, EnhanceNotify, MainButton), method(Enhance))
};

}  // namespace game
