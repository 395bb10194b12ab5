#pragma once
// What a battle counts in addition to its result, for example for achievements.

#include "engine/data/describe.h"

namespace game {

DESCRIBED_ENUM(BoardEvent, Invalid = -1, MonsterSpecial, PlayerSpecial, CrossCut, SquareStrike, CriticalHit, BoardClear)

struct BoardEventWrapper {
    BoardEvent Type = BoardEvent::Invalid;
    int Count = 0;
    DESCRIBE(BoardEventWrapper, fields(Type, Count))
};

// Damage is counted for the best single attack, and for the whole battle.
DESCRIBED_ENUM(BattleScope, Invalid = -1, Attack, Battle)

struct BattleScopeWrapper {
    BattleScope Scope = BattleScope::Invalid;
    int Value = 0;
    DESCRIBE(BattleScopeWrapper, fields(Scope, Value))
};

}  // namespace game
