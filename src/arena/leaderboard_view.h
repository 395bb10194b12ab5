#pragma once
// The boards of the arena: who has won most in this season, who stands highest in the house, and who lives nearby. The
// first three stand on steps; the player's own place never scrolls away.

#include "arena/leaderboard_real_player_info.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/arena.h"
#include "engine/ui/image.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

class SeasonalRewardInfo;
class SeasonLeaderboardTimer;
class SeasonLeaderboardUpgradeScreen;
class SeasonRewardPopUp;

DESCRIBED_ENUM(LeaderboardType, Seasonal, Global, Regional)

// A place on a board, with who has it.
class LeaderboardPlayer final : public engine::Component {
public:
    void SetPlayer(const LeaderboardRealPlayerInfo& playerInfo, bool currentPlayer, bool showLeagueIcon);
    void SetRank(int rank);  // 0: none
    void OnClickTrophiesIcon() const;

    DESCRIBE(LeaderboardPlayer, base(Component), fields(Avatar, Region, Arena, Rank, Trophies, Name, PlayerPanel),
             method(OnClickTrophiesIcon))

private:
    engine::Ref<engine::Image> Avatar, Region, Arena;
    engine::Ref<engine::Text> Rank, Trophies, Name;
    engine::Ref<engine::Object> PlayerPanel;  // the look of the player's own place
};

class Leaderboard final : public engine::Component {
public:
    static constexpr size_t GlobalPlayersMaxCount = 100;

    game::LeaderboardType LeaderboardType = LeaderboardType::Seasonal;
    std::string TopPlayersInString;  // as the cloud told it; empty: not asked yet

    void SetLeaderboard(std::string players);
    void ClearList();
    void SetActive(bool active) { GetObject()->SetActive(active); }
    void ActivateLeaderboard();
    void ScrollToPlayerRank();

    struct Entry {
        LeaderboardRealPlayerInfo info;
        int rank = 0;
        bool is_player = false;
    };
    const Entry* Own() const;  // null: he isn't on it

    int UpdateOrder() const override { return 2; }  // after the list has placed its rows
    void LateUpdate() override { PinOwnPlace(); }

    DESCRIBE(Leaderboard, base(Component),
             fields(LeaderboardType, FirstPlaces, List, NoResultDisplay, PlayerRankOnTop, PlayerRankOnBottom))

private:
    void CreatePlayerList(const std::string& players);
    void AddPlayerInLeaderboard();
    void PinOwnPlace();

    std::vector<Entry> playersList;  // the first one stands at the top
    std::vector<engine::Ref<LeaderboardPlayer>> FirstPlaces;
    engine::Ref<engine::LongList> List;                                  // of all the others
    engine::Ref<LeaderboardPlayer> PlayerRankOnTop, PlayerRankOnBottom;  // his place, while it is scrolled out of sight
    engine::Ref<engine::Object> NoResultDisplay;
};

class LeaderboardView final
    : public ListenerHandlerComponent<IMessageHandler<MPvPSeasonalLeaderboard, MsgSender::Server>,
                                      IMessageHandler<MPvPGlobalLeaderboard, MsgSender::Server>,
                                      IMessageHandler<MPvPRegionLeaderboard, MsgSender::Server>> {
public:
    void OnEnterLeaderboard();
    void ShowLeaderboard(int type);  // the tabs call it
    void OnClickCancelButton();
    void OnClickRewardsButton();
    void Hide();

    DESCRIBE(LeaderboardView, base(Component),
             fields(Boards, Tabs, LeaderboardTimer, SeasonReward, SeasonRewardsPopup, LeaderboardUpgradeScreen, NoPlace,
                    Pays, DailyPay),
             method(ShowLeaderboard, OnClickCancelButton, OnClickRewardsButton))

private:
    engine::Routine Handle(MPvPSeasonalLeaderboard::SMsg reply) override;
    engine::Routine Handle(MPvPGlobalLeaderboard::SMsg reply) override;
    engine::Routine Handle(MPvPRegionLeaderboard::SMsg reply) override;
    void Take(LeaderboardType type, std::string players);
    void Show(LeaderboardType type);
    void ShowOwnPlace(const Leaderboard& board);
    void CheckForOtherBoard();

    std::vector<engine::Ref<Leaderboard>> Boards;  // by type
    engine::Ref<engine::ToggleGroup> Tabs;
    engine::Ref<SeasonLeaderboardTimer> LeaderboardTimer;
    engine::Ref<SeasonalRewardInfo> SeasonReward;
    engine::Ref<SeasonRewardPopUp> SeasonRewardsPopup;
    engine::Ref<SeasonLeaderboardUpgradeScreen> LeaderboardUpgradeScreen;
    engine::Ref<engine::Object> NoPlace, Pays;
    engine::Ref<engine::Text> DailyPay;
    bool is_open_ = false;
    std::optional<LeaderboardType> asked_;  // for this one
};

}  // namespace game
