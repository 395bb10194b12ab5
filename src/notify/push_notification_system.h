#pragma once
// Reminders while the player does something else. When the game goes to the background, it works out which are due, and
// when; nobody knocks at night. When it comes back, all are taken back. What the player wants to hear of, he says in
// the settings.
//
//   if (PushNotificationSystem::Instance()->IsWantedNotification(PushNotificationCategory::Keys)) ...
//
// The reminders themselves are in notification_kinds.h.

#include <optional>
#include <typeindex>

#include "core/base/singleton.h"
#include "engine/base/date.h"
#include "notify/notification_kinds.h"
#include "notify/platform_notifications.h"
#include "services/service.h"

namespace game {

class PushNotificationSystem final : public MonoSingleton<PushNotificationSystem> {
public:
    static constexpr double ProximityThreshold = 3600;  // seconds
    static constexpr int MinHour = 8, MaxHour = 22;     // of the player's day

    engine::Routine Initialise();
    bool IsLoaded = false;
    void OnPause(bool paused) override;

    // ---- What he wants to hear of ----
    void SetNotificationsEnabled(bool enabled);
    bool ToggleNotificationsEnabled();
    bool CheckNotifiationsEnabled() const { return PushNotificationsEnabled; }
    bool IsWantedNotification(PushNotificationCategory category) const;
    bool IsAnythingWanted() const;
    bool SetWantedNotification(PushNotificationCategory category, bool enabled);
    bool ToggleWantedNotification(PushNotificationCategory category);
    void ActiveAllPushNotifications(bool active);
    void ClearAllPushNotificationSave();

    // ---- How the question about it stands: push_notification_popup.h ----
    bool NotificationAllowStatus() const;
    void SetNotificationAllowStatus(bool allowed);
    bool NotificationRewardStatus() const;  // the player has had the reward for allowing reminders
    void SetNotificationRewardStatus(bool granted);
    double NotificationPopUpNextAppearanceTime() const;  // game time
    void SetNotificationPopUpNextAppearanceTime(double time);

    // ---- The way to the background, and back ----
    void QueueNotifications();
    void CancelNotifications();
    // Each gives in how many seconds it shows; zero when it doesn't.
    engine::TimeSpan QueueSpecificNotification(PNBase& notification);
    engine::TimeSpan QueueScheduledNotification(const PNScheduled& notification);
    static double ClampTime(double time);  // the same, or until 8 in the morning when it would be night
    template <class Frequency>
    void QueueGeneralNotification() {
        QueueGeneral(typeid(Frequency), Frequency::Seconds);
    }
    template <class Frequency>
    static double GetTimeByFrequency() {
        return Frequency::Seconds;
    }
    int BadgeCount = 0;  // how many wait

    State::Type GetIntentState() const;  // where the reminder leads that the game was opened with

    DESCRIBE(PushNotificationSystem)

private:
    template <class... Frequency>
    void Register(PNBase& notification);
    bool IsWorthSending(const PNBase& notification) const;
    bool Send(const PNBase& notification, double time);
    void QueueGeneral(std::type_index frequency, double interval);
    void Follow(const std::string& intent);
    engine::Routine ShowInTown(BuildingType building);

    std::unique_ptr<IPushNotificationImpl> PNImpl;
    bool PushNotificationsEnabled = true;
    engine::OrderedMap<PushNotificationCategory, bool> WantedPushNotifications;
    std::string AppTitle;
    std::vector<std::unique_ptr<PNBase>> kinds_;
    std::vector<PNBase*> SpecificNotifications;
    engine::OrderedMap<std::type_index, std::vector<PNBase*>> GeneralNotifications;
    std::vector<engine::TimeSpan> SpecificNotificationTimes;  // of this time
    services::Subscription clicks_;
};

}  // namespace game
