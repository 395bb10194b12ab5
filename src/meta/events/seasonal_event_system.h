#pragma once
// Seasonal events, in which a guest stays for some weeks: the current one, and what happens when the guest is boosted,
// summoned or sent away. After the end of its event, the guest waits until the player decides: see SeasonalEventUI.

#include "content/types/states.h"
#include "data/messages/events.h"
#include "meta/events/guest_system.h"

namespace game {

class ContentSeasonalEventData;
class SeasonalEventUI;

class SeasonalEventSystem final
    : public GuestSystem<SeasonalEventSystem, State::SeasonalEvent, SeasonalEventUI, MBeginSeasonalEvent,
                         MBoostSeasonalEvent, MSumonSeasonalEvent, MConfirmedSeasonalEventEnd> {
public:
    const ContentSeasonalEventData* ActiveSeasonalEventData = nullptr;  // null while there is no guest
    bool HasActiveSeasonalEvent() const { return ActiveSeasonalEventData; }
    static bool IsUnlocked();

    void CheckSeasonalEventStatus();

    bool EndedViaSummon = false;  // the guest was summoned on this visit to the screen
    bool EndConfirmed = false;    // the player was warned that tokens will be lost, and agreed

    DESCRIBE(SeasonalEventSystem, base(engine::Component))

private:
    engine::Routine Handle(MBeginSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MBoostSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MSumonSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MConfirmedSeasonalEventEnd::SMsg reply) override;

    engine::Ref<SeasonalEventUI>& ScreenUI() override { return seasonalEventUI; }
    void CheckStatus(bool fromLoad) override { CheckSeasonalEventStatus(); }
    void ShowBadges() const override;
    void OnArrival() override { EndedViaSummon = EndConfirmed = false; }
    void OnLeaving() override;
    void OnPresents() override;

    void CheckForEventEnded() const;
    static void RefreshButton();

    engine::Ref<SeasonalEventUI> seasonalEventUI;
};

}  // namespace game
