/*
 * Fills the arena's main screen from the player's profile and runs the search for an opponent. On
 * entry it resets its flags, lets the battle screen open or close, and then sets up the season. A
 * search sends a request and shows a wait screen. The handler of the reply passes the players it
 * found to PvPArenaSystem, stores the next one in PvPBattleData and opens the battle screen, which
 * reads the opponent from there. The flags cancelledFindOpponent and foundOpponent decide whether
 * a reply to an ordinary search still counts, so they have to be reset before a new one.
 */
#include "arena/arena_view.h"

#include <algorithm>

#include "arena/arena_panel.h"
#include "arena/battle_vs_screen.h"
#include "arena/leaderboard_view.h"
#include "arena/name_region_menu.h"
#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/arena.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/layer/reward_receiver.h"
#include "data/rules/arena_rules.h"
#include "data/rules/descriptions.h"
#include "engine/base/text.h"
#include "engine/draw/markup.h"
#include "frame/nav_bar_view.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "tutorial/tutorial_data.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(ArenaView)
REGISTER(ArenaInfoPopUp)

namespace {

constexpr float kMomentToCancel = 0.2f;  // seconds after the reply in which the search can still be cancelled

// On the first visit, the player's profile gets an avatar and a name for other players to see: those from the story.
// The name keeps the number of the default name.
void Introduce(UserPvPData& player) {
    const bool is_clay = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    player.Avatar = is_clay ? "Clay" : "Claudia";
    const size_t number = player.Name->find_first_of("0123456789");
    // With the name "Player4821", number is 6 and "4821" is appended to the name from the story. A
    // name without the prefix or without a digit stays as it is; the avatar has been set in either
    // case.
    if (player.Name->starts_with("Player") && number != std::string::npos)
        player.Name =
            UtilityMethods::GetPlayerName(is_clay ? Gender::Male : Gender::Female) + player.Name->substr(number);
    PublishProfile();
}

// Opens the screen of the teams and then shows the message, which the change of screens would close. Waits first,
// because the arena's screen can't be left while it is still opening.
engine::Async<void> LeadToTeams(std::string why, std::string words) {
    // The strings are taken by value because CanFight doesn't wait for this coroutine: references
    // to its temporary strings would dangle after the first wait.
    const auto is_calm = [] { return !StateManager::IsChangingState(); };
    co_await engine::Until(is_calm);
    // The player may have gone elsewhere during the wait. Then neither the change of screens nor
    // the message follows.
    if (!StateManager::IsState<State::PvPArena>()) co_return;
    StateManager::ChangeState<State::TeamBuildingPvP>();
    co_await engine::Until(is_calm);
    InformationPopUp::ShowInfoPopUp(why, words, InformationType::Negative);
}

}  // namespace

void ArenaInfoPopUp::Show() {
    GetObject()->SetActive(true);
}

// ---- Opening and leaving the screen ----

void ArenaView::EnterState() {
    GetObject()->SetActive(true);
    finishes_ = searches_ = false;
    SetShown(ClaimRewardNotification, false);
    CloseHelp();
    Initialize();
    // The exchange comes first in the condition, so the wish to come back is cleared even if there
    // is no battle data, and it counts for one entry only.
    const bool comes_back = std::exchange(BattleVsScreen->ShowScreenOnEnterState, false) &&
                            PvPBattleData::Instance()->HaveBattleData(OwnProfile().RoundsInFight());
    // Called with false too: that closes the battle screen and, through OnLeaveBattleVsScreen,
    // shows the contents of this one again.
    BattleVsScreen->Show(comes_back);
    ShowBattleSection();
    SetSeason();
    ShowPendingSeasonReward();  // if a season ended just when the player left
}

void ArenaView::ExitState() {
    // A request that was sent can't be recalled. Cancelling sets the flag that makes the handler
    // of an ordinary search drop the late reply.
    if (searches_) OnCancelSearch();
    if (waiting_) ServerWait::Hide();
    Clear();
    // Closed through its object instead of Show(false), which would call OnLeaveBattleVsScreen and
    // refresh a screen that is about to disappear. The bars that the battle screen hides are
    // therefore shown again below.
    BattleVsScreen->GetObject()->SetActive(false);
    Leaderboard->Hide();
    NameRegionMenu->GetObject()->SetActive(false);
    NavBarView::Instance()->ShowTopBar(true);
    NavBarView::Instance()->ShowNavBar(true);
    GetObject()->SetActive(false);
}

void ArenaView::Clear() {
    CurrentLeauge->ClearTimer();
    ClearSeasonTimer();
    ClearDailyRewardTimer();
}

bool ArenaView::IsShown() const {
    return GetObject()->ActiveInHierarchy() && StateManager::NextState() == State::PvPArena();
}

void ArenaView::CloseHelp() {
    if (ArenaHelpPopUp) ArenaHelpPopUp->Hide();
    SetShown(WayDownQuestion, false);
}

void ArenaView::ShowScreen(bool shown) {
    SetShown(ArenaScreen, shown);
}

// The player may have accepted the teams that were suggested against this opponent.
void ArenaView::OnLeaveBattleVsScreen() {
    ShowScreen(true);
    UpdateTeamRating();
}

void ArenaView::ShowBattleSection() {
    SetShown(SeasonEndContent, false);
    SetShown(BattleContent, true);
    // The battle screen hides this bar while it is open. EnterState therefore opens or closes that
    // screen before it calls this method.
    if (!BattleVsScreen->IsActive()) NavBarView::Instance()->ShowNavBar(true);
}

// ---- Contents of the screen ----

void ArenaView::Initialize() {
    OwnProfile().LeaveUnusedTeams();
    UpdateProfile();
    UpdateTeamRating();
    UpdateLeague();
}

void ArenaView::UpdateProfile() {
    UserPvPData& player = OwnProfile();
    const PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    // An empty avatar marks the first visit. Introduce fills it in, so the next update skips this,
    // and it runs before the name and the avatar are drawn below.
    if (player.Avatar->empty()) Introduce(player);
    SetWords(Name, engine::Verbatim(*player.Name));
    SetPicture(RegionIcon, arena.GetRegionSprite(player.Region));
    // A region without a sprite hides the icon instead of leaving an empty image.
    if (RegionIcon) SetShown(RegionIcon, bool(RegionIcon->Sprite()));
    SetPicture(AvatarIcon, arena.GetAvatarIconSprite(player.Avatar));
}

void ArenaView::UpdateTeamRating() {
    const UserPvPData& player = OwnProfile();
    const bool has_one_round = player.RoundsInFight() == 1;
    const TeamData::Count count =
        has_one_round ? player.PvPTeamData.GetTeamMembersCount(0) : player.PvPTeamData.GetTeamMembersCount();
    // If 5 of 6 places are filled, the rating gives way to the text with the numbers 5 and 6. With
    // one round only team 0 is counted, so gaps in the other teams don't matter.
    const bool is_whole = count.members >= count.slots;
    SetShown(TeamRatingObject, is_whole);
    SetShown(TeamIncompleteObject, !is_whole);
    SetWords(TeamRating, is_whole ? WriteCount(std::max(PvPArenaSystem::GetTeamRating(), 0)) : "");
    SetWords(TeamRatingWord, Localise(has_one_round ? "LOC_ARENA_STRENGTH" : "LOC_ARENA_STRENGTH_OF_ALL"));
    SetWords(TeamIncompleteText, Localise("LOC_ARENA_EDITTEAM_TEAMINCOMPLETE", count.members, count.slots));
    SetShown(TeamTabs, !has_one_round);
    SetWords(TeamTitle, Localise(has_one_round ? "LOC_ARENA_YOUR_TEAM" : "LOC_ARENA_YOUR_TEAMS"));
    if (ArenaDefaultBattleInfo)
        ArenaDefaultBattleInfo->Get<engine::Text>()->SetContent(
            Localise(has_one_round ? "LOC_ARENA_ONE_ROUND" : "LOC_ARENA_THREE_ROUNDS"));
    ShowTeam();
}

void ArenaView::ShowTeam() {
    const UserPvPData& player = OwnProfile();
    for (size_t i = 0; i < TeamMembers.size(); ++i) {
        // Tiles and slots share their index. A slot without a member gives null, and its tile is
        // shown empty.
        if (const auto member = player.PvPTeamData.GetTeamMemberData(player.active_team, int(i)))
            TeamMembers[i]->ShowMonster(*member, false);
        else
            TeamMembers[i]->ShowEmpty();
    }
}

void ArenaView::HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) {
    // The tiles show one team at a time, so selecting another one redraws them. Changes of other
    // properties are ignored here.
    if (e.Property == "active_team") ShowTeam();
}

void ArenaView::UpdateLeague() {
    CurrentLeauge->SetLeague();
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(OwnProfile().CurrentLeaugePID);
    // The way down is offered only if the fallback league belongs to another category. A league
    // that falls back to its own category has nothing below it to return to, and an unknown league
    // hides the offer as well.
    SetShown(WayDown, league && league->GetFallbackLeagueCategory() != league->GetLeagueCategory());
    CheckClaimStatus();
}

void ArenaView::CheckClaimStatus() {
    // Counts the rewards whose status is Claim. If two of five are in that state, the badge shows
    // 2; at zero it is hidden and its label is left alone.
    const auto waiting = std::ranges::count(*OwnProfile().RewardStatus, eMilestoneRewardState::Claim,
                                            &TrophyRoadRewardStatus::GetRewardStatus);
    SetShown(ClaimRewardNotification, waiting > 0);
    if (ClaimRewardNotification && waiting > 0)
        ClaimRewardNotification->Part<engine::Text>("Label").SetContent(engine::ToText(int(waiting)));
}

// ---- Buttons ----

void ArenaView::Answer(SoundEvent sound, TutorialCompletionType tapped) const {
    ZXAudioManager::PlayOneShot(sound);
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(tapped);
}

void ArenaView::OnClickSettingButton() {
    Answer(SoundEvent::BtnMenuTab, TutorialCompletionType::ArenaProfileButtonTapped);
    NameRegionMenu->Open();
}

void ArenaView::OnClickPanelButton() {
    Answer(SoundEvent::BtnAlt, TutorialCompletionType::ArenaRewardsTapped);
    StateManager::ChangeState<State::TrophyRoad>();
}

void ArenaView::OnClickLeaderBoardButton() {
    Answer(SoundEvent::BtnMenuTab, TutorialCompletionType::ArenaLeaderboardTapped);
    Leaderboard->OnEnterLeaderboard();
}

void ArenaView::OnClickEditTeamButton() {
    Answer(SoundEvent::BtnSelect, TutorialCompletionType::ArenaEditTeamTapped);
    StateManager::ChangeState<State::TeamBuildingPvP>();
}

void ArenaView::ShowTeamRatingToolTip() const {
    // UpdateTeamRating shows either the rating or TeamIncompleteObject, so the rating is visible
    // while that object is inactive. If the screen has no such object, no tool tip appears.
    if (TeamIncompleteObject && !TeamIncompleteObject->ActiveSelf())
        ToolTipManager::Instance()->Show("LOC_TOOLTIP_ARENA_TEAMRATING", TeamRating.Get());
}

bool ArenaView::CanFight() {
    UserPvPData& player = OwnProfile();
    const int rounds = player.RoundsInFight();
    for (int team = 0; team < rounds; ++team) {
        if (player.IsTeamReady(team)) continue;
        // Selects the first team with a gap. If teams 0 and 2 are ready but 1 isn't, the loop
        // stops with active_team at 1. LeadToTeams changes the screen later, so a caller has to
        // stop as soon as it gets false.
        player.active_team = team;
        if (rounds == 1)
            LeadToTeams("LOC_ARENA_TEAM_HAS_GAPS", "");
        else
            LeadToTeams("LOC_ARENA_ERROR_TEAM_HEADER", "LOC_ARENA_ERROR_TEAM_WORDS");
        return false;
    }
    return true;
}

// ---- The search ----

void ArenaView::OnClickFindPlayerButton() {
    const UserPvPData& player = OwnProfile();
    const int rounds = player.RoundsInFight();
    // Checked before CanFight, which would send the player to complete teams that can't be
    // completed. Three rounds need 3 * kTeamSize creatures, and one fewer ends here. With a single
    // round this check is skipped and CanFight decides.
    if (rounds > 1 && DataLayer::Instance()->UserGameData->monster_count < rounds * kTeamSize) {
        // The player has too few creatures to complete the teams. The lowest leagues only need one team, so offer to go
        // back a league.
        SetShown(WayDownQuestion, true);
        InformationPopUp::ShowInfoPopUp("LOC_ARENA_ERROR_TEAM_HEADER", "LOC_ARENA_ERROR_TEAM_WORDS",
                                        InformationType::Neutral, false);
        return;
    }
    if (!CanFight()) return;
    if (player.Name->empty() || player.Region->empty()) {
        InformationPopUp::ShowInfoPopUp("LOC_ARENA_NO_NAME", "LOC_ARENA_NO_NAME_WORDS", InformationType::Negative);
        return;
    }
    Answer(SoundEvent::MapBattleSelect, TutorialCompletionType::ArenaSearchButtonTapped);
    // An opponent is already stored for this number of rounds, so the battle screen opens without
    // a new request.
    if (PvPBattleData::Instance()->HaveBattleData(rounds)) return BattleVsScreen->Show(true);
    // Either flag, left over from an earlier search, would make the handler drop the reply to this
    // one.
    ResetPlayerRequest();
    ShowWaitScreen();
    if (IsTutorialRunning()) {
        Dispatcher::Send(MPVPGetTutorialPlayerRequest::CMsg{.UserID = OrvaneAccounts::UserID()});
        return;
    }
    MPvPPlayerRequest::CMsg search{.FindRealOpponents = true};
    search.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(search));
}

void ArenaView::ShowWaitScreen() {
    // Tells ExitState that there is a search to cancel. The flag falls again when the search is
    // cancelled or its reply is accepted.
    searches_ = true;
    const UserPvPData& player = OwnProfile();
    ServerWait::Show(Localise("LOC_ARENA_MATCHING_SEARCHING"), Localise("LOC_ARENA_STOP_SEARCH"),
                     engine::Verbatim(*player.Name), player.Trophies, [this] { OnCancelSearch(); });
}

void ArenaView::OnCancelSearch() {
    cancelledFindOpponent = true;
    searches_ = false;
    ServerWait::Hide();
}

// Also answers the search that BattleVsScreen::DoReroll sends when no found players are left;
// RerollReward then carries the price. The reply is taken by value, since it is still needed after
// the wait.
engine::Routine ArenaView::Handle(MPvPPlayerRequest::SMsg reply) {
    // The price has been paid, even if the player has cancelled the search meanwhile.
    if (reply.RerollReward) RewardReceiver::ApplyRewards({*reply.RerollReward});
    co_await engine::Seconds(kMomentToCancel);
    if (cancelledFindOpponent || foundOpponent) co_return;  // cancelled, or another search was answered first
    searches_ = false;
    ServerWait::Hide();
    // Set only if there is somebody to show. After an empty reply the wait screen closes and the
    // flag stays false.
    foundOpponent = !reply.Players.empty();
    PvPArenaSystem::Instance()->RequestedPlayers = std::move(reply.Players);
    ShowNextOpponent();
}

engine::Routine ArenaView::Handle(MPVPGetTutorialPlayerRequest::SMsg reply) {
    co_await engine::Seconds(kMomentToCancel);
    searches_ = false;
    ServerWait::Hide();
    // This reply brings one player at most, who goes straight to ShowOpponent without passing
    // through RequestedPlayers. If there is none, the arena's screen simply stays open.
    if (!reply.Player) co_return;
    foundOpponent = true;
    ShowOpponent(*reply.Player);
}

engine::Routine ArenaView::Handle(MDoReroll::SMsg reply) {
    ServerWait::Hide();
    // Without a price in the reply nothing is charged, and the current opponent stays. Otherwise
    // the next one comes from the players found earlier, without another search.
    if (!reply.RerollReward) co_return;
    RewardReceiver::ApplyRewards({*reply.RerollReward});
    ShowNextOpponent();
}

void ArenaView::ShowNextOpponent() {
    if (const auto next = PvPArenaSystem::Instance()->GetRequestedPlayer(true)) ShowOpponent(*next);
}

void ArenaView::ShowOpponent(const PlayerRequestResponse& opponent) {
    // Stored before the battle screen opens, because that screen reads its opponent from here. It
    // is also stored if the player has left meanwhile, so that OnClickFindPlayerButton can find it
    // later.
    PvPBattleData::Instance()->SetData(opponent);
    if (IsShown()) BattleVsScreen->Show(true);
}

// Opponents that were found in the previous league don't fit any more.
void ArenaView::ForgetOpponents() {
    PvPBattleData::Instance()->ClearBattleData();
    PvPArenaSystem::Instance()->ClearRequestedPlayers();
}

engine::Routine ArenaView::Handle(MPvPBattleEnter::SMsg reply) {
    ServerWait::Hide();
    // Stored before EnterPvPBattle, which starts the change to the battle's state.
    OwnProfile().TrophyToLoseIfClose = reply.TrophyToLoseIfClose;
    BattleVsScreen->EnterPvPBattle();
    co_return;
}

// ---- Returning to the league below ----

void ArenaView::ResetLeague() {
    ServerWait::Show();
    Dispatcher::Send(MPvPResetLeague::CMsg{.UserID = OrvaneAccounts::UserID()});
}

engine::Routine ArenaView::Handle(MPvPResetLeague::SMsg reply) {
    ServerWait::Hide();
    // The profile gets its new league first, because Initialize reads the number of rounds and the
    // league from it.
    OwnProfile().ResetLeague(reply.Trophies, reply.CurrentLeaugePID, reply.ResetMilestonesPID);
    ForgetOpponents();
    Initialize();
    co_return;
}

}  // namespace game
