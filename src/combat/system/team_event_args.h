#pragma once
// Whose turn has ended.

namespace game {

class CombatFlowBase;
class TeamBase;

struct TeamEventArgs {
    TeamBase* Team = nullptr;
};

}  // namespace game
