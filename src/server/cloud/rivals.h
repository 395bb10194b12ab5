#pragma once
// The other Keepers whom the player meets in the arena and on its boards: 96 of them, always the same ones.

#include <string>
#include <vector>

#include "arena/real_player_pvp_data.h"
#include "engine/core/task.h"

namespace game::cloud {

inline constexpr int kRivals = 96;

// The season's board counts what was won in it, the others all that somebody has.
enum class Board { Season, House, Neighbours };

// Developers fill boards with more of them, who stand above the others. Nobody can meet these.
engine::Async<int> RivalsOn(Board board);
engine::Async<void> AddRivals(Board board, int count);

// By number, from the bottom of the house to its top. Throws when the package lacks their list.
RealPlayerPvPData MakeRival(int number);
std::string RivalName(int number);  // "Hedwig", or a cousin: "Hedwig III"
int RivalTrophies(int number);

int UsualLevel(int trophies);  // of the creatures of somebody who has so many
std::shared_ptr<MonsterInitData> Raise(const ContentMonsterData& species, int level);

// What he has won in a season by the end of its day; 0 before the first one.
int RivalSeasonTrophies(int number, int season, int day);

}  // namespace game::cloud
