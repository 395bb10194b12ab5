/*
 * Keeps a queue of screens that are due and opens them one at a time. The checks are coroutines
 * that wait for their data and then add a screen: one set runs at the start of the game, two of
 * those again on a new day, and another set whenever OpenState() runs. OpenState() then waits
 * until the game is idle, and OpenFirst() opens the screen at the front. Once that screen has been
 * reported as finished, or the player is back on the map or in the hub, OpenState() runs again for
 * the next one.
 */
#include "frame/auto_open_state_system.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/util/helpers.h"
#include "data/layer/data_layer.h"
#include "data/records/faction_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "engine/core/clock.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "frame/action_wait_system.h"
#include "frame/full_screen_popup_system.h"
#include "frame/landing/landing_view.h"
#include "meta/calendars/login_calendar_system.h"
#include "meta/calendars/welcome_back_system.h"
#include "meta/factions/conversion_system.h"
#include "notify/message_system.h"
#include "online/clock/timer_manager.h"
#include "shop/bundle_offers.h"
#include "start/upgrade_messages_view.h"
#include "tutorial/auto_open_tutorial_handler.h"

using engine::Routine;
using engine::Until;

namespace game {

SYSTEM(AutoOpenStateSystem)

namespace {

template <class T>
bool IsLoaded() {
    // The null test comes first because Until can ask this before the data layer exists.
    return !DataLayer::IsNull() && DataLayer::Instance()->DataLoadFinished<T>();
}

bool IsInPlace() {
    // During a change of screen this is false, even if the current state is still the map or the
    // hub.
    return !StateManager::IsChangingState() &&
           (StateManager::IsState<State::Map>() || StateManager::IsState<State::Hub>());
}

}  // namespace

// ---- The queue ----

void AutoOpenStateSystem::OnAwake() {
    // RegisterAutoOpenTutorials() uses this component without a null test, so it must exist before
    // that check runs.
    if (!Get<AutoOpenTutorialHandler>()) GetObject()->Add<AutoOpenTutorialHandler>();
}

void AutoOpenStateSystem::Initialise() {
    AutoOpenStateList.clear();
    // Counts today as checked, so that Update() doesn't repeat the daily checks that
    // OnInitRegister() is about to run.
    checked_day_ = Today();
    Start(OnInitRegister());
}

// A change of either date makes a new day. For a player at UTC+2, the pair changes at 22:00 UTC
// and again at 00:00 UTC, so the daily checks can run after both.
AutoOpenStateSystem::Day AutoOpenStateSystem::Today() {
    return {TimerManager::UtcNow().Date(), TimerManager::Now().Date()};
}

bool AutoOpenStateSystem::IsLeftAlone() {
    // Stores the new position before any other test can end the expression below. Call this at
    // most once per frame: a second call would compare the pointer with itself and miss a
    // movement.
    const engine::Vec2 before = std::exchange(pointer_, engine::Input::PointerPosition());
    return pointer_ == before && !engine::Input::IsPointerDown() && !engine::Input::HasPlayerJustActed() &&
           IsInPlace() && !engine::Object::FindFirst<engine::Popup>() && !MessageSystem::Instance()->MenuContent;
}

// Runs the checks of a new day only once the player has done nothing for a while, so that no screen interrupts them.
void AutoOpenStateSystem::Update() {
    constexpr double kAWhile = 20;  // seconds
    const double now = engine::Clock::RealNow();
    // On a day already checked, this keeps the idle time at 0. On a new day, if the player was
    // last active at 100 s, the checks start in the first frame from 120 s on.
    if (checked_day_ == Today() || !IsLeftAlone()) idle_since_ = now;
    if (now - idle_since_ < kAWhile) return;
    // Must be set before the next frame, or Update() would start the same checks again.
    checked_day_ = Today();
    Start(BeginDay());
}

void AutoOpenStateSystem::Add(IAutoOpenScreen* state) {
    UtilityMethods::AddUnique(AutoOpenStateList, engine::Ref(state));
}

void AutoOpenStateSystem::Remove(IAutoOpenScreen* state) {
    std::erase(AutoOpenStateList, engine::Ref(state));
}

void AutoOpenStateSystem::FinishCurrentOpenedScreen(IAutoOpenScreen* state, bool continueList) {
    // A screen that isn't in the queue gives a count of 0, so a repeated report doesn't start a
    // second OpenState().
    if (std::erase(AutoOpenStateList, engine::Ref(state)) && continueList) Start(OpenState());
}

// Ignores screens that have been destroyed.
bool AutoOpenStateSystem::IsAnyStateToAutoOpen() const {
    return std::ranges::any_of(AutoOpenStateList, [](const auto& state) { return bool(state); });
}

// These only remove the screen. The queue continues when the player is back on the map or in the hub.
void AutoOpenStateSystem::OnExitState(State::LoginCalendar, State::Type) {
    Remove(LoginCalendarSystem::Instance());
}
void AutoOpenStateSystem::OnExitState(State::FullScreenPopup, State::Type) {
    Remove(FullScreenPopupSystem::Instance());
}

// The checks run one after the other, so their order is the order in which their screens join the
// queue, and the flag stays set until the last one has finished. The list is taken by value
// because the coroutine still reads it after the caller's temporary vector is gone.
Routine AutoOpenStateSystem::RunChecks(std::vector<Check> checks) {
    IsCheckingForAutoOpenStates = true;
    for (const Check check : checks) {
        try {
            co_await (this->*check)();
        } catch (...) {
            // The error has been logged. The other checks must run all the same.
        }
    }
    IsCheckingForAutoOpenStates = false;
}

// Checks what is due at the start of the game. Doesn't open anything yet.
Routine AutoOpenStateSystem::OnInitRegister() {
    return RunChecks({&AutoOpenStateSystem::RegisterWelcomeBack, &AutoOpenStateSystem::RegisterUpgradeMessages,
                      &AutoOpenStateSystem::RegisterDailyLogin, &AutoOpenStateSystem::RegisterLandingAnnouncement,
                      &AutoOpenStateSystem::RegisterFactionSeasonReward});
}

Routine AutoOpenStateSystem::BeginDay() {
    co_await RunChecks({&AutoOpenStateSystem::RegisterDailyLogin, &AutoOpenStateSystem::RegisterFactionSeasonReward});
    // The player is already on the map or in the hub, so no OnEnterState() would come to open what
    // was just added.
    co_await OpenState();
}

Routine AutoOpenStateSystem::OpenState() {
    co_await RunChecks({&AutoOpenStateSystem::RegisterPAUConversionOffer,
                        &AutoOpenStateSystem::RegisterLastChanceBundle,
                        &AutoOpenStateSystem::RegisterPersonalisedBundle, &AutoOpenStateSystem::RegisterFullScreenPopup,
                        &AutoOpenStateSystem::RegisterAutoOpenTutorials});
    co_await Until([] { return !StateManager::IsChangingState(); });
    // Several calls can overlap, for example after two quick visits. One of them goes on to wait;
    // the others leave their additions in the queue for it.
    if (!IsAnyStateToAutoOpen() || WaitForRunning) co_return;
    WaitForRunning = true;
    try {
        // ForAutoOpen doesn't wait for the queue itself. With any other option, this would wait
        // for the queue to empty while the queue waits for this to open its first screen.
        co_await ActionWaitSystem::WaitForOption(ActionWaitSystem::Option::ForAutoOpen, [this] { OpenFirst(); }, 0.5f);
    } catch (...) {
        WaitForRunning = false;  // the next visit to the map or the hub tries again
    }
}

namespace {

// Treats a destroyed screen and an exception like a screen with nothing to show. If the exception
// got out, OpenFirst() would not remove the screen, and it would hold up those behind it.
bool Open(const engine::Ref<IAutoOpenScreen>& screen) {
    try {
        return screen && screen->AutoOpen();
    } catch (...) {
        engine::event::LogFailure();
        return false;
    }
}

}  // namespace

// Opens the first screen that still has something to show. It stays in the queue until it has closed.
void AutoOpenStateSystem::OpenFirst() {
    WaitForRunning = false;
    if (!IsInPlace()) return;  // the player has left meanwhile; their next visit opens it
    while (!AutoOpenStateList.empty()) {
        // A copy, because AutoOpen() may change the list, and std::erase moves elements while it
        // still compares them with this value.
        const engine::Ref<IAutoOpenScreen> first = AutoOpenStateList.front();
        if (Open(first)) return;
        std::erase(AutoOpenStateList, first);
    }
}

// ---- Checked when the game has loaded; some also on each new day ----

Routine AutoOpenStateSystem::RegisterWelcomeBack() {
    co_await Until(IsLoaded<UserData>);
    if (WelcomeBackSystem::Instance()->DoWelecome()) Add(WelcomeBackSystem::Instance());
}

Routine AutoOpenStateSystem::RegisterUpgradeMessages() {
    co_await Until([] { return !DataLayer::IsNull() && DataLayer::UserDataInitialised; });
    if (UpgradeMessagesView::Instance()->HasPendingMessages()) Add(UpgradeMessagesView::Instance());
}

Routine AutoOpenStateSystem::RegisterDailyLogin() {
    co_await Until(IsLoaded<UserData>);
    if (FindCalendarToClaim()) Add(LoginCalendarSystem::Instance());
}

bool AutoOpenStateSystem::FindCalendarToClaim() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    if (user.ccb < Global::CConfig->DailyCalendarUnlockNodePIDStart) return false;

    CalendarTarget = 0;
    for (const auto& calendar : user.CalendarData->ActiveCalendars) {
        const LoginCalendarMeta* meta = LoginCalendarDataTable::Instance()->GetCalendarMeta(calendar->PID);
        // Skipped without being counted, so CalendarTarget is an index among the calendars that
        // have metadata. With three active calendars, the first without metadata, the second
        // complete and the third due, it ends at 1.
        if (!meta) continue;
        const bool complete = int(calendar->ClaimedDays.size()) >= meta->NumberOfDays;
        // Both conditions are needed: a calendar of 7 days with 7 claims is passed over, however
        // long ago the last claim was.
        if (!complete && SecondsSinceClaim(calendar->PreviousClaimTime) >= meta->ClaimInterval()) return true;
        ++CalendarTarget;
    }
    return false;
}

Routine AutoOpenStateSystem::RegisterLandingAnnouncement() {
    co_await Until(IsLoaded<UserData>);
    if (!ShowLandingButton::Instance()->IsAnyAnnouncement()) co_return;
    Add(ShowLandingButton::Instance());
    LandingView::Instance()->OnHideLanding.Add(this, &AutoOpenStateSystem::HandleLandingHide);
}

void AutoOpenStateSystem::HandleLandingHide() {
    // Each registration handles one closing; the next check that finds an announcement subscribes
    // again.
    LandingView::Instance()->OnHideLanding.Remove(this, &AutoOpenStateSystem::HandleLandingHide);
    FinishCurrentOpenedScreen(ShowLandingButton::Instance(), true);
}

Routine AutoOpenStateSystem::RegisterFactionSeasonReward() {
    co_await Until(IsLoaded<UserCurrencyData>);
    co_await Until([] { return ContentLayer::IsTableLoaded<ContentFactionData>(); });
    co_await Until(IsLoaded<FactionData>);
    // As this also runs on a new day, a season that ends while the game stays open can still be
    // noticed.
    if (ConversionSystem::Instance()->HasSeasonEndedWithParticipation()) Add(ConversionSystem::Instance());
}

// ---- Checked on each visit to the map or the hub, and whenever the queue continues there ----

Routine AutoOpenStateSystem::RegisterPAUConversionOffer() {
    co_await Until(IsLoaded<UserData>);
    // The check is repeated on later visits while the offer may still be queued; Add() then
    // changes nothing.
    if (PAUConversionSystem::Instance()->CheckForConversionTrigger()) Add(PAUConversionSystem::Instance());
}

Routine AutoOpenStateSystem::RegisterLastChanceBundle() {
    co_await Until(IsLoaded<UserData>);
    co_await Until(IsLoaded<UserCurrencyData>);
    if (BundleLastChanceSystem::Instance()->CheckForLastChances()) Add(BundleLastChanceSystem::Instance());
}

Routine AutoOpenStateSystem::RegisterPersonalisedBundle() {
    co_await Until(IsLoaded<UserData>);
    co_await Until(IsLoaded<UserCurrencyData>);
    if (PersonalizedBundleSystem::Instance()->CheckForPopup()) Add(PersonalizedBundleSystem::Instance());
}

Routine AutoOpenStateSystem::RegisterFullScreenPopup() {
    // The system only initialises itself once its feature is open. Until then, there is nothing to wait for.
    co_await Until([] {
        return FullScreenPopupSystem::Instance()->IsInitialised() ||
               !FeatureController::IsFeatureUnlocked(Feature::FullScreenPopups);
    });
    // While the feature is locked, this is also called on a system that hasn't initialised itself.
    if (FullScreenPopupSystem::Instance()->CheckForPopup()) Add(FullScreenPopupSystem::Instance());
}

Routine AutoOpenStateSystem::RegisterAutoOpenTutorials() {
    co_await Until(IsLoaded<UserData>);
    auto* handler = Get<AutoOpenTutorialHandler>();
    if (handler->GetAutoOpenTut()) Add(handler);
}

}  // namespace game
