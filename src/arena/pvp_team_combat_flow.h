#pragma once
// How a fight in the arena goes on and ends: in one round, or for whoever is the first to win two. Its turns are those
// of the story.

#include "combat/system/tag_team_combat_flow.h"

namespace game {

class PvPTeamCombatSystem;

class PvPTeamCombatFlow final : public TagTeamCombatFlow {
public:
    int playerWinCount = 0, enemyWinCount = 0;  // rounds
    int WinRequired = 0;

    engine::Routine Initialise() override;
    engine::Routine ShowBattleResult();
    void EndBattle() override;  // given up

    DESCRIBE(PvPTeamCombatFlow, base(TagTeamCombatFlow))

private:
    static PvPTeamCombatSystem* Arena();
    engine::Routine Lose() override { return EndRound(false); }
    engine::Routine WinRound() override { return EndRound(true); }
    std::vector<engine::Ref<TagTeam>> NextTeams() const override { return {PlayerTeam, EnemyTeam}; }
    engine::Routine EndRound(bool is_won);
};

}  // namespace game
