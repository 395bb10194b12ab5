#pragma once
// A board of the arena. The first three stand on steps, all others in a list; the player's own place never scrolls
// away.

#include "data/records/leaderboard_top_players.h"
#include "engine/ui/image.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"

namespace game {

DESCRIBED_ENUM(LeaderboardType, Seasonal, Global, Regional)

// A place on a board, with who has it.
class LeaderboardPlayer final : public engine::Component {
public:
    int TrophiesCount = 0;

    void SetPlayer(const LeaderboardRealPlayerInfo& playerInfo, bool currentPlayer, bool showLeagueIcon);
    void SetRank(int rank);  // 0: none
    int Ranking() const { return ranking_; }
    bool CurrentPlayer() const { return current_player_; }
    void OnClickTrophiesIcon() const;

    DESCRIBE(LeaderboardPlayer, base(Component), fields(Avatar, Region, Arena, Rank, Trophies, Name, PlayerPanel),
             method(OnClickTrophiesIcon))

private:
    engine::Ref<engine::Image> Avatar, Region, Arena;
    engine::Ref<engine::Text> Rank, Trophies, Name;
    engine::Ref<engine::Object> PlayerPanel;  // the look of the player's own place
    int ranking_ = 0;
    bool current_player_ = false;
};

class ILeaderboard {
public:
    virtual ~ILeaderboard() = default;
    virtual void SetLeaderboard(std::string players) = 0;           // as the cloud tells them
    virtual void CreatePlayerList(const std::string& players) = 0;  // the best hundred
    virtual void ClearList() = 0;
    virtual void SetActive(bool active) = 0;
    virtual void AddPlayerInLeaderboard() = 0;  // below all others, if he has fought and isn't among them
    virtual bool CanShowLeaderboard() const = 0;
    virtual void ScrollToPlayerRank() = 0;
    virtual void SetPlayerRank(int rank) = 0;  // 0: he isn't ranked
};

class Leaderboard : public engine::Component, public ILeaderboard {
public:
    game::LeaderboardType LeaderboardType = LeaderboardType::Seasonal;
    std::string TopPlayersInString;  // as the cloud told it; empty: not asked yet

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
    const Entry* Own() const;  // null: he isn't on it

    int UpdateOrder() const override { return 2; }  // after the list has placed its rows
    void LateUpdate() override;

    DESCRIBE(Leaderboard, base(Component),
             fields(LeaderboardType, FirstPlaces, List, NoResultDisplay, PlayerRankOnTop, PlayerRankOnBottom),
             method(OnValueChanged))

private:
    void PinOwnPlace();

    std::vector<Entry> playersList;  // the first one stands at the top
    std::vector<engine::Ref<LeaderboardPlayer>> FirstPlaces;
    engine::Ref<engine::LongList> List;                                  // of all the others
    engine::Ref<LeaderboardPlayer> PlayerRankOnTop, PlayerRankOnBottom;  // own place, when out of sight
    engine::Ref<engine::Object> NoResultDisplay;
    bool has_moved_ = false;
};

// Of those who were ranked with the player when the season began. It also knows which place pays him.
class SeasonalLeaderboard final : public Leaderboard {
public:
    void SetPlayerRank(int rank) override;
    DESCRIBE(SeasonalLeaderboard, base(Leaderboard))
};

// Of the whole house.
class GlobalLeaderboard final : public Leaderboard {
public:
    DESCRIBE(GlobalLeaderboard, base(Leaderboard))
};

// Of those who live nearby.
class LocalLeaderboard final : public Leaderboard {
public:
    DESCRIBE(LocalLeaderboard, base(Leaderboard))
};

}  // namespace game
