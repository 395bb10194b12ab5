#pragma once
// The enemy team in a battle. Each round brings new members. The arena has a derived class.

#include "combat/team/tag_team.h"

namespace game {

class AITagTeam : public TagTeam {
public:
    engine::Routine PopulateTeam() override;  // does nothing: PopulateTeamAtRound adds the members
    engine::Routine PopulateTeamAtRound(int round) override;
    void AddInitialCombatEffects() override {}
    void HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) override;

    // Return, in this order: the members that do extra damage to the opponent, that take the usual damage from it, and
    // that take less.
    Members GetCombatantsByStrongerElement(const Members& potentialCombatants) const;
    Members GetCombatantsByNeutralElement(const Members& potentialCombatants) const;
    Members GetCombatantsByWeakerElement(const Members& potentialCombatants) const;

    DESCRIBE(AITagTeam, base(TagTeam))
};

}  // namespace game
