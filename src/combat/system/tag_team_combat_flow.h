#pragma once
// The turns of a battle, and in the story also its rounds. One sequence plays the player's turn and the enemy's, and
// ends by starting the next one. After each step in which creatures can fall it looks whether a team has lost.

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
    float VictoryDuration = 1.5f, TimeBetweenTeamAttacks = 1;
    bool Revive = false, ReviveDecisionMade = false;  // what the player chose after a defeat
    State::Type LoseExitState = State::Map();         // where he goes then
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> EnemyTeam;
    engine::TaskHandle BattleSequenceCoroutine;
    eTurn CurrentTurn = eTurn::Player;

    // The first turn waits for this: all that the teams begin with is at work, and the battle was announced.
    bool HasBegun = false;
    bool IsOver = false;

    TagTeamCombatFlow() { WaitForPlayerCollectionProcess = true; }
    engine::Routine Initialise() override;
    void RunBattleSequence() override;
    engine::Routine RunBattleSequenceCoroutine() override;
    void OnCombatFlowComplete() override;
    void SetInitialTeamOrder() { TeamOrder = {PlayerTeam.Get(), EnemyTeam.Get()}; }

    // ---- Its steps ----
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
    engine::Routine PostOppenentCollectionSpawn();  // no turn of the story has it

    // ---- Specials ----
    void CheckForSpecialActivation(bool interactable);  // shows whose is ready, and whether it can be used now
    SpecialType ShowSpecial(CombatantBase* combatant, bool interactable);  // of who is, or will be, on the field
    engine::Routine PerformProtagnoistSpecial(std::function<void()> specialComplete);
    void HandleProtagonistSpecialEvent(engine::ClipEvent event);  // the blow of the protagonist's special lands

    void HideAllTagTabs();
    void ShowAllTagTabs();
    void ShowPrimaryTagTabs();
    // Marks those members whom the other team's front creature hits less hard than others do.
    static void MarkAdvantages(const TeamBase* team, const TeamBase* opponents);

    // ---- Rounds, and the end: tag_team_rounds.cpp ----
    engine::Routine CheckTeamLoss(TeamBase* team);
    void ForceTeamLossCheck(TagTeam* team);
    engine::Routine StartNextRound();
    engine::Routine DisplayReviveScreen();
    virtual void EndBattle();  // lost, or given up
    static void CloseBoard();  // until the next move
    static void CloseSigns();  // what lies over the fight

    DESCRIBE(TagTeamCombatFlow, base(CombatFlowBase))

protected:
    void RegisterLeftTeamInternal(TeamBase* team) override { PlayerTeam = dynamic_cast<PlayerTagTeam*>(team); }
    void RegisterRightTeamInternal(TeamBase* team) override { EnemyTeam = dynamic_cast<AITagTeam*>(team); }

    // What follows when a team has fallen.
    virtual engine::Routine Lose();
    virtual engine::Routine WinRound();
    virtual std::vector<engine::Ref<TagTeam>> NextTeams() const { return {EnemyTeam}; }  // who comes anew to a round
    engine::Routine FinishBattle(bool is_won);  // tells the server, cheers, and shows the result
    bool changes_round_ = false;

    void StopSequence();
    static bool IsAutoPlaying();
    static bool IsBoardOpen();                       // the player may move
    static bool IsKnockedOut(const TeamBase* team);  // who is on the field
    static bool IsFalling(const TeamBase* team);     // or is about to be
    void ApplyModifiers(TeamBase* team, ModifierLifetimePhase phase);
    void SlideTabs(engine::Routine (CombatTagTab::*slide)());
    void ScheduleHint();
    static bool IsPondering();  // it is his move, and no hint is on its way
    void ShowHint();

private:
    void OfferSpecial();  // to the player, once he holds no block
    void TeamTagOccured(TagTeam* sender, const TagTeam::TeamTagEventArgs& e);
    static TagTeamCombatSystem* Story();
    engine::Routine WinBattle();
    engine::Routine EndBattleInternal();
    void ReviveTeam();

    engine::Routine QuickenLongTurn();

    engine::TaskHandle quickening_;
    bool special_has_struck_ = false;
};

}  // namespace game
