#pragma once
// Guests who come for some weeks: which one is here, and what happens when he is made stronger, invited in, or leaves.
// He stays until the player has let him go, however long his time has been over: see SeasonalEventUI.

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
    const ContentSeasonalEventData* ActiveSeasonalEventData = nullptr;  // null between two guests
    bool HasActiveSeasonalEvent() const { return ActiveSeasonalEventData; }
    static bool IsUnlocked();

    void CheckSeasonalEventStatus();

    bool EndedViaSummon = false;  // on this visit to his screen
    bool EndConfirmed = false;    // the player was told what leaves with the guest, and agreed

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
