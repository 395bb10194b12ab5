#pragma once
// The choice of a battle: who waits there, with which team, for what.

#include "core/base/singleton.h"
#include "data/vocabulary.h"
#include "engine/base/not_built.h"

namespace game {

class BattleSelectView final : public MonoSingleton<BattleSelectView> {
public:
    bool CanQuickBattle() const { return true; }                                    // the tables of battles are there
    void QuickBattleSelect(int battle) { NOT_BUILT("a battle without a choice"); }  // -1: the next one

    // Where the choice opens after a lost battle; -1: where the player is.
    int NodeRedirectPID = -1;
    BattleTier NodeRedirectDifficulty = BattleTier::Normal;

    DESCRIBE(BattleSelectView)
};

}  // namespace game
