#pragma once
// The player in the arena: how others see him, his trophies and league, his teams, and his part in the season.

#include "data/records/arena_team_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/season_data.h"
#include "data/records/trophy_road_reward_status.h"

namespace game {

class ContentLeagueData;

// The flag beside a player's name.
DESCRIBED_ENUM(Region, Argentina, Australia, Bangladesh, Brazil, Canada, China, Finland, France, Germany, India,
               Indonesia, Israel, Italy, Japan, Korea, Malaysia, Mexico, NewZealand, Philippines, Portugal, Russia,
               Singapore, SouthAfrica, Spain, Sweden, Switzerland, Turkey, UnitedKingdom, UnitedStates, Crown, Fire,
               Flower, Lucky, Peace, Pirate, Pride, Smiley, None)

DESCRIBED_ENUM(Avatar, Claudia, Clay, Grunt, Jasper, Kol, Mercury)

class UserPvPData final : public BaseDataObject<UserPvPData>, public ISerializedTeam, public IRollableConditionalData {
public:
    // ---- The profile ----

    Property<std::string> Name{this, "Name"};
    Property<std::string> Avatar{this, "Avatar"}, Region{this, "Region"};  // names of the two above
    Property<std::string> CountryCode{this, "CountryCode"}, Continent{this, "Continent"};
    game::Avatar GetAvatar() const;  // Claudia when none is chosen
    game::Region GetRegion() const;  // None when none is chosen
    void SetDefaultData();           // a new profile, with a name like "Player4711" until his first visit
    // Of somebody who has chosen that face: if it is the player's own, the next one, so that he never meets himself.
    std::string FaceOfOther(const std::string& avatar) const;
    std::string ToString() const;

    // ---- Trophies and league ----

    Property<int> Trophies{this, "Trophies"};
    int TrophyToLoseIfClose = 0;  // 0 or below: for a battle, if no result ever comes
    bool IsLeavingFree = false;   // until the battle has begun
    int LostByLeaving = 0;        // trophies, at the last visit: he is told. Not stored
    Property<unsigned> CurrentLeaugePID{this, "CurrentLeaugePID"};
    int RerollCost() const;  // by league, as the next one
    int RoundsInFight() const;
    Property<std::vector<TrophyRoadRewardStatus>> RewardStatus{this, "RewardStatus"};  // of each milestone

    // Into another league. Of the milestones between the two, whatever wasn't claimed goes into the stash: each of them
    // pays once, whatever the trophies do later.
    RecordList<PendingRewardsData> FallBack(const ContentLeagueData& league, const std::string& message,
                                            std::vector<unsigned>& resetMilestonesPID);
    void ResetLeague(int trophies, unsigned leaguePID, const std::vector<unsigned>& resetMilestonesPID);  // the same
    // At the end of a season players of the top league fall back. Gives the rewards that they had not yet claimed.
    RecordList<PendingRewardsData> ResetChampionLeague();
    const ContentLeagueData* LeagueAfterSeason() const;  // to which they fall; null for everybody else

    // ---- Today ----

    Property<double> NextDailyRewardTime{this, "NextDailyRewardTime"};  // when these begin anew; game time
    Property<int> TotalGoldWin{this, "TotalGoldWin"}, TotalKeysWin{this, "TotalKeysWin"};
    Property<int> TotalBattlePlayedToday{this, "TotalBattlePlayedToday"};
    bool CanGetKeys() const;  // the league allows so many a day

    // ---- The season ----

    UserArenaSeasonData SeasonData;
    unsigned SeasonLeaderboardPID() const { return SeasonData.SeasonLeaderboardPID; }
    const ActiveSeasonData& Season() const { return SeasonData.Season; }
    int SeasonIndex() const { return Season().SeasonIndex; }
    bool IsSeasonExist() const { return SeasonIndex() != 0; }
    void SetSeason(const GlobalSeasonLeaderboardData& globalSeasonData);

    int RankOn(int day, const UserSeasonLeaderboardRankData* ranks) const;  // 0: none, or one of another season
    // For the days since the last payment, one reward of each kind. The present day counts once the season is over.
    std::vector<RewardData> GetMissingDailyRewards(const UserSeasonLeaderboardRankData* rankData, bool isSeasonFinished,
                                                   int seasonCurrentDay) const;

    // Not stored.
    int SeasonLeaderboardRank = 0;
    unsigned LastSeasonLeaderoboardPID = 0;
    std::vector<RewardData> PendingDailyDaysRewards;
    bool IsArenaTutorialComplete = false;

    // ---- Teams, as in UserData ----

    ArenaTeamData PvPTeamData;
    Property<int> active_team{this, "active_team"};  // changes the index in PvPTeamData, too. Not stored
    Property<std::string> Teams{this, "Teams"};
    void SerializeTeams(bool notify) override;
    void DeserializeTeams() override;
    void FromTeamString(const std::string& data);
    bool IsTeamReady(int index) const;  // without an empty place; -1: all three are
    void MarkFighters() const;          // the collection's filter knows by a sign who is in these teams: sets it anew
    void LeaveUnusedTeams();            // where a fight has one round, whoever stands in the other teams is free again

    void NotifyPropertyChanged(std::string_view propertyName) override;

    DESCRIBE(UserPvPData, stored(Name, "_name"), stored(Trophies, "_trophies"), stored(Avatar, "_avatar"),
             stored(Region, "_region"), stored(CountryCode, "_countryCode"), stored(Continent, "_continent"),
             stored(Teams, "_teams"), stored(CurrentLeaugePID, "_currentLeaguePID"),
             stored(NextDailyRewardTime, "_NextDailyRewardTime"), stored(TotalGoldWin, "_totalGoldWin"),
             stored(TotalKeysWin, "_totalKeysWin"), stored(TotalBattlePlayedToday, "_totalBattlePlayedToday"),
             stored(RewardStatus, "_rewardStatus"), stored(TrophyToLoseIfClose, "_trophyToLoseIfClose"),
             stored(SeasonData, "_seasonData"), stored(IsLeavingFree, "_isLeavingFree"))
};

}  // namespace game
