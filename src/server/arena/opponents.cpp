// Finds opponents for the arena: players from the cloud, and invented ones if these are too few.

#include <algorithm>
#include <cmath>
#include <ranges>

#include "arena/pvp_arena_system.h"
#include "arena/real_player_pvp_data.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/battle_rules.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/data/formats.h"
#include "server/arena/dev_server_pvp.h"
#include "server/arena/fake_player_system.h"
#include "server/cloud/rivals.h"
#include "server/core/dev_server.h"
#include "server/core/dev_server_rewards.h"

namespace game {
namespace {

// The main request fills one reply list in steps: rivals from the cloud, then raised levels and a
// new order for players with many trophies, then invented opponents up to the minimum. Raising and
// sorting come before the filling, so they touch only real players, and invented ones stay behind
// these. The reroll is charged last, and only if the list has someone in it. The tutorial request
// goes round all of this and invents a single opponent.
constexpr int kMinOpponents = 15;          // if the cloud has fewer opponents, invented ones are added
constexpr int kLastOldVersion = 19;        // teams up to this version are converted
constexpr int kFewOpponentsFrom = 1500;    // from this many trophies on, opponents are few, and may be too weak
constexpr size_t kMaxRaisedOpponents = 5;  // by RaiseLevels

// Compares names only, and uses the same list for real and invented players, so a real player who
// shares a name with a listed one is left out too.
bool IsKnown(const std::string& name) {
    const auto& seen = PvPArenaSystem::Instance()->AlreadyPlayedOrSeenFakePlayers;
    return engine::Contains(seen, name);
}

void AddRealPlayers(const std::string& players, const UserPvPData& profile, int rounds,
                    std::vector<PlayerRequestResponse>& opponents) {
    // If the text yields no list, nothing is added here, and invented players take the places
    // later.
    const auto list = engine::FromJson<std::vector<RealPlayerPvPData>>(players, "opponents for the arena");
    if (!list) return;
    for (const RealPlayerPvPData& player : *list) {
        if (IsKnown(player.Name)) continue;
        const auto teams = player.GetTeams(rounds);
        if (!teams) continue;
        // The teams are const, but the conversion changes the monsters behind their shared
        // pointers, so the teams in the reply carry the new levels. Version 19 is still converted,
        // version 20 isn't.
        if (player.Version <= kLastOldVersion)
            for (const Team& team : *teams) DevServerPvP::ConvertOldMonsterData_Ver20(team.MonsterDataList);
        opponents.push_back(
            {player.Name, player.Region, profile.FaceOfOther(player.Avatar), player.Trophies, true, *teams});
    }
}

// Raises the levels of the first opponents, whose trophies are closest to the player's, until their teams are as strong
// as the player's. Otherwise they would be too weak.
void RaiseLevels(const ArenaTeamData& own, std::vector<PlayerRequestResponse>& opponents) {
    // Ends the loop for teams that never get strong enough, for example because their monsters
    // have no content data and can't be raised.
    constexpr int kMostLevels = 60;
    const int strength = own.GetTotalTeamRating();
    for (PlayerRequestResponse& other : opponents | std::views::take(kMaxRaisedOpponents)) {
        // Keeps the original monsters, since each pass starts again from their levels. A monster
        // of level 10 is asked to reach 13 in the third pass, not 10 + 1 + 2 + 3 = 16.
        const std::vector<Team> before = other.Teams;
        // The strength is checked before each pass, so opponents who are already as strong as the
        // player stay unchanged. All teams of an opponent go up by the same number of levels.
        for (int more = 1; more <= kMostLevels && UtilityMethods::GetTeamRating(other.Teams) < strength; ++more)
            for (size_t team = 0; team < before.size(); ++team)
                std::ranges::transform(before[team].MonsterDataList, other.Teams[team].MonsterDataList.begin(),
                                       [more](const std::shared_ptr<MonsterInitData>& monster) {
                                           const ContentMonsterData* species = monster->Content();
                                           return species ? cloud::Raise(*species, *monster->lvl + more) : monster;
                                       });
    }
}

// Sorts by the distance in strength, whether above or below the player. With an own strength of
// 1000, ratings of 900, 1050 and 1100 become 1050, 900, 1100: the two that are 100 apart keep
// their order, because the sort is stable. This must follow RaiseLevels, which relies on the order
// in which the opponents arrived.
void PutEqualsFirst(const ArenaTeamData& own, std::vector<PlayerRequestResponse>& opponents) {
    const int strength = own.GetTotalTeamRating();
    std::ranges::stable_sort(opponents, {}, [strength](const PlayerRequestResponse& other) {
        return std::abs(UtilityMethods::GetTeamRating(other.Teams) - strength);
    });
}

void AddFakePlayers(const UserPvPData& profile, int rounds, std::vector<PlayerRequestResponse>& opponents) {
    const auto levels = profile.PvPTeamData.GetTeamLevelsAverage();
    // The caller makes sure that the list is shorter than kMinOpponents, so this number is
    // positive: with 11 real players, 4 are requested.
    const auto players = FakePlayerSystem::GetFakePlayers(profile.Trophies, kMinOpponents - int(opponents.size()));
    const auto names = FakePlayerSystem::GetFakeProfilesData(int(players.size()));
    for (size_t i = 0; i < players.size(); ++i) {
        PlayerRequestResponse opponent = {.Trophies = players[i]->Trophies,
                                          .Teams = FakePlayerSystem::GetFakeTeams(*players[i], levels, rounds)};
        // There may be fewer prepared profiles than players, and a prepared name may be known
        // already. In both cases name, avatar and region are all generated, so that parts of a
        // profile are never mixed.
        if (i < names.size() && !IsKnown(names[i]->Name)) {
            opponent.PlayerName = names[i]->Name;
            opponent.PlayerAvatar = names[i]->Avatar;
            opponent.PlayerRegion = names[i]->Region;
        } else {
            opponent.PlayerName = FakePlayerSystem::GetFakeName();
            opponent.PlayerAvatar = FakePlayerSystem::GetFakeAvatar();
            opponent.PlayerRegion = FakePlayerSystem::GetFakeRegion();
        }
        opponent.PlayerAvatar = profile.FaceOfOther(opponent.PlayerAvatar);
        opponents.push_back(std::move(opponent));
    }
}

}  // namespace

// Refuses before anything is taken if the purse is too small. The payment itself is a reward with
// a negative quantity: a cost of 50 is applied as -50.
engine::Async<RewardData> DevServerPvP::ChargeReroll(PlayerRecords player) {
    const int cost = (co_await player.LoadData<UserPvPData>())->RerollCost();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (!purse->HasSufficientCurrency(ZXObjectType::SoftCurrency, cost, 0))
        throw Refusal(ErrorType::InsufficientCurrency);
    co_return co_await DevServerRewards::ApplyReward(player, {.RewardType = ZXObjectType::SoftCurrency,
                                                              .Quantity = -cost,
                                                              .TrackingSource = RewardSourceType::RerollPlayer});
}

Reply<MPvPPlayerRequest> DevServerPvP::Serve(MPvPPlayerRequest::CMsg request, PlayerRecords player) {
    // Copied as a plain number, because it is needed both for the cloud request and after the
    // transaction has ended.
    const int rounds = (co_await player.LoadData<UserPvPData>())->RoundsInFight();
    std::string others;
    if (request.FindRealOpponents) {
        co_await player.PushData();  // ends the transaction, so that other requests needn't wait for the cloud
        // No answer from the cloud becomes an empty text, which leads to invented opponents
        // instead of an error.
        others = (co_await DevServer::SendPvPPlayerRequest(request.UserID, rounds)).value_or("");
    }
    // Loaded again, since the push may have ended the transaction of the first load, and other
    // requests could run in the meantime.
    const auto profile = co_await player.LoadData<UserPvPData>();
    // The teams are rebuilt before their strength and average levels are needed below.
    profile->PvPTeamData.Teams.clear();
    profile->DeserializeTeams();

    MPvPPlayerRequest::SMsg reply;
    if (!others.empty()) AddRealPlayers(others, *profile, rounds, reply.Players);
    if (profile->Trophies >= kFewOpponentsFrom) {
        RaiseLevels(profile->PvPTeamData, reply.Players);
        PutEqualsFirst(profile->PvPTeamData, reply.Players);
    }
    if (int(reply.Players.size()) < kMinOpponents) AddFakePlayers(*profile, rounds, reply.Players);
    // If the player can't pay, the refusal thrown here replaces the whole reply, including the
    // opponents already found.
    if (!reply.Players.empty() && request.ReduceRerollCost) reply.RerollReward = co_await ChargeReroll(player);
    co_return reply;
}

Reply<MDoReroll> DevServerPvP::Serve(MDoReroll::CMsg, PlayerRecords player) {
    co_return MDoReroll::SMsg{.RerollReward = co_await ChargeReroll(player)};
}

Reply<MPVPGetTutorialPlayerRequest> DevServerPvP::Serve(MPVPGetTutorialPlayerRequest::CMsg, PlayerRecords player) {
    // The profile serves only to choose the avatar. Neither the player's trophies nor their teams
    // affect this opponent.
    const auto profile = co_await player.LoadData<UserPvPData>();
    PlayerRequestResponse opponent = {.Trophies = engine::RandomInt(0, 10),
                                      .Teams = FakePlayerSystem::GetTutorialFakeTeams()};
    opponent.PlayerName = FakePlayerSystem::GetFakeName();
    opponent.PlayerAvatar = profile->FaceOfOther(FakePlayerSystem::GetFakeAvatar());
    opponent.PlayerRegion = FakePlayerSystem::GetFakeRegion();
    co_return MPVPGetTutorialPlayerRequest::SMsg{.Player = std::move(opponent)};
}

bool DevServerPvP::IsOpponentRatingMatch(const ArenaTeamData& pvpTeamData, const std::vector<Team>& opponentTeam) {
    const int own = pvpTeamData.GetTotalTeamRating(), other = UtilityMethods::GetTeamRating(opponentTeam);
    // The tolerance is a fifth of the own strength, rounded up, and both limits count as a match.
    // For 1003 it is 201, so ratings from 802 to 1204 match.
    const int apart = engine::CeilToInt(float(own) * 0.2f);
    return std::max(0, own - apart) <= other && other <= own + apart;
}

// Changes the monsters in place and must run only once for each: level 10 becomes 24, and a second
// run would make it 58 if the grade allows that. Null entries and monsters without content data
// are left alone.
void DevServerPvP::ConvertOldMonsterData_Ver20(const std::vector<std::shared_ptr<MonsterInitData>>& monsters) {
    const MonsterUpgradeDataTable& grades = *MonsterUpgradeDataTable::Instance();
    for (const auto& monster : monsters) {
        const ContentMonsterData* species = monster ? monster->Content() : nullptr;
        if (!species) continue;
        // The grade is limited first, because the highest level allowed below depends on the
        // corrected grade.
        const MonsterGrade grade = grades.ClampGradeForRatity(MonsterGrade(*monster->grd), species->Rarity);
        monster->lvl = std::min(engine::RoundToInt(float(monster->lvl) * 2.4f), grades.GetMaxLevelForGrade(grade));
        monster->grd = int(grade);
    }
}

}  // namespace game
