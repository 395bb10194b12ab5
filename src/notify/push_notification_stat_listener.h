#pragma once
// Finds the moments at which to ask whether the game may remind the player of something: an egg worth waiting for, the
// last key, a sheet half full. Each moment asks once on this device, and nobody asks who has said yes.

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
    bool ShownNotificaionPopUpOnTutorial = false;  // a tutorial asks, and gives the reward

    void ActiveAllNotificationTriggers(bool active);
    bool SetNotificationTrigger(NotificationPopupTrigger trigger, bool enabled);  // true: it has asked
    bool IsPopupTriggered(NotificationPopupTrigger trigger) const;
    bool CanShowNotificationPopup() const;
    void OnAnswered();  // a question that was only closed on the way elsewhere comes again with its next moment
    // Whether such an egg, or such a day, is a moment that hasn't asked yet.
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
