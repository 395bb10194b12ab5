#pragma once
// A leaderboard of the arena. The first three players are on a podium, all others in a list. The player's own rank
// stays visible when the list is scrolled.

#include "data/records/leaderboard_top_players.h"
#include "engine/ui/image.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"

namespace game {

DESCRIBED_ENUM(LeaderboardType, Seasonal, Global, Regional)

// A rank on a leaderboard, with the player who has it.
class LeaderboardPlayer final : public engine::Component {
public:
    int TrophiesCount = 0;

    void SetPlayer(const LeaderboardRealPlayerInfo& playerInfo, bool currentPlayer, bool showLeagueIcon);
    void SetRank(int rank);  // 0: none
    int Ranking() const { return ranking_; }
    bool CurrentPlayer() const { return current_player_; }
    void OnClickTrophiesIcon() const;

    DESCRIBE(LeaderboardPlayer, base(Component), fields(Avatar, Region, Rank, Trophies, Name, Arena, PlayerPanel),
             method(OnClickTrophiesIcon))

private:
    engine::Ref<engine::Image> Avatar, Region, Arena;
    engine::Ref<engine::Text> Rank, Trophies, Name;
    engine::Ref<engine::Object> PlayerPanel;  // highlights the player's own rank
    int ranking_ = 0;
    bool current_player_ = false, of_season_ = false;
};

class ILeaderboard {
public:
    virtual ~ILeaderboard() = default;
    virtual void SetLeaderboard(std::string players) = 0;           // JSON from the cloud
    virtual void CreatePlayerList(const std::string& players) = 0;  // JSON; only the best hundred are used
    virtual void ClearList() = 0;
    virtual void SetActive(bool active) = 0;
    virtual void AddPlayerInLeaderboard() = 0;  // as the last entry, if they have fought this season but aren't listed
    virtual bool CanShowLeaderboard() const = 0;
    virtual void ScrollToPlayerRank() = 0;
    virtual void SetPlayerRank(int rank) = 0;  // 0: none
};

class Leaderboard : public engine::Component, public ILeaderboard {
public:
    game::LeaderboardType LeaderboardType = LeaderboardType::Seasonal;
    std::string TopPlayersInString;  // JSON from the cloud; empty: none received

    void SetLeaderboard(std::string players) override;
    void CreatePlayerList(const std::string& players) override;
    void ClearList() override;
    void SetActive(bool active) override { GetObject()->SetActive(active); }
    void AddPlayerInLeaderboard() override;
    bool CanShowLeaderboard() const override { return true; }
    void ScrollToPlayerRank() override;
    void SetPlayerRank(int rank) override {}
    virtual void SetRanking();
    void ActivateLeaderboard();
    void OnValueChanged() { has_moved_ = true; }  // the list was scrolled

    struct Entry {
        LeaderboardRealPlayerInfo info;
        int rank = 0;
        bool is_player = false;
    };
    const Entry* Own() const;  // null if the player isn't listed

    int UpdateOrder() const override { return 2; }  // after the list has placed its rows
    void LateUpdate() override;

    DESCRIBE(Leaderboard, base(Component),
             fields(LeaderboardType, FirstPlaces, List, NoResultDisplay, PlayerRankOnTop, PlayerRankOnBottom),
             method(OnValueChanged))

private:
    void PinOwnPlace();

    std::vector<Entry> playersList;  // sorted by rank; the player is last if they have none
    std::vector<engine::Ref<LeaderboardPlayer>> FirstPlaces;
    engine::Ref<engine::LongList> List;                                  // all players below the podium
    engine::Ref<LeaderboardPlayer> PlayerRankOnTop, PlayerRankOnBottom;  // own rank, when out of view
    engine::Ref<engine::Object> NoResultDisplay;
    bool has_moved_ = false;
};

// Ranks players by the trophies that they have won in the current season. The player is rewarded for their rank at the
// end of each day, and of the season.
class SeasonalLeaderboard final : public Leaderboard {
public:
    void SetPlayerRank(int rank) override;
    DESCRIBE(SeasonalLeaderboard, base(Leaderboard))
};

// All players of the arena, ranked by all of their trophies.
class GlobalLeaderboard final : public Leaderboard {
public:
    DESCRIBE(GlobalLeaderboard, base(Leaderboard))
};

// The player's neighbours. Who they are depends on the player's continent, not on the region in the profile.
class LocalLeaderboard final : public Leaderboard {
public:
    DESCRIBE(LocalLeaderboard, base(Leaderboard))
};

}  // namespace game
