#pragma once
// A fight as trials record it, one per line: battle_trial --again can repeat such fights.

#include <array>
#include <cstdio>
#include <optional>

#include "devtools/standalone_battle.h"

namespace game {

struct FightRecord {
    int tier = 0, battle = 0;
    int number = 1;  // 1: the player's first attempt at this battle, 2: their second ...; 0: won before
    bool is_won = false;
    int evening = 0, strength = 0;                       // the day of the fight, and the team's rating
    std::array<StandaloneBattle::Monster, 3> team = {};  // MonsterGrade::Unset: an empty place

    static FightRecord Begin();     // describes the battle that is about to begin, and the player's team
    void Write(FILE* table) const;  // writes the beginning of a line; the caller can add more, and ends it
    static std::optional<FightRecord> Read(const char* line);
};

}  // namespace game
