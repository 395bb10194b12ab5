#include "notify/push_notification_system.h"

#include <algorithm>
#include <cmath>

#include "content/localisation/localise.h"
#include "content/types/states.h"
#include "core/input_gate.h"
#include "data/rules/feature_controller.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/data/formats.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "frame/action_wait_system.h"
#include "map/hub/hub_controller.h"
#include "monsters/tokens/token.h"
#include "navigation/state_manager.h"
#include "notify/push_notification_stat_listener.h"
#include "notify/scheduled_push_notification_system.h"
#include "online/clock/timer_manager.h"
#include "rewards/chests/chest_system.h"
#include "services/notifications.h"
#include "shop/short_film.h"

namespace Preferences = engine::Preferences;

namespace game {

SYSTEM(PushNotificationSystem)

namespace {

constexpr const char* kEnabled = "PushNotificationsEnabled";
constexpr const char* kWanted = "WantedPushNotifications";
constexpr const char* kAllowStatus = "NotificationAllowStatus";
constexpr const char* kRewardStatus = "NotificationRewardStatus";
constexpr const char* kNextTime = "NotificationPopUpNextTime";

using Wanted = engine::OrderedMap<PushNotificationCategory, bool>;

}  // namespace

engine::Routine PushNotificationSystem::Initialise() {
    if (IsLoaded) co_return;
    if (engine::Device().has_window)
        PNImpl = std::make_unique<AndroidPushNotifications>();
    else
        PNImpl = std::make_unique<EditorPushNotifications>();
    co_await PNImpl->Initialise();
    BadgeCount = 0;
    PNImpl->SetBadge(0);

    PushNotificationsEnabled = Preferences::GetInt(kEnabled, 1) > 0;
    if (Preferences::Has(kWanted)) {
        if (const auto wanted = engine::FromJson<Wanted>(Preferences::GetText(kWanted), kWanted))
            WantedPushNotifications = *wanted;
    } else {  // new players count as having agreed, until a lesson asks them
        ActiveAllPushNotifications(true);
        SetNotificationAllowStatus(true);
    }

    using Every = PushNotificationFrequency;
    kinds_ = MakeNotificationKinds();
    for (const auto& kind : kinds_) {
        if (dynamic_cast<IPNSpecific*>(kind.get())) SpecificNotifications.push_back(kind.get());
        Register<Every::Daily, Every::Weekly, Every::Monthly, Every::In5Min, Every::In1Hour, Every::In6hours>(*kind);
    }
    AppTitle = Localise("LOC_APP_TITLE");
    clicks_ = services::Notifications::Instance().OnClicked([self = engine::Ref(this)](const std::string& intent) {
        if (self) self->Follow(intent);
    });
    // Create these two now, so that they listen from the start.
    PushNotificationStatListener::ForceInitSingleton();
    RemoteNotificationSystem::ForceInitSingleton();
    IsLoaded = true;
    CancelNotifications();
}

template <class... Frequency>
void PushNotificationSystem::Register(PNBase& notification) {
    const auto enter = [&](std::type_index frequency, bool belongs) {
        if (belongs) GeneralNotifications[frequency].push_back(&notification);
    };
    (enter(typeid(Frequency), dynamic_cast<IPNType<Frequency>*>(&notification) != nullptr), ...);
}

void PushNotificationSystem::OnPause(bool paused) {
    CancelNotifications();  // a game that quits while it is paused pauses again, and would queue everything twice
    if (paused) QueueNotifications();
}

// ---- Which reminders the player wants ----

void PushNotificationSystem::SetNotificationsEnabled(bool enabled) {
    PushNotificationsEnabled = enabled;
    Preferences::SetInt(kEnabled, enabled);
    Preferences::Save();
}

bool PushNotificationSystem::ToggleNotificationsEnabled() {
    SetNotificationsEnabled(!PushNotificationsEnabled);
    return PushNotificationsEnabled;
}

bool PushNotificationSystem::IsWantedNotification(PushNotificationCategory category) const {
    const bool* wanted = WantedPushNotifications.Find(category);
    return !wanted || *wanted;
}

bool PushNotificationSystem::IsAnythingWanted() const {
    for (int category = 0; category < int(PushNotificationCategory::MAX); ++category)
        if (IsWantedNotification(PushNotificationCategory(category))) return true;
    return false;
}

bool PushNotificationSystem::SetWantedNotification(PushNotificationCategory category, bool enabled) {
    WantedPushNotifications[category] = enabled;
    Preferences::SetText(kWanted, engine::ToJson(WantedPushNotifications));
    Preferences::Save();
    return enabled;
}

bool PushNotificationSystem::ToggleWantedNotification(PushNotificationCategory category) {
    return SetWantedNotification(category, !IsWantedNotification(category));
}

void PushNotificationSystem::ActiveAllPushNotifications(bool active) {
    for (int category = 0; category < int(PushNotificationCategory::MAX); ++category)
        WantedPushNotifications[PushNotificationCategory(category)] = active;
    Preferences::SetText(kWanted, engine::ToJson(WantedPushNotifications));
    Preferences::Save();
}

void PushNotificationSystem::ClearAllPushNotificationSave() {
    ActiveAllPushNotifications(false);
    SetNotificationRewardStatus(false);
    SetNotificationAllowStatus(false);
}

bool PushNotificationSystem::NotificationAllowStatus() const {
    return Preferences::GetInt(kAllowStatus) == 1;
}
void PushNotificationSystem::SetNotificationAllowStatus(bool allowed) {
    Preferences::SetInt(kAllowStatus, allowed);
}
bool PushNotificationSystem::NotificationRewardStatus() const {
    return Preferences::GetInt(kRewardStatus) == 1;
}
void PushNotificationSystem::SetNotificationRewardStatus(bool granted) {
    Preferences::SetInt(kRewardStatus, granted);
}
double PushNotificationSystem::NotificationPopUpNextAppearanceTime() const {
    return engine::ParseNumber<double>(Preferences::GetText(kNextTime)).value_or(0);
}
void PushNotificationSystem::SetNotificationPopUpNextAppearanceTime(double time) {
    Preferences::SetText(kNextTime, engine::ToText(time));
}

// ---- When the game goes to the background, and comes back ----

void PushNotificationSystem::QueueNotifications() {
    if (!IsLoaded || !PushNotificationsEnabled) return;
    SpecificNotificationTimes.clear();
    for (PNBase* kind : SpecificNotifications) SpecificNotificationTimes.push_back(QueueSpecificNotification(*kind));
    std::ranges::move(ScheduledPushNotificationSystem::Instance()->SchedulePushNotifications(),
                      std::back_inserter(SpecificNotificationTimes));
    QueueGeneralNotification<PushNotificationFrequency::Daily>();
    QueueGeneralNotification<PushNotificationFrequency::Weekly>();
    QueueGeneralNotification<PushNotificationFrequency::Monthly>();
}

void PushNotificationSystem::CancelNotifications() {
    if (!IsLoaded) return;
    BadgeCount = 0;
    PNImpl->SetBadge(0);
    PNImpl->CancelAllNotifications();
}

// No reminder leads to a screen that is still closed to the player.
bool PushNotificationSystem::IsWorthSending(const PNBase& notification) const {
    const State::Type place = notification.GetIntentState();
    return IsWantedNotification(notification.Category()) &&
           (place == State::Invalid() || FeatureController::IsPlaceOpen(place));
}

engine::TimeSpan PushNotificationSystem::QueueSpecificNotification(PNBase& notification) {
    auto* specific = dynamic_cast<IPNSpecific*>(&notification);
    if (!specific || !IsWorthSending(notification)) return {};
    bool is_due = false;
    const double time = ClampTime(specific->TimeUntilTriggered(is_due));
    if (time >= specific->TimeUntilOver) return {};  // ClampTime() has moved it to the morning, which is too late
    return is_due && Send(notification, time) ? engine::TimeSpan::FromSeconds(time) : engine::TimeSpan();
}

engine::TimeSpan PushNotificationSystem::QueueScheduledNotification(const PNScheduled& notification) {
    if (!IsWorthSending(notification)) return {};
    bool is_due = false;
    const double time = ClampTime(notification.TimeUntilTriggered(is_due));
    return is_due && Send(notification, time) ? engine::TimeSpan::FromSeconds(time) : engine::TimeSpan();
}

bool PushNotificationSystem::Send(const PNBase& notification, double time) {
    if (time <= 0) return false;
    PNImpl->SetBadge(++BadgeCount);
    PNImpl->SendNotification(engine::ToInt(std::floor(time)), AppTitle, notification.LocalisedText(),
                             notification.GetIntentState(), notification.Building());
    return true;
}

// What counts is the night in the player's time zone, also for announcements with a time in UTC. The morning is
// converted back to UTC as a date, because summer time may begin or end during that night.
double PushNotificationSystem::ClampTime(double time) {
    const engine::DateTime now = TimerManager::UtcNow();
    const engine::DateTime due = engine::ToLocal(now + engine::TimeSpan::FromSeconds(time));
    if (due.Hour() >= MinHour && due.Hour() < MaxHour) return time;
    const engine::DateTime day = due.Hour() < MinHour ? due.Date() : due.Date().AddDays(1);
    const engine::TimeSpan morning = {MinHour * 3600 * engine::kTicksPerSecond + due.ticks % engine::kTicksPerSecond};
    return (engine::ToUtc(day + morning) - now).TotalSeconds();
}

void PushNotificationSystem::QueueGeneral(std::type_index frequency, double interval) {
    const std::vector<PNBase*>* all = GeneralNotifications.Find(frequency);
    if (!all) return;
    std::vector<const PNBase*> available;
    for (const PNBase* kind : *all)
        if (dynamic_cast<const IPNTypeBase*>(kind)->Available()) available.push_back(kind);
    if (available.empty()) return;
    const PNBase& chosen = *available[size_t(engine::RandomInt(0, int(available.size())))];
    if (!IsWorthSending(chosen)) return;

    const double time = ClampTime(interval);
    const bool is_too_close = std::ranges::any_of(SpecificNotificationTimes, [time](engine::TimeSpan other) {
        return std::abs(other.TotalSeconds() - time) < ProximityThreshold;
    });
    if (!is_too_close) Send(chosen, time);
}

// ---- The player has clicked on a reminder ----

State::Type PushNotificationSystem::GetIntentState() const {
    return PNImpl ? PNImpl->GetPendingIntentState() : State::Invalid();
}

// Whether the current screen still has to pay a film's reward, show what was won, or clean up. That is so while the
// server has to reply, a film is running, a chest is open, or input is limited.
// Placing a creature in a team also limits input, but is no obstacle: the creature returns by itself.
static bool IsInTheMiddle() {
    const EventSystemSingleton& gate = *EventSystemSingleton::Instance();
    return !gate.GlobalEventSystem->Enabled() || engine::Object::FindFirst<ShortFilm>() ||
           (gate.InputLimited && !SelectedToken::Selected) ||
           (!ChestSystem::IsNull() && ChestSystem::Instance()->ChestsRef());
}

// Opens the screen to which the reminder leads, but only where players could leave by themselves: not during a battle,
// a lesson or a conversation, and not while the game is starting.
void PushNotificationSystem::Follow(const std::string&) {
    const State::Type screen = GetIntentState(), now = StateManager::CurrentState();
    static constexpr State::Type kScreensToStayOn[] = {State::Loading(), State::Unload(),    State::UserSelect(),
                                                       State::Battle(),  State::BattlePvP(), State::Hatch()};
    if (screen == State::Invalid() || std::ranges::count(kScreensToStayOn, now) || StateManager::IsNull() ||
        StateManager::IsChangingState() || IsInTheMiddle() || ActionWaitSystem::WaitForTutorialFinished() ||
        ActionWaitSystem::WaitForDialogueFinished() || !FeatureController::IsPlaceOpen(screen))
        return;
    StateManager::ChangeState(screen);
    if (screen == State::Hub()) Start(ShowInHub(PNImpl->GetPendingBuilding()));
}

// The town opens at its lower end, where the building that the reminder is about may be out of sight.
engine::Routine PushNotificationSystem::ShowInHub(BuildingType building) {
    co_await engine::Until([] { return StateManager::IsState<State::Hub>() || !StateManager::IsChangingState(); });
    constexpr float kCameraSpeed = 3;
    if (StateManager::IsState<State::Hub>())
        co_await HubController::Instance()->FocusCameraOnBuilding(building, kCameraSpeed);
}

}  // namespace game
