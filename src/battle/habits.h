#pragma once
// The enemies of each chapter have their own way of fighting. Once the player has seen such a habit, a line at the
// lower edge of the board describes it and says what helps.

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
    bool HaveEnemiesTagged();  // since the last call, other than to replace a defeated creature

    engine::Ref<CombatantBase> last_enemy_;  // on the field at the last call
    int last_round_ = 0;
    std::vector<std::string_view> said_;  // ids of the texts that were shown in this battle
};

}  // namespace game
