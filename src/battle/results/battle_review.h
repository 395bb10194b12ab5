#pragma once
// Watches a story battle, and after a defeat advises the player: why they lost, or what would help.

#include <string>

#include "combat/system/combat_system_base.h"

namespace game {

class TagTeamCombatSystem;

class BattleReview final : public engine::Component {
public:
    std::string Advice() const;  // the id of a text

    void OnStart() override;

    DESCRIBE(BattleReview, base(Component))

private:
    void CountAttack(TeamBase* team, const CombatSystemBase::DamageTakenEventArgs& damage);
    void CountDangerZone(int count);

    // Damage to the player's creatures. 1 is the full health of one creature.
    float by_attacks_ = 0, by_danger_zone_ = 0;
    float without_elements_ = 0;  // what the same attacks would have done if no creature feared another
    int moves_ = 0;
    bool could_use_special_ = false;
    bool has_kept_special_ = false;  // since a special became ready, the player has ended a turn, but used none
};

}  // namespace game
