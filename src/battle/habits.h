#pragma once
// The enemies of each chapter have their own way of fighting. Once the player has seen such a habit, a line below the
// board describes it and says what helps.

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
    void Remark();             // called before each of the player's moves except the first
    bool HaveChangedPlaces();  // since the last call the enemies have tagged by choice, not after a defeat

    engine::Ref<CombatantBase> last_;
    int round_ = 0;
    std::vector<std::string_view> said_;  // remarks that were shown in this battle
};

}  // namespace game
