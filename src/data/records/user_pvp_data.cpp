/*
 * Keeps the player's arena record in step with the league, milestone and season tables of the
 * content. CurrentLeaugePID is the main link: the cost of a reroll, the rounds in a fight, the
 * season's leaderboard and the fall to a lower league are looked up through it. Teams exist twice,
 * as text in Teams and parsed in PvPTeamData, and the serializing methods bring one in line with
 * the other. For the season, SetSeason() fixes the starting day and the leaderboard, from which
 * GetMissingDailyRewards() later adds up what is owed.
 */
#include "data/records/user_pvp_data.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "core/base/dispatcher.h"
#include "data/messages/arena.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/arena_rules.h"
#include "data/rules/filter_bits.h"
#include "data/rules/reward_strings.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"

namespace game {
namespace {

// Returns the first league that fits. If there is none, the content is wrong.
template <class Condition>
const ContentLeagueData* FindLeague(Condition fits) {
    // Several leagues may fit; the order of the table decides.
    for (const auto& [pid, league] : ContentLayer::GetTableContents<ContentLeagueData>())
        if (fits(*league)) return league;
    engine::LogError("The arena has no league for this player");
    return nullptr;
}

// An empty name means that nothing was chosen and gives `none` without a log entry. An unknown
// name is logged and then treated the same way.
template <class E>
E ParseName(const std::string& name, E none) {
    if (name.empty()) return none;
    if (const auto value = engine::ParseEnum<E>(name)) return *value;
    engine::LogError("\"" + name + "\" isn't a value of " + std::string(engine::EnumOf<E>().Name()));
    return none;
}

}  // namespace

void UserPvPData::NotifyPropertyChanged(std::string_view propertyName) {
    // Sets the index before the base class handles the change, so that code reacting there already
    // finds the new team.
    if (propertyName == "active_team") PvPTeamData.CurrentTeamIndex = active_team;
    BaseDataObject::NotifyPropertyChanged(propertyName);
}

// ---- The profile ----

Avatar UserPvPData::GetAvatar() const {
    return ParseName(Avatar, game::Avatar::Claudia);
}
Region UserPvPData::GetRegion() const {
    return ParseName(Region, game::Region::None);
}

std::string UserPvPData::FaceOfOther(const std::string& avatar) const {
    // Compares with GetAvatar(), not with the stored name, so a player who has chosen nothing
    // counts as Claudia here too.
    if (avatar != engine::EnumName(GetAvatar())) return avatar;
    const size_t faces = engine::EnumOf<game::Avatar>().Names().size();
    // The remainder wraps around the end: Mercury has index 5 of 6 names, and (5 + 1) % 6 gives 0,
    // Claudia.
    return std::string(engine::EnumName(game::Avatar((size_t(GetAvatar()) + 1) % faces)));
}

void UserPvPData::SetDefaultData() {
    Name = "Player" + engine::ToText(engine::RandomInt(1000, 9999));
    Trophies = 0;
    Avatar = "";
    Region = "None";
    Teams = "";
    // A new player has 0 trophies, so the league must start at 0 or below.
    const ContentLeagueData* first = FindLeague([](const auto& league) { return league.MinTrophies < 1; });
    CurrentLeaugePID = first ? first->PID : 0;
    NextDailyRewardTime = 0;
    TotalKeysWin = 0;
    TotalGoldWin = 0;
    TotalBattlePlayedToday = 0;
    LastSeasonLeaderoboardPID = 0;
    SeasonData.Reset();
    RewardStatus = TrophyRoadRewardStatus::GetDefaultTrophyRewardStatus();
}

std::string UserPvPData::ToString() const {
    return *engine::Format("{0} , {1} , {2}", *Name, *Region, *Trophies);
}

// ---- Trophies and league ----

int UserPvPData::RerollCost() const {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(CurrentLeaugePID);
    return league ? league->RerollCost : 0;
}
int UserPvPData::RoundsInFight() const {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(CurrentLeaugePID);
    return league ? league->RoundsInFight : 0;
}

RecordList<PendingRewardsData> UserPvPData::FallBack(const ContentLeagueData& league, const std::string& message,
                                                     std::vector<unsigned>& resetMilestonesPID) {
    RecordList<PendingRewardsData> unclaimed;
    // Must be read before ResetLeague() overwrites CurrentLeaugePID. If the old league is unknown,
    // no reward is collected, but the player still moves.
    const ContentLeagueData* old_league = UtilityMethods::GetLeagueData(CurrentLeaugePID);
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>()) {
        const int trophies = milestone->TrophiesRequired;
        const TrophyRoadRewardStatus* status = TrophyRoadRewardStatus::Find(*RewardStatus, pid);
        // Both ends count. On a fall from a league that ends at 3000 to one that starts at 1000,
        // milestones at 1000 and 3000 are included, but one at 3200 isn't.
        const bool is_between = old_league && league.MinTrophies <= trophies && trophies <= old_league->MaxTrophies;
        if (!is_between || !status || status->GetRewardStatus() != eMilestoneRewardState::Claim) continue;
        std::ranges::move(
            UtilityMethods::GetPendingRewards(milestone->Rewards.GetRewards(RewardSourceType::Arena), message),
            std::back_inserter(unclaimed));
        resetMilestonesPID.push_back(pid);
    }
    // Comes after the loop, since marking the milestones earlier would hide their Claim state and
    // lose the rewards. PIDs that the caller had already put in the list are marked too.
    ResetLeague(league.MinTrophies, league.PID, resetMilestonesPID);
    return unclaimed;
}

void UserPvPData::ResetLeague(int trophies, unsigned leaguePID, const std::vector<unsigned>& resetMilestonesPID) {
    Trophies = trophies;
    CurrentLeaugePID = leaguePID;
    // Edits a copy and assigns it once, so the property changes a single time for all milestones.
    // PIDs without an entry in the list are skipped.
    std::vector<TrophyRoadRewardStatus> road = *RewardStatus;
    for (const unsigned pid : resetMilestonesPID)
        if (TrophyRoadRewardStatus* milestone = TrophyRoadRewardStatus::Find(road, pid)) milestone->Status = "Complete";
    RewardStatus = std::move(road);
}

const ContentLeagueData* UserPvPData::LeagueAfterSeason() const {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(CurrentLeaugePID);
    // Null is the normal answer for players outside the top league, and makes
    // ResetChampionLeague() return an empty list.
    if (!league || league->GetLeagueCategory() != LeagueCategory::Champion) return nullptr;
    return FindLeague(
        [&](const auto& other) { return other.GetLeagueCategory() == league->GetFallbackLeagueCategory(); });
}

RecordList<PendingRewardsData> UserPvPData::ResetChampionLeague() {
    const ContentLeagueData* next = LeagueAfterSeason();
    std::vector<unsigned> milestones;
    return next ? FallBack(*next, "LOC_ARENA_SEASON_CHAMP_OVER", milestones) : RecordList<PendingRewardsData>();
}

bool UserPvPData::CanGetKeys() const {
    // Goes by the trophies themselves, not by CurrentLeaugePID. If no league covers them, the
    // player gets no keys.
    const ContentLeagueData* league = UtilityMethods::GetLeagueAt(Trophies);
    const bool is_new_day = NextDailyRewardTime <= TimerManager::GetNonCheatTime();  // then TotalKeysWin is yesterday's
    return league && (is_new_day ? 0 : *TotalKeysWin) < league->MaxDailyKeys;
}

// ---- The season ----

void UserPvPData::SetSeason(const GlobalSeasonLeaderboardData& globalSeasonData) {
    // The leaderboard is that of the league at this moment. ResetLeague() leaves it alone, so a
    // later fall doesn't change which rewards the days earn. Starting at the current day means
    // that earlier days of the season pay nothing.
    SeasonData = {.Season = {globalSeasonData.SeasonIndex, globalSeasonData.TotalDaysInSeason},
                  .SeasonLeaderboardPID = UtilityMethods::GetSeasonalLeaderboardPID(*CurrentLeaugePID),
                  .LastDailyReceiveDay = globalSeasonData.Day};
}

int UserPvPData::RankOn(int day, const UserSeasonLeaderboardRankData* ranks) const {
    // Days are numbered within a season, so ranks of another season would match the wrong days.
    if (!ranks || ranks->SeasonIndex != SeasonIndex()) return 0;
    const auto found = std::ranges::find(ranks->DailyRanks, day, &DailyRank::Day);
    return found == ranks->DailyRanks.end() ? 0 : found->Rank;
}

std::vector<RewardData> UserPvPData::GetMissingDailyRewards(const UserSeasonLeaderboardRankData* rankData,
                                                            bool isSeasonFinished, int seasonCurrentDay) const {
    std::vector<RewardData> rewards;
    // Today's rank is not final yet.
    const int last_day = isSeasonFinished ? Season().TotalDaysInSeason : seasonCurrentDay - 1;
    // LastDailyReceiveDay itself is still owed. If it is 3 and today is 6, days 3, 4 and 5 are
    // paid; in a finished season of 7 days, 3 to 7. This method doesn't move it, so the caller
    // must do that after a payment, or the same days are returned again.
    for (int day = SeasonData.LastDailyReceiveDay; day <= last_day; ++day) {
        // A day without a rank isn't skipped: RankOn() gives 0, and GetRankReward() answers that
        // with the last range.
        const RankReward reward = UtilityMethods::GetRankReward(SeasonLeaderboardPID(), RankOn(day, rankData));
        auto same = std::ranges::find(rewards, reward.DailyReward, &RewardData::RewardType);
        // insert() may move the elements, so `same` takes the iterator it returns before the
        // amount is added.
        if (same == rewards.end())
            same = rewards.insert(
                same, {.RewardType = reward.DailyReward, .TrackingSource = RewardSourceType::PendingDailySeasonReward});
        same->Quantity += reward.DailyRewardAmount;
    }
    return rewards;
}

// ---- Teams ----

void UserPvPData::SerializeTeams(bool notify) {
    // Without `notify`, only the text is stored and no MPvPTeamUpdate goes out, which suits
    // DeserializeTeams().
    if (!notify) return Teams.SetSilently(PvPTeamData.ToText());
    Teams = PvPTeamData.ToText();
    Dispatcher::Send(MPvPTeamUpdate::CMsg{.UserID = OrvaneAccounts::UserID(), .Teams = Teams});
}

void UserPvPData::DeserializeTeams() {
    PvPTeamData.CurrentTeamIndex = active_team;
    PvPTeamData.AddTeams(*Teams);
    // -1 is an empty slot. If MakeThree() returns true, the text is written again from the parsed
    // teams.
    if (PvPTeamData.MakeThree({-1, -1, -1})) SerializeTeams(false);
}

// Replaces all teams and keeps the text exactly as received, without sending it on.
void UserPvPData::FromTeamString(const std::string& data) {
    PvPTeamData.Teams.clear();
    PvPTeamData.AddTeams(data);
    Teams.SetSilently(data);
}

void UserPvPData::MarkFighters() const {
    const std::uint64_t bit = UtilityMethods::GetPvPTeamBitAsFilter();
    // Sets or clears the bit on each creature, so those that left a team lose the mark. Their
    // other filter bits stay as they are.
    for (const auto& monster : MonsterCollection::Instance()->GetMonstersList())
        monster->FilterBits =
            PvPTeamData.MonsterInAnyTeam(int(*monster->MUID)) ? monster->FilterBits | bit : monster->FilterBits & ~bit;
}

void UserPvPData::LeaveUnusedTeams() {
    // Without a league, RoundsInFight() is 0 and the teams stay untouched.
    if (RoundsInFight() != 1) return;
    active_team = 0;
    const std::string before = PvPTeamData.ToText();
    for (int team = 1; team < int(PvPTeamData.Teams.size()); ++team) PvPTeamData.ResetTeamData(team);
    // Comparing the text avoids a message when the other teams were already empty.
    if (PvPTeamData.ToText() == before) return;
    MarkFighters();
    SerializeTeams(true);
}

bool UserPvPData::IsTeamReady(int index) const {
    if (index == -1) return IsTeamReady(0) && IsTeamReady(1) && IsTeamReady(2);
    const game::UserTeamData* team = PvPTeamData.GetTeamData(index);
    // The test for -1 comes first, so empty slots are never looked up. A creature missing from the
    // collection also makes the team unready.
    return team && std::ranges::all_of(team->Members, [](int muid) {
               return muid != -1 && MonsterCollection::Instance()->GetMonsterData(muid);
           });
}

}  // namespace game
