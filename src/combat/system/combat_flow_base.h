#pragma once
// Whose turn it is, and what the fight is waiting for. In a turn, work goes to the board and back: each of the three
// flags WaitFor... is set when work is handed to the board, and cleared when the board reports that it is done.

#include <array>

#include "combat/system/team_event_args.h"
#include "combat/team/team_base.h"

namespace game {

class CombatFlowBase : public engine::Component {
public:
    using TeamEventArgs = game::TeamEventArgs;
    engine::Event<> CombatFlowCompleteEvent;                                         // the player may move
    engine::Event<CombatFlowBase*, const TeamEventArgs&> PlayerTurnCompleteEvent;    // the enemy may collect blocks
    engine::Event<CombatFlowBase*, const TeamEventArgs&> OpponentTurnCompleteEvent;  // the board may refill; unused

    bool Initialising = false, Initialised = false;
    bool WaitForPlayerCollectionProcess = false, WaitForOpponentCollectionProcess = false,
         WaitForPostOpponentTurnCollectionSpawn = false;
    bool ProtagonistSpecialActivated = false;  // ready to be used
    // The modifiers at the start of the player's turn have acted. Only then is it certain who is stunned and whose
    // special is ready.
    bool HasTurnBegun = true;

    engine::Ref<TeamBase> LeftTeam, RightTeam;
    std::array<engine::Ref<TeamBase>, 2> TeamOrder;  // in the order in which they act
    int ActiveTeamIndex = 0;
    TeamBase* CurrentTeam() const { return TeamOrder[size_t(ActiveTeamIndex)]; }
    int OpposingTeamIndex() const { return ActiveTeamIndex == 0 ? 1 : 0; }
    TeamBase* OpposingTeam() const { return TeamOrder[size_t(OpposingTeamIndex())]; }

    void RegisterLeftTeam(TeamBase* team) {
        LeftTeam = team;
        RegisterLeftTeamInternal(team);
    }
    void RegisterRightTeam(TeamBase* team) {
        RightTeam = team;
        RegisterRightTeamInternal(team);
    }

    virtual engine::Routine Initialise() = 0;
    virtual void RunBattleSequence() = 0;
    virtual engine::Routine RunBattleSequenceCoroutine() = 0;
    // Set the flag first, because a listener of the event may clear it immediately.
    virtual void OnPlayerTurnComplete(TeamBase* team) {
        WaitForOpponentCollectionProcess = true;
        PlayerTurnCompleteEvent.Raise(this, {team});
    }
    virtual void OnOpponentTurnComplete(TeamBase* team) {
        WaitForPostOpponentTurnCollectionSpawn = true;
        OpponentTurnCompleteEvent.Raise(this, {team});
    }
    virtual void OnCombatFlowComplete() { CombatFlowCompleteEvent.Raise(); }

    DESCRIBE(CombatFlowBase, base(Component))

protected:
    virtual void RegisterLeftTeamInternal(TeamBase* team) = 0;
    virtual void RegisterRightTeamInternal(TeamBase* team) = 0;
};

}  // namespace game
