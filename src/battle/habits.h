#pragma once
// Each land's people fight in a way of their own. Once the player has seen it, one line below the board says what it
// is, and what helps.

#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class CombatantBase;

class Habits final : public engine::Component {
public:
    void OnStart() override;

    DESCRIBE(Habits, base(Component))

private:
    void Remark();             // before each move of the player but the first
    bool HaveChangedPlaces();  // since the last one, though nobody had fallen

    engine::Ref<CombatantBase> last_;
    int round_ = 0;
    std::vector<std::string_view> said_;  // in this battle
};

}  // namespace game
