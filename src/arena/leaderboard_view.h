/*
 * Declares the leaderboard screen and the tab buttons that switch between its boards. The button
 * handlers all go through Select and the server's replies through Take, and both end in Show when
 * there are players to draw. The two private fields at the end tie these paths together: one tells
 * whether the screen is open, the other which board has been requested.
 */
#pragma once
// The leaderboards of the arena: for this season, for all players, and for the player's neighbours.

#include "arena/leaderboard.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/arena.h"

namespace game {

// Declared by name only, as the view just holds references to them. Code that calls their methods
// has to include their headers.
class SeasonalRewardInfo;
class SeasonLeaderboardIcon;
class SeasonLeaderboardTimer;
class SeasonLeaderboardUpgradeScreen;
class SeasonRewardPopUp;
// Declared without its values. Its underlying type is therefore int, and the full definition must
// agree.
enum class SeasonLeaderboardCategory;

// Must stay in the order of LeaderboardType, because Select casts one to the other.
DESCRIBED_ENUM(LeaderboardState, Seasonal, Global, Regional)

class LeaderboardNavigationButton final : public engine::Component {
public:
    void UpdateState(LeaderboardState currentState);

    DESCRIBE(LeaderboardNavigationButton, base(Component),
             fields(StateToActivate, SelectedSprite, UnselectedSprite, SelectedFontColor, UnselectedFontColor, BG,
                    Text))

private:
    // The board that this button stands for. UpdateState compares it with the selected one to
    // choose sprite and colour.
    LeaderboardState StateToActivate{};
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    engine::Ref<engine::Image> BG;
    // May be missing; the colour is then left out.
    engine::Ref<engine::Text> Text;
};

class LeaderboardView final
    : public ListenerHandlerComponent<IMessageHandler<MPvPSeasonalLeaderboard, MsgSender::Server>,
                                      IMessageHandler<MPvPGlobalLeaderboard, MsgSender::Server>,
                                      IMessageHandler<MPvPRegionLeaderboard, MsgSender::Server>> {
public:
    void OnEnterLeaderboard();
    // Also empties the boards and forgets the pending request.
    void Hide();
    // Returns the icon of a season's leaderboard, for the caller to copy. Null if there is none.
    const engine::Object* GetSeasonLeaderboardCategoryPrefab(SeasonLeaderboardCategory category) const;

    // ---- Buttons ----
    void OnClickSeasonalLeaderboard() { Select(LeaderboardType::Seasonal); }
    void OnClickGlobalLeaderboard() { Select(LeaderboardType::Global); }
    void OnClickRegionLeaderboard() { Select(LeaderboardType::Regional); }
    void OnClickCancelButton();
    void OnClickRewardsButton();

    DESCRIBE(LeaderboardView, base(Component),
             fields(SeasonalLeaderboard, GlobalLeaderboard, RegionLeaderboard, NavigationButtons, LeaderboardTimer,
                    SeasonReward, SeasonRewardsPopup, LeaderboardUpgradeScreen, SeasonLeaderboardIcons, Place,
                    AllRewards),
             method(OnClickSeasonalLeaderboard, OnClickGlobalLeaderboard, OnClickRegionLeaderboard, OnClickCancelButton,
                    OnClickRewardsButton))

private:
    // The three replies differ only in the field that holds the players. Each method hands that
    // text to Take and finishes without waiting for anything.
    engine::Routine Handle(MPvPSeasonalLeaderboard::SMsg reply) override;
    engine::Routine Handle(MPvPGlobalLeaderboard::SMsg reply) override;
    engine::Routine Handle(MPvPRegionLeaderboard::SMsg reply) override;
    std::vector<Leaderboard*> Boards() const;  // the index is a LeaderboardType
    void Select(LeaderboardType type);
    void Take(LeaderboardType type, std::string players);
    void Show(LeaderboardType type);
    void ShowOwnPlace(const Leaderboard& board);
    void CheckForOtherBoard();

    // The namespace is written out because the member has the same name as its class and hides it
    // inside this one.
    engine::Ref<game::SeasonalLeaderboard> SeasonalLeaderboard;
    engine::Ref<game::GlobalLeaderboard> GlobalLeaderboard;
    engine::Ref<LocalLeaderboard> RegionLeaderboard;
    // Their order doesn't matter, since each button knows its own board.
    std::vector<engine::Ref<LeaderboardNavigationButton>> NavigationButtons;
    engine::Ref<SeasonLeaderboardTimer> LeaderboardTimer;
    engine::Ref<SeasonalRewardInfo> SeasonReward;
    engine::Ref<SeasonRewardPopUp> SeasonRewardsPopup;
    engine::Ref<SeasonLeaderboardUpgradeScreen> LeaderboardUpgradeScreen;
    // Searched by category; the first match is used.
    std::vector<engine::Ref<SeasonLeaderboardIcon>> SeasonLeaderboardIcons;
    engine::Ref<engine::Object> AllRewards;
    engine::Ref<engine::Text> Place;  // the player's own
    bool is_open_ = false;
    // Empty when nothing is awaited. It is cleared by whichever reply comes first, and by Hide.
    std::optional<LeaderboardType> asked_;  // the pending request
};

}  // namespace game
