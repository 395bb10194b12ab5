#pragma once
// What the player sees when his team has fallen: a word of advice, and the choice to go on or to leave. The same screen
// asks him when he wants to give up.

#include <string>

#include "engine/core/object.h"
#include "engine/ui/text.h"

namespace game {

struct BattleTableEntry;

class DefeatScreen : public engine::Component {
public:
    engine::Ref<engine::Text> HintText;
    engine::Ref<engine::Text> ReviveAmount;  // what going on costs; only where one can
    bool Populated = false;

    // Once in a battle: what it could have given.
    void Initialise(const std::string& commonRewardsTableName, const std::string& chestName,
                    const BattleTableEntry& battleData);

    DESCRIBE(DefeatScreen, base(Component), fields(HintText, ReviveAmount))
};

class SurrenderScreen final : public DefeatScreen {
public:
    bool IsSurrenderPressed = false;  // he has given up; a second tap does nothing

    DESCRIBE(SurrenderScreen, base(DefeatScreen))
};

}  // namespace game
