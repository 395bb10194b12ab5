#include "data/rules/arena_rules.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "engine/base/log.h"

namespace game::UtilityMethods {

const ContentLeagueData* GetLeagueData(unsigned leaguePID) {
    return ContentLayer::GetDataObject<ContentLeagueData>(leaguePID);
}

LeagueCategory GetLeagueCategory(unsigned leaguePID) {
    const ContentLeagueData* league = GetLeagueData(leaguePID);
    return league ? league->GetLeagueCategory() : LeagueCategory::Training;
}

unsigned GetSeasonalLeaderboardPID(LeagueCategory leagueCategory) {
    for (const auto& [pid, board] : ContentLayer::GetTableContents<ContentSeasonLeaderboardData>())
        if (std::ranges::find(board->Categories, leagueCategory) != board->Categories.end()) return pid;
    engine::LogError("No leaderboard ranks the league " + std::string(engine::EnumName(leagueCategory)));
    return 0;
}

unsigned GetSeasonalLeaderboardPID(unsigned leaguePID) {
    return GetSeasonalLeaderboardPID(GetLeagueCategory(leaguePID));
}

RankReward GetRankReward(unsigned seasonLeaderboardPID, int rank) {
    const auto* board = ContentLayer::GetDataObject<ContentSeasonLeaderboardData>(seasonLeaderboardPID);
    if (!board || board->RankRewards.empty()) return {};
    const auto found = std::ranges::find_if(
        board->RankRewards, [&](const RankReward& band) { return band.MinRank <= rank && rank <= band.MaxRank; });
    return found == board->RankRewards.end() ? board->RankRewards.back() : *found;
}

}  // namespace game::UtilityMethods
