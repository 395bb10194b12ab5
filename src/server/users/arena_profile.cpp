// Sends the player's arena profile. Before that, it is adapted to content that has changed since the last login.

#include <unordered_set>

#include "content/catalogue/arena.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "server/arena/leagues.h"
#include "server/core/dev_server.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

void FindLeague(UserPvPData& profile) {
    if (!UtilityMethods::GetLeagueData(profile.CurrentLeaugePID)) {
        if (const ContentLeagueData* league = UtilityMethods::GetLeagueAt(profile.Trophies))
            profile.CurrentLeaugePID = league->PID;
        return;
    }
    const ContentLeagueData* top = arena::TopLeague();
    if (!top || profile.Trophies < top->MinTrophies || profile.CurrentLeaugePID == top->PID) return;
    profile.Trophies = top->MinTrophies;
    profile.CurrentLeaugePID = top->PID;
}

// Makes sure that there is one status for each milestone in the content, and no other.
void UpdateMilestones(UserPvPData& profile) {
    std::vector<TrophyRoadRewardStatus> road = *profile.RewardStatus;
    std::unordered_set<unsigned> known;
    std::erase_if(road, [&](const auto& status) {
        return !known.insert(status.PID).second || !ContentLayer::GetDataObject<ContentTrophyRoadData>(status.PID);
    });
    for (TrophyRoadRewardStatus current : TrophyRoadRewardStatus::GetTrophyRewardStatus(profile.Trophies)) {
        TrophyRoadRewardStatus* status = TrophyRoadRewardStatus::Find(road, current.PID);
        // Only incomplete milestones are updated: others stay claimable or claimed, even if the player loses trophies.
        if (!status)
            road.push_back(current);
        else if (status->GetRewardStatus() == eMilestoneRewardState::Incomplete)
            status->Status = current.Status;
    }
    profile.RewardStatus = std::move(road);
}

bool HasPlayedArena(const UserPvPData& profile) {
    return FeatureController::IsFeatureUnlocked(Feature::PlayArena, UtilityMethods::User().get()) &&
           (UtilityMethods::PlayedArenaTutorial() || profile.Trophies > 0);
}

void UpdateSeason(UserPvPData& profile, bool plays) {
    if (!plays) return profile.SeasonData.Reset();
    const auto season = DataLayer::Instance()->GlobalSeasonLeaderboardData;
    if (season && profile.IsSeasonExist() && profile.SeasonIndex() == season->SeasonIndex &&
        !profile.SeasonData.PlayFightInSeason)
        profile.SeasonData.LastDailyReceiveDay = season->Day;
}

}  // namespace

Reply<MUserPvPData> DevServerUsers::Serve(MUserPvPData::CMsg request, PlayerRecords player) {
    // Without the content, the player could get a wrong continent for good, and claim rewards of the trophy road twice.
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    auto profile = co_await player.FindData<UserPvPData>();
    if (profile) {
        FindLeague(*profile);
        UpdateMilestones(*profile);
    } else {
        profile = co_await player.LoadData<UserPvPData>();
        profile->SetDefaultData();
    }
    if (profile->Continent->empty()) {
        const std::string country = (co_await DevServer::SendFindRegionRequest(request.UserID)).value_or("");
        if (!country.empty()) {
            profile->CountryCode = country;
            profile->Continent = UtilityMethods::GetContinent(country);
        }
    }
    const bool plays = HasPlayedArena(*profile);
    UpdateSeason(*profile, plays);
    co_return MUserPvPData::SMsg{.Data = engine::ToJson(*profile), .IsArenaTutorialComplete = plays};
}

}  // namespace game
