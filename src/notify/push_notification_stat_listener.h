#pragma once
// Finds good moments to ask whether the game may send reminders: an egg worth waiting for, the last key, a calendar
// that is half full. Once the player has answered, they aren't asked again at such a moment on this device; once they
// have agreed, they are never asked again.

#include <functional>
#include <optional>

#include "core/base/listeners.h"
#include "data/rules/stats.h"
#include "engine/base/ordered_map.h"

namespace game {

class ContentSubCurrencyData;

DESCRIBED_ENUM(NotificationPopupTrigger, IncubateGoldEgg, IncubateEpicEgg, IncubateMythicEgg, LoginCalendarDay3,
               LoginCalendarDay6, FinishDailyQuests, KeyUpdate, PurchaseDailySubscription)

class PushNotificationStatListener final : public ListenerHandlerSingleton<PushNotificationStatListener> {
public:
    bool ShownNotificaionPopUpOnTutorial = false;  // a lesson asks instead, and gives the reward

    void ActiveAllNotificationTriggers(bool active);
    bool SetNotificationTrigger(NotificationPopupTrigger trigger, bool enabled);  // true: the player has answered
    bool IsPopupTriggered(NotificationPopupTrigger trigger) const;
    bool CanShowNotificationPopup() const;
    void OnAnswered();  // not called if the pop-up closes without an answer: the player may then be asked again
    // Whether the player hasn't answered yet when such an egg, or such a day of the calendar, was the reason to ask.
    bool ShowPopUpOnIncubate(const ContentSubCurrencyData* egg, NotificationPopupTrigger trigger,
                             ContentRarity targetRarity) const;
    bool ShowPopUpOnLoginCalendar(NotificationPopupTrigger trigger) const;

    DESCRIBE(PushNotificationStatListener)

private:
    void OnAwake() override;
    void OnStatLogged(const Stats::StatArgs& args);
    engine::Routine AskWhenFree(NotificationPopupTrigger trigger);
    void Ask(NotificationPopupTrigger trigger);

    engine::OrderedMap<NotificationPopupTrigger, bool> PopUpTriggers;
    std::optional<NotificationPopupTrigger> asked_at_;  // the moment whose question is open
};

}  // namespace game
