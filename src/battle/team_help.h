#pragma once
// Finds out how the player can make their team stronger with what they already have. The screen after a defeat has a
// button for that.

#include <memory>
#include <string>

#include "content/types/state_type.h"

namespace game {

class MonsterData;

// Returns the creature that should grow next; null if the team is empty. In this order:
// - the strongest member that can be promoted now, unless its next level is possible and brings more. The strongest,
//   because a promotion costs other creatures, which are best spent on it;
// - a member that can gain a level now;
// - of the creatures outside the team that can gain a level now and are rarer than a member, the one that can get
//   strongest, if that is stronger than a member;
// - the member that is closest to its next level.
std::shared_ptr<MonsterData> FindNextToLevelUp();
std::shared_ptr<MonsterData> FindNextMemberToLevelUp();  // the same, without creatures outside the team

struct TeamHelp {
    enum class Gain { None, Some, Much };  // Much: helps more than better tactics would
    Gain gain = Gain::None;
    State::Type place;        // the screen to open; empty until the screen where creatures grow is unlocked
    std::string way, advice;  // text ids: of the button that opens it, and of the hint after a defeat
};
TeamHelp FindTeamHelp();

}  // namespace game
