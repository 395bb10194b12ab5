/*
 * Opens and closes the leaderboard screen and decides which board is visible. A tab leads to
 * Select, which shows a board that already has its players or else requests them from the server.
 * The reply arrives in one of the Handle methods, and Take passes it to the board before Show
 * draws it. Closing the screen empties the boards, so each opening starts with new requests.
 */
#include "arena/leaderboard_view.h"

#include <algorithm>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "arena/season_rewards.h"
#include "content/catalogue/arena.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "tutorial/tutorial_data.h"

namespace game {

REGISTER(LeaderboardNavigationButton)
REGISTER(LeaderboardView)

void LeaderboardNavigationButton::UpdateState(LeaderboardState currentState) {
    const bool is_current = currentState == StateToActivate;
    SetPicture(BG, is_current ? SelectedSprite : UnselectedSprite);
    if (Text) Text->SetColor(is_current ? SelectedFontColor : UnselectedFontColor);
}

// ---- Opening and closing ----

void LeaderboardView::OnEnterLeaderboard() {
    // Has to be set before the seasonal board is selected below, since Select does nothing on a
    // closed screen.
    is_open_ = true;
    GetObject()->SetActive(true);
    LeaderboardTimer->SetTimer();
    if (SeasonReward) SeasonReward->SetSeasonLeaderboardIcon(OwnProfile().SeasonLeaderboardPID());
    OnClickSeasonalLeaderboard();
}

std::vector<Leaderboard*> LeaderboardView::Boards() const {
    return {SeasonalLeaderboard.Get(), GlobalLeaderboard.Get(), RegionLeaderboard.Get()};
}

void LeaderboardView::Select(LeaderboardType type) {
    if (!is_open_) return;
    // The cast relies on LeaderboardState and LeaderboardType having the same values in the same
    // order.
    for (const auto& tab : NavigationButtons) tab->UpdateState(LeaderboardState(int(type)));
    Leaderboard& board = *Boards()[size_t(type)];
    if (!board.TopPlayersInString.empty()) {
        // The wait may still be showing for a request of another board.
        ServerWait::Hide();
        return Show(type);
    }
    // Remembers the new request and compares it with the previous one, so tapping the same tab
    // twice while waiting sends one message.
    if (std::exchange(asked_, type) == type) return;
    board.ClearList();
    ServerWait::Show();
    const std::string user = OrvaneAccounts::UserID();
    switch (type) {
        case LeaderboardType::Seasonal:
            return Dispatcher::Send(MPvPSeasonalLeaderboard::CMsg{.UserID = user});
        case LeaderboardType::Global:
            return Dispatcher::Send(MPvPGlobalLeaderboard::CMsg{.UserID = user});
        case LeaderboardType::Regional:
            return Dispatcher::Send(MPvPRegionLeaderboard::CMsg{.UserID = user});
    }
}

engine::Routine LeaderboardView::Handle(MPvPSeasonalLeaderboard::SMsg reply) {
    Take(LeaderboardType::Seasonal, std::move(reply.SeasonTopPlayers));
    co_return;
}
engine::Routine LeaderboardView::Handle(MPvPGlobalLeaderboard::SMsg reply) {
    Take(LeaderboardType::Global, std::move(reply.GlobalTopPlayers));
    co_return;
}
engine::Routine LeaderboardView::Handle(MPvPRegionLeaderboard::SMsg reply) {
    Take(LeaderboardType::Regional, std::move(reply.RegionTopPlayers));
    co_return;
}

void LeaderboardView::Take(LeaderboardType type, std::string players) {
    ServerWait::Hide();
    // Done even when the screen has been closed. After an empty reply the board still has no text,
    // so the next tap on its tab can send a new request.
    asked_.reset();
    // A reply that comes after closing is dropped, or it would fill a board that Hide has just
    // emptied.
    if (!is_open_) return;
    Boards()[size_t(type)]->SetLeaderboard(std::move(players));
    Show(type);
}

void LeaderboardView::Show(LeaderboardType type) {
    // The boards are compared by their own LeaderboardType but picked by index below, so that
    // field must match the place of the board in Boards().
    for (Leaderboard* other : Boards())
        if (other->LeaderboardType != type) other->SetActive(false);
    Leaderboard& board = *Boards()[size_t(type)];
    board.ActivateLeaderboard();
    ShowOwnPlace(board);
    if (type != LeaderboardType::Seasonal) return;
    LeaderboardTimer->ShowTimer(true);
    CheckForOtherBoard();
}

void LeaderboardView::ShowOwnPlace(const Leaderboard& board) {
    const Leaderboard::Entry* own = board.Own();
    SetShown(AllRewards, board.LeaderboardType == LeaderboardType::Seasonal);  // the other ones give no rewards
    // There are three cases: not on the board, a real rank such as 12, and rank 0 for a player who
    // was added at the end without one.
    SetWords(Place, !own            ? Localise("LOC_ARENA_NORANK_TEXT")
                    : own->rank > 0 ? Localise("LOC_ARENA_PLACE", own->rank)
                                    : Localise("LOC_ARENA_SEASON_NO_RANK"));
}

void LeaderboardView::CheckForOtherBoard() {
    UserPvPData& player = OwnProfile();
    // The current id is saved at once, so each change is announced a single time: 3 before and 4
    // now shows the screen, and the next call finds 4 twice. An id of 0 on either side shows
    // nothing.
    const unsigned now = player.SeasonLeaderboardPID(), before = std::exchange(player.LastSeasonLeaderoboardPID, now);
    if (before != 0 && now != 0 && before != now) LeaderboardUpgradeScreen->Show(before, now);
}

const engine::Object* LeaderboardView::GetSeasonLeaderboardCategoryPrefab(SeasonLeaderboardCategory category) const {
    const auto icon =
        std::ranges::find(SeasonLeaderboardIcons, category, [](const auto& entry) { return entry->Category; });
    return icon == SeasonLeaderboardIcons.end() ? nullptr : (*icon)->GetObject();
}

void LeaderboardView::OnClickRewardsButton() {
    SeasonRewardsPopup->Show();
}

void LeaderboardView::OnClickCancelButton() {
    // Hidden first, so that whoever listens to the event finds the screen already closed.
    Hide();
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaLeaderboardClosed);
}

void LeaderboardView::Hide() {
    is_open_ = false;
    // Forgets a request that is still unanswered, so that the next opening can send the same one
    // again.
    asked_.reset();
    for (Leaderboard* board : Boards()) board->ClearList();
    LeaderboardTimer->ClearTimer();
    if (SeasonRewardsPopup) SeasonRewardsPopup->GetObject()->SetActive(false);
    if (LeaderboardUpgradeScreen) LeaderboardUpgradeScreen->GetObject()->SetActive(false);
    GetObject()->SetActive(false);
}

}  // namespace game
