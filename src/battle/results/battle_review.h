#pragma once
// Looks on while a battle of the story is fought, and says after a defeat what it was lost by and what would help.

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

    // In whole creatures: 1 is all the health that one has.
    float by_blows_ = 0, by_feared_ones_ = 0, by_fallen_blocks_ = 0;
    int moves_ = 0;
    bool could_use_special_ = false;
    bool has_kept_special_ = false;  // for a move or more; one that was charged by the last move is nobody's fault
};

}  // namespace game
