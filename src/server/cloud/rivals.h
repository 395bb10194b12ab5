#pragma once
// The 96 invented players of the leaderboards and the arena, who are always the same. If the arena needs more
// opponents, FakePlayerSystem invents them.

#include <string>
#include <vector>

#include "arena/real_player_pvp_data.h"
#include "engine/core/task.h"

namespace game::cloud {

inline constexpr int kRivals = 96;

// The leaderboards: House is the global one, Neighbours the regional one. Season counts the trophies that were won in
// the current season, the others count all trophies.
enum class Board { Season, House, Neighbours };

// Developers can add rivals to a board. These have more trophies than the others, and never fight in the arena.
engine::Async<int> RivalsOn(Board board);
engine::Async<void> AddRivals(Board board, int count);

// Rivals are numbered from 0, in the order of their trophies. Throws if rivals.json can't be read.
RealPlayerPvPData MakeRival(int number);
std::string RivalName(int number);  // "Hedwig", or a cousin: "Hedwig III"
int RivalTrophies(int number);

int UsualLevel(int trophies);  // of the creatures of a player with this many trophies
std::shared_ptr<MonsterInitData> Raise(const ContentMonsterData& species, int level);

// Returns the trophies that a rival has won in a season by the end of `day`. Days count from 1.
int RivalSeasonTrophies(int number, int season, int day);

}  // namespace game::cloud
