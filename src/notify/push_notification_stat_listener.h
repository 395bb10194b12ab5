#pragma once
// Finds good moments to ask whether the game may send reminders: an egg worth waiting for, the last key, a calendar
// that is half full. Each moment asks only once on a device, and none does after the player has agreed.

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
    bool SetNotificationTrigger(NotificationPopupTrigger trigger, bool enabled);  // true: the moment has asked already
    bool IsPopupTriggered(NotificationPopupTrigger trigger) const;
    bool CanShowNotificationPopup() const;
    void OnAnswered();  // not called if the question closes without an answer, so that its moment can ask again
    // Whether the moment for such an egg, or for such a day, hasn't asked yet.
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
