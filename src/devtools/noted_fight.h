#pragma once
// A fight as trials write it down, one a line: battle_trial --again plays it once more, with the same team.

#include <array>
#include <cstdio>
#include <optional>

#include "devtools/bare_battle.h"

namespace game {

struct NotedFight {
    int tier = 0, battle = 0;
    int number = 1;  // the player's first try there, his second ...
    bool is_won = false;
    int evening = 0, strength = 0;                  // when it was, and what his team is worth
    std::array<BareBattle::Creature, 3> team = {};  // in an empty place none of any kind

    static NotedFight Begin();      // what he fights now, with whom
    void Write(FILE* table) const;  // begins a line; a trial can go on with what else it knows
    static std::optional<NotedFight> Read(const char* line);
};

}  // namespace game
