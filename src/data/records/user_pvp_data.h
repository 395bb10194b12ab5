#pragma once
// The player in the arena: their profile, trophies, league and teams, and their part in the season.

#include "data/records/arena_team_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/season_data.h"
#include "data/records/trophy_road_reward_status.h"

namespace game {

class ContentLeagueData;

// The flag or symbol beside a player's name.
DESCRIBED_ENUM(Region, Argentina, Australia, Bangladesh, Brazil, Canada, China, Finland, France, Germany, India,
               Indonesia, Israel, Italy, Japan, Korea, Malaysia, Mexico, NewZealand, Philippines, Portugal, Russia,
               Singapore, SouthAfrica, Spain, Sweden, Switzerland, Turkey, UnitedKingdom, UnitedStates, Crown, Fire,
               Flower, Lucky, Peace, Pirate, Pride, Smiley, None)

DESCRIBED_ENUM(Avatar, Claudia, Clay, Grunt, Jasper, Kol, Mercury)

class UserPvPData final : public BaseDataObject<UserPvPData>, public ISerializedTeam, public IRollableConditionalData {
public:
    // ---- The profile ----

    Property<std::string> Name{this, "Name"};
    Property<std::string> Avatar{this, "Avatar"}, Region{this, "Region"};  // names from the two enumerations above
    Property<std::string> CountryCode{this, "CountryCode"}, Continent{this, "Continent"};
    game::Avatar GetAvatar() const;  // Claudia if none is chosen
    game::Region GetRegion() const;  // None if none is chosen
    void SetDefaultData();           // a new profile; until the first visit to the arena, its name is like "Player4711"
    // Returns the avatar to show for another player who has chosen `avatar`. If this player has the same one, returns
    // the next avatar instead. Otherwise the player would seem to meet themselves.
    std::string FaceOfOther(const std::string& avatar) const;
    std::string ToString() const;

    // ---- Trophies and league ----

    Property<int> Trophies{this, "Trophies"};
    int TrophyToLoseIfClose = 0;  // change of trophies if this battle never gets a result; 0 or below
    int LostByLeaving = 0;        // trophies lost by leaving a fight in the last session. Not stored
    Property<unsigned> CurrentLeaugePID{this, "CurrentLeaugePID"};
    int RerollCost() const;  // depends on the league, like RoundsInFight()
    int RoundsInFight() const;
    Property<std::vector<TrophyRoadRewardStatus>> RewardStatus{this, "RewardStatus"};  // of each milestone

    // Moves the player to the start of a lower league. Returns, for the stash, the unclaimed rewards of the milestones
    // from there to the old league's MaxTrophies, and adds these milestones to `resetMilestonesPID`. They count as
    // claimed, so that none pays twice.
    RecordList<PendingRewardsData> FallBack(const ContentLeagueData& league, const std::string& message,
                                            std::vector<unsigned>& resetMilestonesPID);
    // Sets trophies and league, and marks these milestones as claimed, without returning their rewards.
    void ResetLeague(int trophies, unsigned leaguePID, const std::vector<unsigned>& resetMilestonesPID);
    // At the end of a season, moves a player of the top league down. Returns the same as FallBack(); empty for others.
    RecordList<PendingRewardsData> ResetChampionLeague();
    const ContentLeagueData* LeagueAfterSeason() const;  // where ResetChampionLeague() moves the player; null: nowhere

    // ---- Today ----

    // Server time. Afterwards, the three totals below are outdated until the server resets them.
    Property<double> NextDailyRewardTime{this, "NextDailyRewardTime"};
    Property<int> TotalGoldWin{this, "TotalGoldWin"}, TotalKeysWin{this, "TotalKeysWin"};
    Property<int> TotalBattlePlayedToday{this, "TotalBattlePlayedToday"};
    bool CanGetKeys() const;  // the league limits the keys for each day

    // ---- The season ----

    UserArenaSeasonData SeasonData;
    unsigned SeasonLeaderboardPID() const { return SeasonData.SeasonLeaderboardPID; }
    const ActiveSeasonData& Season() const { return SeasonData.Season; }
    int SeasonIndex() const { return Season().SeasonIndex; }
    bool IsSeasonExist() const { return SeasonIndex() != 0; }
    void SetSeason(const GlobalSeasonLeaderboardData& globalSeasonData);

    int RankOn(int day, const UserSeasonLeaderboardRankData* ranks) const;  // 0: the player had no rank
    // Returns the rewards of all days since the last payment, summed by type. Today only counts if the season is over.
    std::vector<RewardData> GetMissingDailyRewards(const UserSeasonLeaderboardRankData* rankData, bool isSeasonFinished,
                                                   int seasonCurrentDay) const;

    // Not stored.
    int SeasonLeaderboardRank = 0;
    unsigned LastSeasonLeaderoboardPID = 0;
    std::vector<RewardData> PendingDailyDaysRewards;
    bool IsArenaTutorialComplete = false;

    // ---- Teams, as in UserData ----

    ArenaTeamData PvPTeamData;
    Property<int> active_team{this, "active_team"};  // also sets the index in PvPTeamData. Not stored
    Property<std::string> Teams{this, "Teams"};
    void SerializeTeams(bool notify) override;
    void DeserializeTeams() override;
    void FromTeamString(const std::string& data);
    bool IsTeamReady(int index) const;  // each slot has a creature that the player owns; -1: in all three teams
    void MarkFighters() const;          // updates the filter bit that marks creatures in these teams
    void LeaveUnusedTeams();            // if fights have only one round, frees the creatures in the other teams

    void NotifyPropertyChanged(std::string_view propertyName) override;

    DESCRIBE(UserPvPData, stored(Name, "_name"), stored(Trophies, "_trophies"), stored(Avatar, "_avatar"),
             stored(Region, "_region"), stored(CountryCode, "_countryCode"), stored(Continent, "_continent"),
             stored(Teams, "_teams"), stored(CurrentLeaugePID, "_currentLeaguePID"),
             stored(NextDailyRewardTime, "_NextDailyRewardTime"), stored(TotalGoldWin, "_totalGoldWin"),
             stored(TotalKeysWin, "_totalKeysWin"), stored(TotalBattlePlayedToday, "_totalBattlePlayedToday"),
             stored(RewardStatus, "_rewardStatus"), stored(TrophyToLoseIfClose, "_trophyToLoseIfClose"),
             stored(SeasonData, "_seasonData"))
};

}  // namespace game
