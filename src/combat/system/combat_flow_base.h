#pragma once
// Whose turn it is, and what the fight waits for. A turn of a side goes over to the board and comes back: each of the
// three flags is set when work is handed to the board, and cleared when the board tells that it is done.

#include <array>

#include "combat/system/team_event_args.h"
#include "combat/team/team_base.h"

namespace game {

class CombatFlowBase : public engine::Component {
public:
    using TeamEventArgs = game::TeamEventArgs;
    engine::Event<> CombatFlowCompleteEvent;                                         // the player may move
    engine::Event<CombatFlowBase*, const TeamEventArgs&> PlayerTurnCompleteEvent;    // the opponent may collect
    engine::Event<CombatFlowBase*, const TeamEventArgs&> OpponentTurnCompleteEvent;  // the board may refill

    bool Initialising = false, Initialised = false;
    bool WaitForPlayerCollectionProcess = false, WaitForOpponentCollectionProcess = false,
         WaitForPostOpponentTurnCollectionSpawn = false;
    bool ProtagonistSpecialActivated = false;  // it is ready to be used
    // What acts on the player's team at the start of its turn has done so: who is stunned, and whose special is ready,
    // is known from here on.
    bool HasTurnBegun = true;

    engine::Ref<TeamBase> LeftTeam, RightTeam;
    std::array<engine::Ref<TeamBase>, 2> TeamOrder;  // who acts first in a sequence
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
    // The flag first: who hears the event may clear it at once.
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
