#pragma once
// Finds what would make the player's team stronger with what they already have. After a defeat it is one tap away.

#include <memory>
#include <string>

#include "content/types/state_type.h"

namespace game {

class MonsterData;

// Returns the creature that should grow next; null if the team is empty. In this order:
// - the strongest member that can be promoted now, unless a level would help it as much: it gains most from the helper
//   that a promotion costs;
// - a member that can gain a level now;
// - a creature outside the team that can, if it is rarer than a member and its element isn't in the team;
// - the member that is closest to its next level.
std::shared_ptr<MonsterData> FindNextToLevelUp();

struct TeamHelp {
    enum class Gain { None, Some, Much };  // Much: helps more than better tactics would
    Gain gain = Gain::None;
    State::Type place;        // the screen to go to; none until the screen where creatures grow is unlocked
    std::string way, advice;  // text ids: for the button that leads there, and for the hint after a defeat
};
TeamHelp FindTeamHelp();

}  // namespace game
