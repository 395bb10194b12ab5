/*
 * Holds only the SYSTEM entry; the methods are in the header.
 */
#include "meta/faction_season_reward_tables.h"

namespace game {

SYSTEM(FactionSeasonRewardTables)

}  // namespace game
