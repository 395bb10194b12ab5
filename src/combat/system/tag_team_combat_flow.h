#pragma once
// The turns of a battle of the story.

#include "combat/system/combat_flow_base.h"
#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "core/state/state_info.h"

namespace game {

DESCRIBED_ENUM(eTurn, Player, Enemy)

class TagTeamCombatFlow final : public CombatFlowBase {
public:
    float VictoryDuration = 1.5f, TimeBetweenTeamAttacks = 1;
    bool Revive = false, ReviveDecisionMade = false;
    State::Type LoseExitState{};
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> EnemyTeam;
    engine::TaskHandle BattleSequenceCoroutine;
    eTurn CurrentTurn = eTurn::Player;

    engine::Routine Initialise() override;
    void RunBattleSequence() override;
    engine::Routine RunBattleSequenceCoroutine() override;
    void OnCombatFlowComplete() override;

    void SetInitialTeamOrder() { TeamOrder = {PlayerTeam.Get(), EnemyTeam.Get()}; }
    void CheckForSpecialActivation(bool interactable);
    engine::Routine PerformProtagnoistSpecial(std::function<void()> specialComplete);
    void HideAllTagTabs();
    void ShowAllTagTabs();
    void ShowPrimaryTagTabs();

    // ---- Rounds, and the end ----
    engine::Routine CheckTeamLoss(TeamBase* team);
    void ForceTeamLossCheck(TagTeam* team);
    engine::Routine StartNextRound();
    engine::Routine DisplayReviveScreen();
    void EndBattle();

    DESCRIBE(TagTeamCombatFlow, base(CombatFlowBase))

protected:
    void RegisterLeftTeamInternal(TeamBase* team) override { PlayerTeam = dynamic_cast<PlayerTagTeam*>(team); }
    void RegisterRightTeamInternal(TeamBase* team) override { EnemyTeam = dynamic_cast<AITagTeam*>(team); }
};

}  // namespace game
