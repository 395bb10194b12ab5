/*
 * Reads a leaderboard from JSON, sorts and numbers its players, and shows them on the screen.
 * SetLeaderboard only fills playersList, and the order in it matters: first the listed players,
 * then their ranks, and at last the player themselves if they weren't listed. ActivateLeaderboard
 * draws whatever the list holds by then. The first three entries go to the podium, so entry 3 is
 * row 0 of the scrolling list. Scrolling only sets a flag, and the next LateUpdate decides whether
 * a copy of the player's own rank must be pinned to an edge.
 */
#include "arena/leaderboard.h"

#include <algorithm>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/arena.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/rules/arena_rules.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/draw/markup.h"
#include "engine/ui/scroll_view.h"
#include "online/orvane_accounts.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(LeaderboardPlayer)
REGISTER(SeasonalLeaderboard)
REGISTER(GlobalLeaderboard)
REGISTER(LocalLeaderboard)

namespace {

constexpr size_t kOnPodium = 3;
constexpr int kAboveOwn = 2;  // ranks that are visible above the player's own after scrolling to it

}  // namespace

// ---- A rank ----

void LeaderboardPlayer::SetPlayer(const LeaderboardRealPlayerInfo& playerInfo, bool currentPlayer,
                                  bool showLeagueIcon) {
    const PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    const UserPvPData& player = OwnProfile();
    TrophiesCount = playerInfo.SeasonTrophies;
    current_player_ = currentPlayer;
    of_season_ = !showLeagueIcon;
    // The player's own avatar, name and region are read from the profile, because an entry made by
    // AddPlayerInLeaderboard has no avatar or region.
    const std::string avatar =
        currentPlayer ? std::string(engine::EnumName(player.GetAvatar())) : player.FaceOfOther(playerInfo.Avatar);
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(TrophiesCount));
    SetWords(Name, engine::Verbatim(currentPlayer ? *player.Name : playerInfo.Name));
    SetPicture(Avatar, arena.GetAvatarIconSprite(avatar));
    SetPicture(Region, arena.GetRegionSprite(currentPlayer ? *player.Region : playerInfo.Region));
    // Has to follow SetPicture, as it looks at the sprite that is now set. A region without a
    // sprite is hidden.
    if (Region) SetShown(Region, bool(Region->Sprite()));
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(playerInfo.CurrentLeaguePID);
    SetShown(Arena, showLeagueIcon && league);
    if (league) SetPicture(Arena, arena.GetArenaSprite(league->LeagueName));
    SetShown(PlayerPanel, currentPlayer);
}

void LeaderboardPlayer::SetRank(int rank) {
    ranking_ = rank;
    SetWords(Rank, rank == 0 ? Localise("LOC_ARENA_SEASON_NO_RANK") : engine::ToText(rank));
}

void LeaderboardPlayer::OnClickTrophiesIcon() const {
    ToolTipManager::Instance()->Show(of_season_ ? "LOC_ARENA_SEASON_TROPHY_INFO" : "LOC_ARENA_TROPHY_INFO",
                                     Trophies.Get());
}

// ---- A leaderboard ----

void Leaderboard::SetLeaderboard(std::string players) {
    TopPlayersInString = std::move(players);
    CreatePlayerList(TopPlayersInString);
    SetRanking();
    AddPlayerInLeaderboard();
}

void Leaderboard::CreatePlayerList(const std::string& players) {
    // Cleared before anything can fail, so that empty or unreadable JSON never leaves the previous
    // players on the board.
    playersList.clear();
    if (players.empty()) return;
    auto listed = engine::FromJson<std::vector<LeaderboardRealPlayerInfo>>(players, "an arena leaderboard");
    if (!listed) return;
    // Sorted before the cut, so that those with the fewest trophies are dropped. Equal players
    // keep the order of the cloud but get different ranks: two with 500 trophies can be 4 and 5.
    std::ranges::stable_sort(*listed, std::greater(), &LeaderboardRealPlayerInfo::SeasonTrophies);
    if (listed->size() > GlobalPlayersMaxCount) listed->resize(GlobalPlayersMaxCount);
    for (LeaderboardRealPlayerInfo& info : *listed) {
        // Own() searches the entries added so far, so only the first one with the player's id is
        // marked, even if the id is listed twice.
        const bool is_player = info.Key == OrvaneAccounts::UserID() && !Own();
        playersList.push_back({.info = std::move(info), .is_player = is_player});
    }
}

void Leaderboard::SetRanking() {
    int rank = 0;
    for (Entry& entry : playersList) entry.rank = ++rank;
    if (Own()) SetPlayerRank(Own()->rank);
}

// Must run after SetRanking, which would otherwise number this entry too. It keeps rank 0, and
// with 100 listed players it becomes row 97 of the list.
void Leaderboard::AddPlayerInLeaderboard() {
    const UserPvPData& player = OwnProfile();
    if (Own() || !player.SeasonData.PlayFightInSeason) return;
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(player.CurrentLeaugePID);
    if (!league) league = UtilityMethods::GetLeagueAt(player.Trophies);
    playersList.push_back({.info = {.Key = OrvaneAccounts::UserID(),
                                    .Name = player.Name,
                                    .CurrentLeaguePID = league ? league->PID : 0,
                                    .SeasonTrophies = player.SeasonData.SeasonTrophies},
                           .is_player = true});
    SetPlayerRank(0);
}

const Leaderboard::Entry* Leaderboard::Own() const {
    // The result points into playersList, so it is valid only until the list changes. Callers also
    // subtract data() from it to get the index.
    const auto own = std::ranges::find(playersList, true, &Entry::is_player);
    return own == playersList.end() ? nullptr : &*own;
}

void Leaderboard::ClearList() {
    playersList.clear();
    // Without this text LeaderboardView asks the cloud again when the board is next selected.
    TopPlayersInString.clear();
    SetActive(false);
}

void Leaderboard::ActivateLeaderboard() {
    SetActive(true);
    SetShown(NoResultDisplay, playersList.empty());
    const auto fill = [this](LeaderboardPlayer& place, const Entry& entry) {
        place.SetPlayer(entry.info, entry.is_player, LeaderboardType != LeaderboardType::Seasonal);
        place.SetRank(entry.rank);
    };
    for (size_t i = 0; i < FirstPlaces.size(); ++i) {
        SetShown(FirstPlaces[i], i < playersList.size());
        if (i < playersList.size()) fill(*FirstPlaces[i], playersList[i]);
    }
    // The larger number is taken before subtracting, because sizes are unsigned: 2 players give 3
    // - 3 = 0 rows instead of a huge number, and 5 players give 2.
    List->Show(int(std::max(playersList.size(), kOnPodium) - kOnPodium), [this, fill](engine::Object& row, int index) {
        fill(*row.Get<LeaderboardPlayer>(), playersList[size_t(index) + kOnPodium]);
    });
    if (const Entry* own = Own())
        for (const auto& pinned : {PlayerRankOnTop, PlayerRankOnBottom}) fill(*pinned, *own);
    ScrollToPlayerRank();
    // Makes the next LateUpdate place the pinned ranks even if the list didn't have to scroll.
    OnValueChanged();
}

void Leaderboard::LateUpdate() {
    if (std::exchange(has_moved_, false)) PinOwnPlace();
}

// While the player's own rank is scrolled out of view, a copy of it is shown at the nearer edge of the list.
void Leaderboard::PinOwnPlace() {
    bool is_above = false, is_below = false;
    const Entry* own = Own();
    // Becomes the row in the list. Entry 7 is row 4, while a place on the podium or a missing
    // player gives a negative number, for which nothing is pinned.
    const int index = own ? int(own - playersList.data()) - int(kOnPodium) : -1;
    if (index >= 0) {
        if (const engine::Object* row = List->RowAt(index)) {
            const auto place = row->Get<engine::RectTransform>()->WorldCorners();
            const auto window = List->Get<engine::ScrollView>()->Viewport()->WorldCorners();
            // Corner 0 is at the bottom and corner 1 at the top. A row that is still partly
            // visible counts as in view.
            is_above = place[0].y >= window[1].y;
            is_below = place[1].y <= window[0].y;
        } else {
            // The row doesn't exist at the moment, so its side is found from the first row that
            // does. If that is row 20, row 4 is above and row 50 is below.
            int first_in_sight = 0;
            while (first_in_sight < List->Count() && !List->RowAt(first_in_sight)) ++first_in_sight;
            is_above = index < first_in_sight;
            is_below = !is_above;
        }
    }
    SetShown(PlayerRankOnTop, is_above);
    SetShown(PlayerRankOnBottom, is_below);
}

void Leaderboard::ScrollToPlayerRank() {
    if (const Entry* own = Own())
        List->ScrollTo(std::max(int(own - playersList.data()) - int(kOnPodium) - kAboveOwn, 0));
}

void SeasonalLeaderboard::SetPlayerRank(int rank) {
    // Only this board saves the rank in the profile; for the others the call does nothing.
    OwnProfile().SeasonLeaderboardRank = rank;
}

}  // namespace game
