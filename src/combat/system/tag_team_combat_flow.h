#pragma once
// The turns and rounds of a battle. One sequence plays the player's turn and the enemy's, and ends by starting the next
// one. After each step in which creatures can fall, it checks whether a team has lost.

#include <functional>

#include "combat/system/combat_flow_base.h"
#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "content/types/modifier_type.h"
#include "content/types/state_type.h"
#include "engine/anim/clip.h"

namespace game {

class CombatTagTab;
class TagTeamCombatSystem;

DESCRIBED_ENUM(eTurn, Player, Enemy)

class TagTeamCombatFlow : public CombatFlowBase {
public:
    float VictoryDuration = 1.5f, TimeBetweenTeamAttacks = 1;  // seconds
    bool Revive = false, ReviveDecisionMade = false;           // what the player chose after a defeat
    State::Type LoseExitState = State::Map();                  // the screen to open after a defeat
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> EnemyTeam;
    engine::TaskHandle BattleSequenceCoroutine;
    eTurn CurrentTurn = eTurn::Player;

    // The opening is over, and the teams have added their starting effects. The first turn waits for this.
    bool HasBegun = false;
    bool IsOver = false;

    TagTeamCombatFlow() { WaitForPlayerCollectionProcess = true; }
    engine::Routine Initialise() override;
    void RunBattleSequence() override;
    engine::Routine RunBattleSequenceCoroutine() override;
    void OnCombatFlowComplete() override;
    void SetInitialTeamOrder() { TeamOrder = {PlayerTeam.Get(), EnemyTeam.Get()}; }

    // ---- Steps of a turn ----
    void StartOfTurn();
    void EndOfTurn();
    void ApplyPlayerTurnStartModifiers() { ApplyModifiers(PlayerTeam, ModifierLifetimePhase::TurnStart); }
    void ApplyEnemyTurnStartModifiers() { ApplyModifiers(EnemyTeam, ModifierLifetimePhase::TurnStart); }
    void ApplyPlayerTurnEndModifiers() { ApplyModifiers(PlayerTeam, ModifierLifetimePhase::TurnEnd); }
    void ApplyEnemyTurnEndModifiers() { ApplyModifiers(EnemyTeam, ModifierLifetimePhase::TurnEnd); }
    void EnableTagging();
    void DisableTagging();
    void EnablePlayerTeamTagging(bool enable);
    void EnableEnemyTeamTagging(bool enable);
    engine::Routine PreparationSequence();
    engine::Routine AttackSequence(TeamBase* team);
    engine::Routine EnemyTag();
    engine::Routine EnemyCollectionPhase();
    engine::Routine PostOppenentCollectionSpawn();  // no turn uses this

    // ---- Specials ----
    // Shows whose special is ready. `interactable`: whether its button can be tapped.
    void CheckForSpecialActivation(bool interactable);
    // Shows the special of a creature that is on the field or about to be, or the player's own if that is ready.
    SpecialType ShowSpecial(CombatantBase* combatant, bool interactable);
    engine::Routine PerformProtagnoistSpecial(std::function<void()> specialComplete);
    void HandleProtagonistSpecialEvent(engine::ClipEvent event);  // makes the special act

    void HideAllTagTabs();
    void ShowAllTagTabs();
    void ShowPrimaryTagTabs();
    // Marks the members of `team` that take less damage than usual from the creature that `opponents` have on the
    // field.
    static void MarkAdvantages(const TeamBase* team, const TeamBase* opponents);

    // ---- Rounds, and the end: tag_team_rounds.cpp ----
    engine::Routine CheckTeamLoss(TeamBase* team);
    void ForceTeamLossCheck(TagTeam* team);
    engine::Routine StartNextRound();
    engine::Routine DisplayReviveScreen();
    virtual void EndBattle();  // lost, or given up
    static void CloseBoard();  // disables the board until the next move
    static void CloseSigns();  // closes tooltips and the modifier panel

    DESCRIBE(TagTeamCombatFlow, base(CombatFlowBase))

protected:
    void RegisterLeftTeamInternal(TeamBase* team) override { PlayerTeam = dynamic_cast<PlayerTagTeam*>(team); }
    void RegisterRightTeamInternal(TeamBase* team) override { EnemyTeam = dynamic_cast<AITagTeam*>(team); }

    // What happens after a team has lost.
    virtual engine::Routine Lose();
    virtual engine::Routine WinRound();
    // The teams that get new members for the next round.
    virtual std::vector<engine::Ref<TagTeam>> NextTeams() const { return {EnemyTeam}; }
    engine::Routine FinishBattle(bool is_won);  // tells the server, cheers after a victory, and shows the result
    bool changes_round_ = false;

    void StopSequence();
    // Also stops the turn in which the round was decided. The other side begins the next round.
    void StopRound();
    static bool IsAutoPlaying();
    static bool IsBoardOpen();                       // the player may move
    static bool IsKnockedOut(const TeamBase* team);  // its creature on the field has fallen
    static bool IsFalling(const TeamBase* team);     // its creature on the field is down, or falling right now
    void ApplyModifiers(TeamBase* team, ModifierLifetimePhase phase);
    void SlideTabs(engine::Routine (CombatTagTab::*slide)());
    void ScheduleHint();
    void ShowHint();

private:
    void OfferSpecial();  // lets the player use a special that is ready, unless they hold a block
    void TeamTagOccured(TagTeam* sender, const TagTeam::TeamTagEventArgs& e);
    static TagTeamCombatSystem* Story();
    engine::Routine WinBattle();
    engine::Routine EndBattleInternal();
    void ReviveTeam();

    bool special_has_struck_ = false;
};

}  // namespace game
