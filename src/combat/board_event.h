#pragma once
// What a battle counts beside its result, for achievements and quests.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(BoardEvent, Invalid = -1, MonsterSpecial, PlayerSpecial, CrossCut, SquareStrike, CriticalHit, BoardClear)

// Damage is counted for the best single attack, and for the whole battle.
DESCRIBED_ENUM(BattleScope, Invalid = -1, Attack, Battle)

}  // namespace game
