#pragma once
// Reminders for the time while the game's window is minimised. When that happens, this class works out which reminders
// to send and when, but never at night. When the player comes back, it cancels those that are left. In the settings,
// the player chooses what they want to be reminded of.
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
    // A reminder without a due time isn't sent if it is closer than this to one with a due time. In seconds.
    static constexpr double ProximityThreshold = 3600;
    static constexpr int MinHour = 8, MaxHour = 22;  // no reminders outside these hours, in local time

    engine::Routine Initialise();
    bool IsLoaded = false;
    void OnPause(bool paused) override;

    // ---- Which reminders the player wants ----
    void SetNotificationsEnabled(bool enabled);
    bool ToggleNotificationsEnabled();
    bool CheckNotifiationsEnabled() const { return PushNotificationsEnabled; }
    bool IsWantedNotification(PushNotificationCategory category) const;
    bool IsAnythingWanted() const;
    bool SetWantedNotification(PushNotificationCategory category, bool enabled);
    bool ToggleWantedNotification(PushNotificationCategory category);
    void ActiveAllPushNotifications(bool active);
    void ClearAllPushNotificationSave();

    // ---- Whether the player has agreed to reminders: see push_notification_popup.h ----
    bool NotificationAllowStatus() const;
    void SetNotificationAllowStatus(bool allowed);
    bool NotificationRewardStatus() const;  // the player has had the reward for allowing reminders
    void SetNotificationRewardStatus(bool granted);
    double NotificationPopUpNextAppearanceTime() const;  // server time
    void SetNotificationPopUpNextAppearanceTime(double time);

    // ---- Going to the background, and coming back ----
    void QueueNotifications();
    void CancelNotifications();
    // Both return how long it will take until the reminder is shown; zero if it isn't sent.
    engine::TimeSpan QueueSpecificNotification(PNBase& notification);
    engine::TimeSpan QueueScheduledNotification(const PNScheduled& notification);
    static double ClampTime(double time);  // in seconds from now; a time at night is moved to 8 in the morning
    template <class Frequency>
    void QueueGeneralNotification() {
        QueueGeneral(typeid(Frequency), Frequency::Seconds);
    }
    template <class Frequency>
    static double GetTimeByFrequency() {
        return Frequency::Seconds;
    }
    int BadgeCount = 0;  // the number of reminders that are scheduled

    State::Type GetIntentState() const;  // where the clicked reminder leads; Invalid: there is none

    DESCRIBE(PushNotificationSystem)

private:
    template <class... Frequency>
    void Register(PNBase& notification);
    bool IsWorthSending(const PNBase& notification) const;
    bool Send(const PNBase& notification, double time);
    void QueueGeneral(std::type_index frequency, double interval);
    void Follow(const std::string& intent);
    engine::Routine ShowInHub(BuildingType building);

    std::unique_ptr<IPushNotificationImpl> PNImpl;
    bool PushNotificationsEnabled = true;
    engine::OrderedMap<PushNotificationCategory, bool> WantedPushNotifications;
    std::string AppTitle;
    std::vector<std::unique_ptr<PNBase>> kinds_;
    std::vector<PNBase*> SpecificNotifications;
    engine::OrderedMap<std::type_index, std::vector<PNBase*>> GeneralNotifications;
    std::vector<engine::TimeSpan> SpecificNotificationTimes;  // until the reminders with a due time; zero: not sent
    services::Subscription clicks_;
};

}  // namespace game
