#pragma once
// The argument of the events that hand the work of a turn to the board: whose turn it is.

namespace game {

class CombatFlowBase;
class TeamBase;

struct TeamEventArgs {
    TeamBase* Team = nullptr;
};

}  // namespace game
