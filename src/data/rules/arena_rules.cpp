/*
 * Answers questions about the arena from the content tables and works out trophy changes, without
 * keeping state of its own. Leaderboards are found in two steps: a league's PID gives its
 * category, and the category gives the board. The trophies of a fight come from GetTrophyChange();
 * GetTrophyLoss() builds on it and adds the limit of the league.
 */
#include "data/rules/arena_rules.h"

#include <algorithm>
#include <cmath>

#include "content/config/global_config.h"
#include "content/global.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"

namespace game::UtilityMethods {
namespace {

const ContentSeasonLeaderboardData* LeaderboardFor(LeagueCategory category) {
    const auto* found = FirstRecord<ContentSeasonLeaderboardData>(
        [&](const auto& board) { return engine::Contains(board.Categories, category); });
    if (!found)
        engine::LogError("No season leaderboard includes the league " + std::string(engine::EnumName(category)));
    return found;
}

constexpr float kTrophiesAtStake = 60;

// Ranges from almost 1, if the opponent has far more trophies, to almost 0, if they have far fewer.
float GetSurprise(int trophies, int enemyTrophies) {
    // Equal trophies give 0.5, so 30 are at stake. An opponent with 400 more gives 1 / 1.1, about
    // 54 trophies; one with 400 fewer gives 1 / 11, about 5. Without the conversion to float,
    // differences below 400 would be cut to 0.
    return 1 / (1 + std::pow(10.f, float(trophies - enemyTrophies) / 400));
}

}  // namespace

const ContentLeagueData* GetLeagueData(unsigned leaguePID) {
    return ContentLayer::GetDataObject<ContentLeagueData>(leaguePID);
}

const ContentLeagueData* GetLeagueAt(int trophies) {
    return FirstRecord<ContentLeagueData>(
        [&](const auto& league) { return league.MinTrophies <= trophies && trophies <= league.MaxTrophies; });
}

LeagueCategory GetLeagueCategory(unsigned leaguePID) {
    const ContentLeagueData* league = GetLeagueData(leaguePID);
    return league ? league->GetLeagueCategory() : LeagueCategory::Training;
}

int GetTrophyChange(const ContentLeagueData& league, int trophies, int enemyTrophies, bool won) {
    const float stake = GetSurprise(trophies, enemyTrophies) * kTrophiesAtStake;
    // The limits apply after LostTrophiesMult and before the sign, so even a small loss costs at
    // least MinTrophiesOnBattlePvP.
    const int amount = std::clamp(engine::FloorToInt(won ? stake : stake * league.LostTrophiesMult),
                                  Global::GConfig->MinTrophiesOnBattlePvP, Global::GConfig->MaxTrophiesOnBattlePvP);
    return won ? amount : -amount;
}

int GetTrophyLoss(const ContentLeagueData& league, int trophies, int enemyTrophies) {
    // With 1010 trophies in a league from 1000, a change of -30 becomes -10. At 990, already below
    // the league, max() gives 10 and min() turns it into 0, so a loss never adds trophies.
    return std::min(std::max(GetTrophyChange(league, trophies, enemyTrophies, false), league.MinTrophies - trophies),
                    0);
}

const ContentSeasonLeaderboardData* GetSeasonalLeaderboardData(unsigned leaguePID) {
    return LeaderboardFor(GetLeagueCategory(leaguePID));
}

unsigned GetSeasonalLeaderboardPID(LeagueCategory leagueCategory) {
    const ContentSeasonLeaderboardData* board = LeaderboardFor(leagueCategory);
    return board ? board->PID : 0;
}

// An unknown PID counts as Training, so it gets that category's leaderboard.
unsigned GetSeasonalLeaderboardPID(unsigned leaguePID) {
    return GetSeasonalLeaderboardPID(GetLeagueCategory(leaguePID));
}

RankReward GetRankReward(unsigned seasonLeaderboardPID, int rank) {
    const auto* board = ContentLayer::GetDataObject<ContentSeasonLeaderboardData>(seasonLeaderboardPID);
    // Without ranges there is no last one to fall back on, so the reward stays empty.
    if (!board || board->RankRewards.empty()) return {};
    return BandOf(board->RankRewards, rank, &RankReward::MinRank, &RankReward::MaxRank);
}

const ContentArenaSeasonData* GetNewArenaSeason() {
    const double now = TimerManager::GetTime();
    const auto* running = FirstRecord<ContentArenaSeasonData>([&](const auto& season) {
        // The end is excluded: a season from 100 that lasts 50 runs at 149 but not at 150, when
        // the next can begin.
        return season._AvailableBegin <= now && now < season._AvailableBegin + season.Duration;
    });
    // The first season may be over or not yet begun; a caller that needs a running one must check
    // its times.
    return running ? running : FirstRecord<ContentArenaSeasonData>([](const auto&) { return true; });
}

bool PlayedArenaTutorial() {
    const UserData& user = *User();
    // Lesson 45 is about the arena (assets/content/story/tutorials.json). At present, 46 and 50 don't exist.
    return user.IsTutorialComplete(45) || user.IsTutorialComplete(46) || user.IsTutorialComplete(50);
}

std::string GetContinent(const std::string& countryCode) {
    const auto* country =
        FirstRecord<ContentContinentsData>([&](const auto& country) { return country.CountryCode == countryCode; });
    return country ? country->Continent : "NorthAmerica";
}

}  // namespace game::UtilityMethods
