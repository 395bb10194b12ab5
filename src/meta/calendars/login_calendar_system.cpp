/*
 * Decides which login calendars a player holds, when their next day is due and what a claim leads
 * to. Opening the map or the town checks for calendars to activate or reset, which goes through
 * the server one request at a time, and each reply starts the next check. The screen starts a
 * claim through UpdateClaims, and the reply hands out the rewards, plays the day's animation and
 * moves on to hatching or a chest. Two flags, is_changing_ and claimProcessing, keep a second
 * request from being sent while a reply is outstanding. The content of the calendars is loaded and
 * dropped with the major states.
 */
#include "meta/calendars/login_calendar_system.h"

#include "content/catalogue/content_layer.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "frame/auto_open_state_system.h"
#include "frame/landing/landing_view.h"
#include "meta/calendars/login_calendar_nav_icon.h"
#include "meta/calendars/login_calendar_ui.h"
#include "monsters/hatch_system.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "rewards/chests/chest_system.h"
#include "shop/shop_user_interface.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(LoginCalendarSystem)

namespace {

// Seconds until the window lights up, and from then until its creature or chest is shown. The window of a creature
// lights up at once.
constexpr float kWindowOpens = 0.3f, kSeenOpen = 1.6f;

LoginCalendarDataTable& Catalogue() {
    return *LoginCalendarDataTable::Instance();
}

// Null while there is no user. Code that has passed IsUnlocked may dereference the result without
// a check, because IsUnlocked needs the same user.
const PlayerCalendarData* RecordOfSheets() {
    const auto user = UtilityMethods::User();
    return user ? &**user->CalendarData : nullptr;
}

// Gives an empty handle for an id that the catalogue has no meta for.
engine::TaskHandle LoadContent(int pid) {
    const LoginCalendarMeta* meta = Catalogue().GetCalendarMeta(pid);
    return meta ? Catalogue().LoadGroupAdditive(meta->GroupName) : engine::TaskHandle();
}

}  // namespace

// ---- The player's calendars ----

bool LoginCalendarSystem::IsUnlocked() {
    const auto user = UtilityMethods::User();
    return user && user->ccb >= Global::CConfig->DailyCalendarUnlockNodePIDStart;
}

// Both limits count as inside. With a start of 10 and an end of 20, a player at 10 or at 20 is a
// first-time user, while one at 21 still has calendars unlocked but no longer counts as new.
bool LoginCalendarSystem::IsFirstTimeUser() {
    return IsUnlocked() && DataLayer::Instance()->UserGameData->ccb <= Global::CConfig->DailyCalendarUnlockNodePIDEnd;
}

std::vector<int> LoginCalendarSystem::ActiveCalendarPIDs() const {
    std::vector<int> pids;
    // Ids that the catalogue doesn't know are dropped, so a calendar in the player's record can be
    // missing from this list.
    if (const PlayerCalendarData* sheets = RecordOfSheets())
        for (const auto& calendar : sheets->ActiveCalendars)
            if (Catalogue().DoesCalendarExist(calendar->PID)) pids.push_back(calendar->PID);
    return pids;
}

std::shared_ptr<const PlayerActiveCalendarData> LoginCalendarSystem::GetActiveCalendarData(int pid) const {
    // IsUnlocked has to be tested first: it proves that there is a user, and the loop below
    // dereferences the record without a check.
    if (!IsUnlocked() || !Catalogue().DoesCalendarExist(pid)) return nullptr;
    for (const auto& calendar : RecordOfSheets()->ActiveCalendars)
        if (calendar->PID == pid) return calendar;
    return nullptr;
}

// ---- The next day ----

double LoginCalendarSystem::GetCalendarPreviousClaimTime(int pid) const {
    const auto calendar = GetActiveCalendarData(pid);
    return calendar ? double(calendar->PreviousClaimTime) : 0;
}

bool LoginCalendarSystem::HasRemainingClaims(int pid) const {
    const auto calendar = GetActiveCalendarData(pid);
    const LoginCalendarMeta* meta = Catalogue().GetCalendarMeta(pid);
    // Compares only the number of claimed days, not which ones they are. With 7 days, 6 claimed
    // ones leave a claim and 7 leave none. An inactive calendar has none either.
    return calendar && meta && int(calendar->ClaimedDays.size()) < meta->NumberOfDays;
}

double LoginCalendarSystem::ClaimInterval(int pid) {
    const LoginCalendarMeta* meta = Catalogue().GetCalendarMeta(pid);
    return meta ? meta->ClaimInterval() : Global::CConfig->DailyCalendarClaimInterval;
}

double LoginCalendarSystem::TimeSinceClaim(int pid) const {
    // Without a record this is 0, so TimeTillNextClaim gives the whole interval and nothing counts
    // as due.
    return RecordOfSheets() ? SecondsSinceClaim(GetCalendarPreviousClaimTime(pid)) : 0;
}

bool LoginCalendarSystem::HasPendingClaim(int pid) const {
    // The first test also rejects calendars that aren't active, for which the time of the last
    // claim would be a meaningless 0.
    return HasRemainingClaims(pid) && TimeTillNextClaim(pid) <= 0;
}

// ---- Activating and resetting ----

// Runs when the map or the town opens, and at each midnight there, because a new month brings a new calendar.
void LoginCalendarSystem::CheckCalendars() {
    CheckActiveCalendarStatus();
    // The callback runs this function again, which sets up the following midnight. If the player
    // is elsewhere at midnight, the chain stops there, and entering the map or the town starts it
    // again.
    midnight_.Call(this, [this] {
        const State::Type place = StateManager::CurrentMajorState();
        if (place == State::Map() || place == State::Hub()) CheckCalendars();
    });
}

// Sends one request at a time. The reply calls this function again, until there is nothing left to change.
void LoginCalendarSystem::CheckActiveCalendarStatus() {
    if (is_changing_ || !IsUnlocked() || !Catalogue().IsInitialised) return;
    Catalogue().GenerateAutomaticCalendar();  // a month can begin while the game runs
    // New calendars go before resets. A reset is looked for only once no calendar is left to
    // activate, since both share is_changing_ and each call sends at most one request.
    if (const LoginCalendarMeta* next = FindNext()) return ActivateCalendar(*next);
    ResetFirstMissed();
}

// Returns the first calendar in catalogue order that the player may get now, or null. Needs an
// unlocked player, because it dereferences the record.
const LoginCalendarMeta* LoginCalendarSystem::FindNext() const {
    const std::vector<int> active = ActiveCalendarPIDs();
    const bool is_new = IsFirstTimeUser(), has_first = Catalogue().ContainsFirstTimeCalendar(active);
    for (const LoginCalendarMeta* calendar : Catalogue().AvaliableCalendars()) {
        const ActivationType type = calendar->calendarType;
        const bool is_first = type == ActivationType::FirstTimeUser;
        if (engine::Contains(*RecordOfSheets()->CompletedCalendars, calendar->PID) ||
            GetActiveCalendarData(calendar->PID))
            continue;
        // First-time calendars go only to new players. The other ones wait while a first-time
        // calendar is active, and those for returning users are never picked here.
        if (is_first ? !is_new : has_first || type == ActivationType::ReturningUser) continue;
        if (!InvalidViaExclusivity(calendar->PID, active, type)) return calendar;
    }
    return nullptr;
}

bool LoginCalendarSystem::InvalidViaExclusivity(int targetPID, const std::vector<int>& activePIDs,
                                                ActivationType type) {
    if (activePIDs.empty()) return false;
    // Exclusivity works in both directions: an exclusive target can't join an active calendar of
    // its type, and no target can join an exclusive one that is already active. If neither the
    // target nor the active calendars are exclusive, several of one type can run side by side.
    return (Catalogue().IsCalendarInternalTypeExclusive(targetPID) &&
            Catalogue().ContainsCalendarOfType(activePIDs, type)) ||
           Catalogue().ContainsInternalTypeExclusiveCalendar(activePIDs, type);
}

void LoginCalendarSystem::ActivateCalendar(const LoginCalendarMeta& meta) {
    // Stays set until the reply has been handled, so that CheckActiveCalendarStatus can't ask for
    // the same calendar twice in the meantime.
    is_changing_ = true;
    auto calendar = std::make_shared<PlayerActiveCalendarData>();
    calendar->PID = meta.PID;
    calendar->ActivationTime = TimerManager::GetTime();
    Dispatcher::Send(MActivateCalendar::CMsg{.UserID = OrvaneAccounts::UserID(), .pacd = calendar});
}

void LoginCalendarSystem::ResetFirstMissed() {
    for (const auto& calendar : RecordOfSheets()->ActiveCalendars) {
        const LoginCalendarMeta* meta = Catalogue().GetCalendarMeta(calendar->PID);
        if (!meta || meta->calendarMode != LoginCalendarConstants::Mode::Resetting) continue;
        // A calendar without a claimed day is already at its start, so there is nothing to reset.
        if (calendar->PreviousClaimTime == 0 || calendar->ClaimedDays.empty()) continue;
        if (!meta->HasMissedDay(calendar->PreviousClaimTime)) continue;
        is_changing_ = true;
        // Stops at the first match. If two calendars have missed days, the second is found when
        // the reply to this request runs the check again.
        return Dispatcher::Send(MResetCalendar::CMsg{.UserID = OrvaneAccounts::UserID(), .CalendarPID = calendar->PID});
    }
}

Routine LoginCalendarSystem::Handle(MActivateCalendar::SMsg reply) {
    // The days must be loaded before the icons and the screen below use them. is_changing_ stays
    // set during the wait, so no other request starts.
    co_await LoadContent(reply.CalendarPID);
    // Started on its own instead of awaited, because it may wait a long time for the player to
    // close the news, and the icons shouldn't wait with it.
    if (reply.FirstActivatedCalendar) Start(AnnounceFirstCalendar());
    RefreshIcons();
    if (StateManager::IsState<State::LoginCalendar>() && SelectedActiveCalendar == 0) ShowSheet();
    // Has to be cleared before the check, which would otherwise return at once and leave further
    // calendars inactive.
    is_changing_ = false;
    CheckActiveCalendarStatus();
}

Routine LoginCalendarSystem::AnnounceFirstCalendar() {
    // Holds the event back while the popup of the landing view is visible. Without a view or a
    // popup it is raised without delay.
    co_await engine::Until([] {
        const LandingView* news = LandingView::Existing();
        return !news || !news->PopupRoot || !news->PopupRoot->GetObject()->ActiveInHierarchy();
    });
    FirstCalendarActivated.Raise();
}

Routine LoginCalendarSystem::Handle(MResetCalendar::SMsg) {
    RefreshIcons();
    is_changing_ = false;
    CheckActiveCalendarStatus();
    co_return;
}

void LoginCalendarSystem::RefreshIcons() {
    if (!LoginCalendarNavIconArray::IsNull()) LoginCalendarNavIconArray::Instance()->RecheckCalendarStatus();
}

// ---- Claiming a day ----

void LoginCalendarSystem::ReadyToClaim(ILoginClaimableItem* item) {
    ClaimingItem = item;
    if (calendarUI) calendarUI->ReadyToClaim();
}

void LoginCalendarSystem::UpdateClaims() {
    // A second tap before the reply arrives does nothing, and neither does a tap when the selected
    // calendar has no day due.
    if (claimProcessing || !HasPendingClaim(SelectedActiveCalendar)) return;
    claimProcessing = true;
    if (calendarUI) calendarUI->WaitNext();
    Dispatcher::Send(MClaimCalendarDay::CMsg{.UserID = OrvaneAccounts::UserID(), .CalendarID = SelectedActiveCalendar});
}

Routine LoginCalendarSystem::Handle(MClaimCalendarDay::SMsg reply) {
    claimProcessing = false;
    if (reply.DayClaimed == 0) {  // there was nothing to claim
        // Raised even without a claim, because the screen has hidden its claim button by now and
        // restores its buttons on this event.
        DayClaimedEvent.Raise();
        co_return;
    }
    // A creature takes precedence over a chest. The three cases differ in timing: a plain reward
    // waits 0.3 s and then lights the window, a chest waits 0.3 s, lights it and opens after
    // another 1.6 s, and a creature lights it at once and hatches after 1.6 s.
    const bool is_chest = !reply.MonsterData && !reply.Chest.empty();
    RewardReceiver::ApplyRewards(reply.Rewards);
    // Logged before the animation, because the player can leave the screen during it. PushNotificationStatListener
    // recognises certain days by their PID, and then asks whether the player wants reminders.
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::LoginCalendar, reply.DayClaimed,
                   {Stats::PID(unsigned(reply.CalendarPID))});
    ZXAudioManager::PlayOneShot(SoundEvent::AchievementReward);
    if (!reply.MonsterData && !is_chest) ShopUserInterface::Instance()->ShowRewardPanels(reply.Rewards);
    if (!reply.MonsterData) co_await engine::Seconds(kWindowOpens);
    // Tested again after the wait, since UnloadStateData may have cleared it while this routine
    // was suspended.
    if (calendarUI) calendarUI->ClaimDay(reply.DayClaimed);
    if (reply.MonsterData || is_chest) co_await engine::Seconds(kSeenOpen);
    if (!StateManager::IsState<State::LoginCalendar>()) {
        // The player has left the screen. They have the reward already; the icon must now show the next day.
        if (StateManager::IsState<State::Hub>() || StateManager::IsState<State::Map>()) RefreshIcons();
    } else if (reply.MonsterData) {
        HatchSystem& hatch = *HatchSystem::Instance();
        hatch.PendingMonsters = {reply.MonsterData};
        hatch.PendingEggPID = 0;
        StateManager::ChangeState<State::Hatch>();
    } else if (is_chest) {
        co_await ChestSystem::Instance()->ShowRewards(reply.Chest, reply.Rewards);
    }
    if (reply.CalendarFinished) {
        // Uses the id from the reply, because the selection can have changed since the request was
        // sent.
        if (const LoginCalendarMeta* meta = Catalogue().GetCalendarMeta(reply.CalendarPID))
            Catalogue().UnloadGroup(meta->GroupName);
        CheckActiveCalendarStatus();
    }
    DayClaimedEvent.Raise();
}

// ---- Content ----

Routine LoginCalendarSystem::LoadData() {
    // The catalogue must be ready first, as both the list of active calendars and the lookup of
    // their groups depend on it.
    co_await engine::Until([] { return Catalogue().IsInitialised && ContentLayer::Instance()->IsInitialised; });
    for (const int pid : ActiveCalendarPIDs()) co_await LoadContent(pid);
    IsInitialised = true;
}

Routine LoginCalendarSystem::UnloadData() {
    IsInitialised = false;
    Catalogue().UnloadAll();
    co_return;
}

Routine LoginCalendarSystem::PostLoadMajorStateData() {
    // Players who haven't unlocked calendars load nothing here. IsInitialised then stays false, so
    // a later change of major state tries again.
    if (!IsInitialised && IsUnlocked()) co_await LoadData();
}

Routine LoginCalendarSystem::PostUnloadMajorStateData() {
    // Content is kept when the next major state is the same as the current one, which saves
    // loading it again.
    if (IsInitialised && StateManager::NextMajorState() != StateManager::CurrentMajorState()) co_await UnloadData();
}

// ---- The screen ----

Routine LoginCalendarSystem::LoadStateData() {
    calendarUI = ScreenContent<LoginCalendarUI>(State::LoginCalendar());
    co_return;
}

Routine LoginCalendarSystem::UnloadStateData() {
    calendarUI = nullptr;
    co_return;
}

bool LoginCalendarSystem::AutoOpen() {
    auto* icons = LoginCalendarNavIconArray::Existing();
    LoginCalendarNavIcon* icon = icons ? icons->GetNavIcon(AutoOpenStateSystem::Instance()->CalendarTarget) : nullptr;
    // Opens nothing unless the calendar has a day to claim. The result tells the caller whether
    // the icon was pressed.
    if (!icon || !HasPendingClaim(icon->CalendarPID)) return false;
    icon->OnIconPressed();
    return true;
}

void LoginCalendarSystem::OnEnterState(State::LoginCalendar, State::Type previousState) {
    if (!calendarUI) return;
    DayClaimedEvent.Add(calendarUI.Get(), &LoginCalendarUI::HandleCalendarDayClaimed);
    // Coming back from hatching, the screen still knows its calendar, because OnExitState only
    // deactivated it. The event then brings its buttons up to date and lets the close button
    // arrive.
    if (previousState == State::Hatch()) {
        calendarUI->ShowAgain();
        DayClaimedEvent.Raise();
    } else {
        ShowSheet();
    }
}

// Shows the selected calendar, or the player's first one if no icon has selected any or the selected one has ended. If
// the player has none yet, the screen says so, and the reply to MActivateCalendar calls this function again.
void LoginCalendarSystem::ShowSheet() {
    const std::vector<int> active = ActiveCalendarPIDs();
    // With active calendars 12 and 15 and a selection of 9, this picks 12. Without active
    // calendars it stores 0, which the reply to an activation looks for before it fills the
    // waiting screen.
    if (!engine::Contains(active, SelectedActiveCalendar)) SelectedActiveCalendar = active.empty() ? 0 : active.front();
    if (calendarUI) calendarUI->Show(Catalogue().GetEntry(SelectedActiveCalendar));
}

void LoginCalendarSystem::OnExitState(State::LoginCalendar, State::Type nextState) {
    if (!calendarUI) return;
    // Pairs with the Add in OnEnterState. Without it, each visit would add the handler once more.
    DayClaimedEvent.Remove(calendarUI.Get(), &LoginCalendarUI::HandleCalendarDayClaimed);
    if (nextState == State::Hatch())
        calendarUI->GetObject()->SetActive(false);  // Hide() would forget the calendar, which is shown again afterwards
    else
        calendarUI->Hide();
}

}  // namespace game
