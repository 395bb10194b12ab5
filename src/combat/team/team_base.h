#pragma once
// One side in a fight, in the story or in the arena.

#include <memory>
#include <vector>

#include "combat/team/combatant_base.h"

namespace game {

class TeamBase : public engine::Component {
public:
    CombatOrientation Orientation = CombatOrientation::Left;
    engine::Ref<engine::Object> CombatantPrefab;         // null: members are created without graphics
    engine::Ref<CombatantBase> CurrentCombatant;         // on the field
    std::vector<engine::Ref<CombatantBase>> Combatants;  // members in this round, in team order
    engine::TaskHandle AttackRoutine;
    bool Initialised = false, Initialising = false;
    engine::Ref<engine::Object> ParticleDestination;  // where the effects of blocks fly to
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

    // Switching, and the decisions that the game takes for the enemy and in auto-play.
    virtual bool IsSwitching() const { return false; }                       // one member is replacing another
    virtual CombatantBase* NextInFront() const { return CurrentCombatant; }  // on the field after a running switch
    virtual engine::Routine MakeTagDecision() = 0;
    virtual bool MakeSpecialDecision(CombatantBase* combatantToCheck) = 0;

private:
    engine::Ref<TeamBase> opposing_team_;

    DESCRIBE(TeamBase, base(Component), fields(Orientation, CombatantPrefab, ParticleDestination))
};

}  // namespace game
