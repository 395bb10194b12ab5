#pragma once
// Finds good moments to ask whether the game may send reminders, for example when the player has put a rare egg into a
// nest, or used the last key. Each kind of moment (NotificationPopupTrigger) asks until the player has answered once on
// this device. Once the player has agreed, no moment asks again.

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
    bool ShownNotificaionPopUpOnTutorial = false;  // a conversation has queued the lesson that asks about reminders

    void ActiveAllNotificationTriggers(bool active);
    bool SetNotificationTrigger(NotificationPopupTrigger trigger, bool enabled);  // true: the player has answered
    bool IsPopupTriggered(NotificationPopupTrigger trigger) const;
    bool CanShowNotificationPopup() const;
    void OnAnswered();  // not called if the pop-up closes without an answer: the player may then be asked again
    // Both return whether this moment may still ask. An egg must also have the rarity `targetRarity`.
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
    std::optional<NotificationPopupTrigger> asked_at_;  // the last moment that asked, until the player answers
};

}  // namespace game
