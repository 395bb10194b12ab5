#pragma once
// What makes the player's team stronger, out of what he has already: the best of it is one tap away from where he has
// lost.

#include <memory>
#include <string>

#include "content/types/state_type.h"

namespace game {

class MonsterData;

// Of the team that goes now: whoever gains more by a promotion than by a level, the strongest first, since he gains most
// by the one helper; else whoever can gain a level. When nobody there can, somebody rarer who waits at home for the same;
// else whoever is nearest to a level. Null without a team.
std::shared_ptr<MonsterData> FindWhoGrowsNext();

struct TeamHelp {
    enum class Gain { None, Some, Much };  // none: there one only reads what is missing. Much: more than any trick
    Gain gain = Gain::None;
    State::Type place;        // where it is; nowhere while the player is still learning to fight
    std::string way, advice;  // ids of texts: on the button there, and after a defeat by somebody stronger
};
TeamHelp FindTeamHelp();

}  // namespace game
