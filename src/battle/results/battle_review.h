#pragma once
// Watches a story battle, and after a defeat advises the player: why they lost, or what would help.

#include <string>

#include "combat/system/combat_system_base.h"

namespace game {

class TagTeamCombatSystem;

class BattleReview final : public engine::Component {
public:
    std::string Advice() const;  // the key of a text

    void OnStart() override;

    DESCRIBE(BattleReview, base(Component))

private:
    void CountBlow(TeamBase* team, const CombatSystemBase::DamageTakenEventArgs& damage);
    void CountFallenBlocks(int count);

    // Damage to the player's creatures; 1 is the full health of one creature.
    float by_blows_ = 0, by_feared_ones_ = 0, by_fallen_blocks_ = 0;
    int moves_ = 0;
    bool could_use_special_ = false;
    bool has_kept_special_ = false;  // the player has made a move while a special was ready, and has used none since
};

}  // namespace game
