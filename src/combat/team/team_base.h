#pragma once
// One side of the fight, in the story as in the arena.

#include <memory>
#include <vector>

#include "combat/team/combatant_base.h"

namespace game {

class TeamBase : public engine::Component {
public:
    CombatOrientation Orientation = CombatOrientation::Left;
    engine::Ref<engine::Object> CombatantPrefab;         // without one its members are bare
    engine::Ref<CombatantBase> CurrentCombatant;         // on the field
    std::vector<engine::Ref<CombatantBase>> Combatants;  // of this round, in the order of the team
    engine::TaskHandle AttackRoutine;
    bool Initialised = false, Initialising = false;
    engine::Ref<engine::Object> ParticleDestination;  // where flies what the board gives
    bool TaggingEnabled = false;

    TeamBase* OpposingTeam() const { return opposing_team_; }
    virtual void SetOpposingTeam(TeamBase* team) { opposing_team_ = team; }

    virtual engine::Routine Initialise() = 0;
    virtual engine::Routine PopulateTeam() = 0;
    virtual engine::Routine PopulateTeamAtRound(int round) = 0;
    virtual engine::Routine PreparationCoroutine() = 0;
    virtual engine::Routine AttackCoroutine() = 0;
    virtual engine::Routine AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex,
                                          bool PlayerTeam) = 0;
    virtual void ClearTeam() = 0;
    virtual void RemoveTeamMember(CombatantBase* Combatant) = 0;
    virtual void SetFirstCombatant() = 0;
    virtual void AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) = 0;
    virtual void EnableTagging(bool playTransitionInAnimation) = 0;
    virtual void DisableTagging() = 0;
    virtual void AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) = 0;

    // When the game plays for the team: whether another one takes over, and whether the special is used.
    virtual bool IsSwitching() const { return false; }  // one member leaves for another
    virtual CombatantBase* NextInFront() const { return CurrentCombatant; }  // who stands there once he has come
    virtual engine::Routine MakeTagDecision() = 0;
    virtual bool MakeSpecialDecision(CombatantBase* combatantToCheck) = 0;

private:
    engine::Ref<TeamBase> opposing_team_;

    DESCRIBE(TeamBase, base(Component), fields(Orientation, CombatantPrefab, ParticleDestination))
};

}  // namespace game
