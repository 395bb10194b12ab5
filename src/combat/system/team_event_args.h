#pragma once
// The argument of events at the end of a turn: whose turn it was.

namespace game {

class CombatFlowBase;
class TeamBase;

struct TeamEventArgs {
    TeamBase* Team = nullptr;
};

}  // namespace game
