/*
 * Counts what the player still lacks by comparing the content tables with the player's records.
 * FindGoals() calls one counter for each kind of goal and changes nothing. The records are read
 * through global instances, so the data must be loaded first.
 */
#include "goals.h"

#include <algorithm>

#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "devtools/beginner_bot.h"

using namespace game;

namespace trial {
namespace {

// Battles count from 0 on each road. A new player lacks 3 * 85 = 255.
int CountBattles() {
    int left = 0;
    for (const BattleTier road : {BattleTier::Normal, BattleTier::Hard, BattleTier::Extreme})
        for (int battle = 0; battle < kStoryBattles; ++battle) left += !BeginnerBot::HasWon(battle, road);
    return left;
}

// Returns how many species the player has never had, and for how many they have no fully grown creature.
std::pair<int, int> CountSpecies() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const auto monsters = MonsterCollection::Instance()->GetMonstersList();
    int unknown = 0, not_grown = 0;
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        if (species->IsBoss) continue;  // can't be owned
        unknown += !user.encyclopediaOwned->GetBit(int(species->PID));
        // A species without any creature counts here as well, so one that was never owned is in
        // both numbers.
        not_grown += std::ranges::none_of(monsters, [&](const auto& monster) {
            return unsigned(monster->TID) == species->PID && monster->IsAtMaxLevel();
        });
    }
    return {unknown, not_grown};
}

int CountLeagues() {
    const int trophies = DataLayer::Instance()->PvPData->Trophies;
    int left = 0;
    // Uses the present trophies, so the number can rise again after losses. With 100 trophies, a
    // league from 100 is reached and one from 101 is left.
    for (const auto& [pid, league] : ContentLayer::GetTableContents<ContentLeagueData>())
        left += league->MinTrophies > trophies;
    return left;
}

int CountAchievements() {
    int left = 0;
    for (const auto& [pid, achievement] : ContentLayer::GetTableContents<ContentAchievementData>()) {
        const auto own = DataLayer::Instance()->PlayerAchievements.Find(achievement->PID);
        // An achievement without a record counts as open. Those hidden from the player are left
        // out, whether complete or not.
        left += !achievement->ExcludeFromUI && !(own && own->Complete());
    }
    return left;
}

}  // namespace

// A goal is complete at 0. The levels are cut off there, so a player above the maximum doesn't get
// a negative number.
std::vector<Goal> FindGoals() {
    const auto [unknown, not_grown] = CountSpecies();
    return {{"battles", CountBattles()},
            {"species owned", unknown},
            {"species fully grown", not_grown},
            {"player levels", std::max(Global::GConfig->MaxPlayerLevel - *DataLayer::Instance()->UserGameData->lvl, 0)},
            {"leagues", CountLeagues()},
            {"achievements", CountAchievements()}};
}

}  // namespace trial
