#pragma once
// The enemies of a battle of the story. Each round brings new ones.

#include "combat/team/tag_team.h"

namespace game {

class AITagTeam : public TagTeam {
public:
    engine::Routine PopulateTeam() override;  // nobody: they come by rounds
    engine::Routine PopulateTeamAtRound(int round) override;
    void AddInitialCombatEffects() override {}
    void HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) override;

    // Those of them who hit the opponent harder; whom he hits as usual; whom he hits less hard.
    Members GetCombatantsByStrongerElement(const Members& potentialCombatants) const;
    Members GetCombatantsByNeutralElement(const Members& potentialCombatants) const;
    Members GetCombatantsByWeakerElement(const Members& potentialCombatants) const;

    DESCRIBE(AITagTeam, base(TagTeam))
};

}  // namespace game
