#pragma once
// The rounds of a battle in the arena. It has a single round, or ends when one side has won two. The turns are the same
// as in the story.

#include "combat/system/tag_team_combat_flow.h"

namespace game {

class PvPTeamCombatSystem;

class PvPTeamCombatFlow final : public TagTeamCombatFlow {
public:
    int playerWinCount = 0, enemyWinCount = 0;  // rounds won; giving up counts as two lost ones
    int WinRequired = 0;

    engine::Routine Initialise() override;
    engine::Routine ShowBattleResult();
    void EndBattle() override;  // the player gives up

    DESCRIBE(PvPTeamCombatFlow, base(TagTeamCombatFlow))

private:
    static PvPTeamCombatSystem* Arena();
    engine::Routine Lose() override { return EndRound(false); }
    engine::Routine WinRound() override { return EndRound(true); }
    std::vector<engine::Ref<TagTeam>> NextTeams() const override { return {PlayerTeam, EnemyTeam}; }
    engine::Routine EndRound(bool is_won);
};

}  // namespace game
