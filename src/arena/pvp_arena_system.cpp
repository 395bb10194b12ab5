/*
 * Holds what outlasts a single visit to the arena: requested and recent opponents, the link to the
 * loaded view, and the season request. Initialise() subscribes to the leaderboard events and deals
 * with an interrupted battle; entering the arena asks for a season if the player has none. Answers
 * to messages arrive later in the Handle() overloads, which update OwnProfile(). ArenaView is set
 * only between LoadStateData() and UnloadStateData(), so the other methods test it first.
 */
#include "arena/pvp_arena_system.h"

#include <algorithm>

#include "arena/arena_button.h"
#include "arena/arena_view.h"
#include "arena/battle_vs_screen.h"
#include "arena/own_profile.h"
#include "content/localisation/localise_count.h"
#include "data/layer/kept_fight.h"
#include "data/layer/pvp_battle_data.h"
#include "engine/base/text.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"
#include "frame/action_wait_system.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/popups/information_pop_up.h"

namespace game {

SYSTEM(PvPArenaSystem)

namespace {

constexpr size_t kMaxRecentOpponents = 20;               // these aren't offered again yet
constexpr const char* kRecentOpponentsKey = "ArenaMet";  // preference with their names

engine::Sprite Find(const std::string& name) {
    const auto atlas = engine::SpriteAtlas::Load("arena");
    return atlas ? atlas->Get(name) : engine::Sprite();
}

}  // namespace

void PvPArenaSystem::Initialise() {
    DataLayer& records = *DataLayer::Instance();
    records.GlobalLeaderboardSeasonChangeEvent.Add(this, &PvPArenaSystem::HandleGlobalSeasonChanged);
    records.GlobalLeaderboardDayChangeEvent.Add(this, &PvPArenaSystem::HandleGlobalDayChanged);
    // Written by RememberPlayer(), one name per line, oldest first.
    AlreadyPlayedOrSeenFakePlayers =
        engine::Split(engine::Preferences::GetText(kRecentOpponentsKey), '\n', engine::Empty::Drop);
    // Either a kept battle is reported or the player is told of trophies lost by leaving, not
    // both.
    if (const auto kept = KeptFight::Find(OwnProfile()))
        kept->Report();
    else
        Start(TellOfLastFight());
}

void PvPArenaSystem::OnSingletonDestroy() {
    // Instance() is called only while the data layer exists. Its events refer to this object, so
    // they have to let go of it before it is destroyed.
    if (!DataLayer::IsNull()) {
        DataLayer::Instance()->GlobalLeaderboardSeasonChangeEvent.RemoveAll(this);
        DataLayer::Instance()->GlobalLeaderboardDayChangeEvent.RemoveAll(this);
    }
    ListenerHandlerSingleton::OnSingletonDestroy();
}

// ---- The screen ----

engine::Routine PvPArenaSystem::LoadStateData() {
    // The member hides the class of the same name, hence game::ArenaView.
    ArenaView = ScreenContent<game::ArenaView>(State::PvPArena());
    co_return;
}

engine::Routine PvPArenaSystem::UnloadStateData() {
    ArenaView = nullptr;
    co_return;
}

void PvPArenaSystem::OnEnterState(State::PvPArena, State::Type previousState) {
    // Comes before the test of ArenaView, so that the old opponent is cleared even without a view.
    if (previousState == State::BattlePvP()) PvPBattleData::Instance()->ClearBattleData();
    if (!ArenaView) return;
    ArenaButton::Welcome();
    // The opponent's screen only opens again by itself if the player has just edited the teams.
    if (previousState != State::TeamBuildingPvP()) ArenaView->BattleVsScreen->ShowScreenOnEnterState = false;
    ArenaView->EnterState();
    const UserPvPData& player = OwnProfile();
    // No season begins during a tour of the arena, which ends on the trophy road. At present no lesson is such a tour,
    // and Welcome() has normally set IsArenaTutorialComplete already.
    const bool is_on_tour = !player.IsArenaTutorialComplete && (player.IsTeamReady(-1) || IsTutorialRunning());
    // HandleGlobalSeasonChanged() tests assigning_ too, so that the two don't both start a
    // request.
    if (!player.IsSeasonExist() && !is_on_tour && !assigning_) assigning_ = Start(AssignSeason());
}

void PvPArenaSystem::OnExitState(State::PvPArena, State::Type) {
    if (ArenaView) ArenaView->ExitState();
}

// ---- The last battle, if the game was closed before its result arrived ----

engine::Routine PvPArenaSystem::Handle(MPvPBattleResult::SMsg reply) {
    // The records are updated at once, while the message waits for the map or hub. The callback
    // therefore captures the number by value.
    TakeFightResult(reply);
    const int change = reply.EarnedTrophies.Quantity;
    co_await ActionWaitSystem::WaitForOption(
        ActionWaitSystem::Option::All_MapOrHub,
        [change] {
            InformationPopUp::ShowInfoPopUp("LOC_ARENA_COUNTS_AFTER_ALL",
                                            Localise("LOC_ARENA_COUNTS_AFTER_ALL_WORDS", Signed(change)),
                                            change > 0 ? InformationType::Positive : InformationType::Neutral, false);
        },
        0);
}

engine::Routine PvPArenaSystem::TellOfLastFight() {
    co_await engine::Until([] { return OwnProfile().TrophyToLoseIfClose == 0; });
    // Reads and clears in one step, so that the same loss isn't told twice.
    const int lost = std::exchange(OwnProfile().LostByLeaving, 0);
    if (lost <= 0) co_return;
    co_await ActionWaitSystem::WaitForOption(
        ActionWaitSystem::Option::All_MapOrHub,
        [lost] {
            InformationPopUp::ShowInfoPopUp("LOC_ARENA_GOT_UP", LocaliseCount("LOC_ARENA_GOT_UP_WORDS", lost),
                                            InformationType::Neutral, false);
        },
        0);
}

// ---- The season ----

engine::Routine PvPArenaSystem::AssignSeason() {
    // Stays up until Handle(MAssignSeason::SMsg) hides it, also while this routine waits for a
    // connection.
    ServerWait::Show();
    DataLayer& records = *DataLayer::Instance();
    // The request carries the global season, so that is fetched first if it is missing or holds no
    // season.
    if (!records.GlobalSeasonLeaderboardData || !records.GlobalSeasonLeaderboardData->IsSeasonExist()) {
        co_await engine::Until(&engine::NetworkReachable);
        co_await records.RefreshGlobalSeasonLeaderboardData();
        co_await records.RefreshUserSeasonLeaderboardRankData();
    }
    MAssignSeason::CMsg request{.GlobalSeasonData = DataLayer::Instance()->GlobalSeasonLeaderboardData};
    request.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(request));
}

engine::Routine PvPArenaSystem::Handle(MAssignSeason::SMsg reply) {
    ServerWait::Hide();
    // An answer without a season leaves the records as they are. ServerWait is hidden before this,
    // so that it goes away in either case.
    if (!reply.ActiveSeasonData) co_return;
    UserPvPData& player = OwnProfile();
    player.SeasonData = *reply.ActiveSeasonData;
    player.LastSeasonLeaderoboardPID = player.SeasonLeaderboardPID();
    if (ArenaView) ArenaView->SetSeason();
}

void PvPArenaSystem::HandleGlobalSeasonChanged(const DataLayer::LeaderboardSeasonArgs&) {
    // Outside the arena nothing is done here; OnEnterState() requests a missing season on the next
    // visit.
    if (!StateManager::IsState<State::PvPArena>() || !ArenaView) return;
    if (OwnProfile().IsSeasonExist())
        ArenaView->FinishSeason();
    else if (!assigning_)
        assigning_ = Start(AssignSeason());
}
void PvPArenaSystem::HandleGlobalDayChanged(const DataLayer::LeaderboardDayArgs&) {
    if (StateManager::IsState<State::PvPArena>() && ArenaView) ArenaView->FinishSeasonDay();
}

int PvPArenaSystem::GetTeamRating() {
    const UserPvPData& player = OwnProfile();
    // A copy, so that cutting it to one team leaves the player's own teams alone. With one round
    // and three teams, only the first is rated. An empty list is left out, as resize(1) would add
    // a blank team.
    TeamData fighting = player.PvPTeamData;
    if (player.RoundsInFight() == 1 && !fighting.Teams.empty()) fighting.Teams.resize(1);
    return fighting.GetTotalTeamRating();
}

// ---- Opponents ----

std::optional<PlayerRequestResponse> PvPArenaSystem::GetRequestedPlayer(bool removePlayer) {
    if (RequestedPlayers.empty()) return std::nullopt;
    // Copied, because the entry is erased below and a reference to it would no longer be valid.
    // Without removePlayer the list stays as it is, and the next call returns the same opponent.
    PlayerRequestResponse player = RequestedPlayers.front();
    if (!removePlayer) return player;
    RequestedPlayers.erase(RequestedPlayers.begin());
    if (!player.IsRealPlayer) RememberPlayer(player.PlayerName);
    return player;
}

void PvPArenaSystem::RememberPlayer(const std::string& name) {
    auto& seen = AlreadyPlayedOrSeenFakePlayers;
    // A name that is there already moves to the end, so the front is the oldest. With 20 names, a
    // new one makes 21 and the front goes; a repeated one leaves 20.
    std::erase(seen, name);
    seen.push_back(name);
    if (seen.size() > kMaxRecentOpponents) seen.erase(seen.begin());
    engine::Preferences::SetText(kRecentOpponentsKey, engine::Join(seen, "\n"));  // remembered after a restart, too
}

void PvPArenaSystem::RemoveRequestedPlayer(const PlayerRequestResponse& player) {
    // Compares names only and removes the first match. Unlike GetRequestedPlayer(), it doesn't
    // remember the name.
    const auto found = std::ranges::find(RequestedPlayers, player.PlayerName, &PlayerRequestResponse::PlayerName);
    if (found != RequestedPlayers.end()) RequestedPlayers.erase(found);
}

// ---- Pictures ----

engine::Sprite PvPArenaSystem::GetRegionSprite(const std::string& region) const {
    // The region is looked up as written, but the flag that replaces a missing picture in small
    // letters.
    const engine::Sprite sprite = Find("arena_region_" + region);
    return sprite ? sprite : GetFlagSprite(region);
}

engine::Sprite PvPArenaSystem::GetFlagSprite(const std::string& flag) const {
    return Find("arena_flag_" + engine::ToLower(flag));
}

engine::Sprite PvPArenaSystem::GetArenaSprite(const std::string& arenaName) const {
    // For example, "gold_text" is looked up as "gold".
    return Find(engine::Replace(arenaName, "_text", ""));
}

engine::Sprite PvPArenaSystem::GetAvatarSprite(const std::string& avatarName) const {
    return Find("arena_avatar_" + engine::ToLower(avatarName));
}

engine::Sprite PvPArenaSystem::GetAvatarIconSprite(const std::string& avatarName) const {
    // "Clay" becomes "arena_avatar_clay_icon".
    return Find("arena_avatar_" + engine::ToLower(avatarName) + "_icon");
}

const engine::Object* PvPArenaSystem::GetArenaPrefab(const std::string& arenaName) const {
    // The result belongs to the loaded template; HangBadge() makes the copy for the screen.
    const engine::Object* badges = engine::Template::Load("arena/badges");
    return badges ? badges->Child(arenaName) : nullptr;
}

void HangBadge(const engine::Ref<engine::Object>& place, const engine::Object* badge) {
    if (!place) return;
    // The old badge goes first, so that repeated calls don't stack them.
    place->DestroyChildren();
    if (badge) engine::Copy(badge, place.Get())->SetName("Badge");
}

}  // namespace game
