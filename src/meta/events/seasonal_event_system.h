#pragma once
// Guests who come for some weeks: which one is here, and what happens when he is made stronger, invited in, or leaves.
// He stays until the player has let him go, however long his time has been over: see SeasonalEventUI.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "data/messages/events.h"

namespace game {

class ContentSeasonalEventData;
class SeasonalEventUI;

class SeasonalEventSystem final
    : public ListenerHandlerSingleton<
          SeasonalEventSystem, IMessageHandler<MBeginSeasonalEvent, MsgSender::Server>,
          IMessageHandler<MBoostSeasonalEvent, MsgSender::Server>,
          IMessageHandler<MSumonSeasonalEvent, MsgSender::Server>,
          IMessageHandler<MConfirmedSeasonalEventEnd, MsgSender::Server>, IStateHandler<State::Map>,
          IStateHandler<State::Hub>, IStateHandler<State::SeasonalEvent>, IStateDataHandler<State::SeasonalEvent>,
          IMajorStateTransitionHandler<State::Map>, IMajorStateTransitionHandler<State::Hub>> {
public:
    bool IsInitialised = false;                                         // it has looked who is here
    const ContentSeasonalEventData* ActiveSeasonalEventData = nullptr;  // null between two guests
    bool HasActiveSeasonalEvent() const { return ActiveSeasonalEventData; }
    static bool IsUnlocked();

    engine::Routine Setup() { co_return; }  // it is there from now on
    engine::Routine LoadData();
    void CheckSeasonalEventStatus();

    bool EndedViaSummon = false;  // on this visit to his screen
    bool EndConfirmed = false;    // he was told what he leaves behind

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(State::SeasonalEvent) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { Look(); }
    void OnEnterState(State::Hub, State::Type previousState) override { Look(); }
    void OnEnterState(State::SeasonalEvent, State::Type previousState) override;
    void OnExitState(State::SeasonalEvent, State::Type nextState) override;
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override { co_return; }

    DESCRIBE(SeasonalEventSystem, base(engine::Component))

private:
    engine::Routine Handle(MBeginSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MBoostSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MSumonSeasonalEvent::SMsg reply) override;
    engine::Routine Handle(MConfirmedSeasonalEventEnd::SMsg reply) override;
    void Look();
    void CheckForEventEnded() const;
    void ShowBadges() const;
    static void RefreshButton();

    engine::Ref<SeasonalEventUI> seasonalEventUI;  // while its screen is loaded
};

}  // namespace game
