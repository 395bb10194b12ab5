#pragma once
// What the systems of both kinds of guests do alike: they look who is here whenever the player comes to the map or into
// the town, and at midnight, and show the guest's own screen.

#include "content/catalogue/content_layer.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/layer/stash.h"
#include "engine/ui/deliberate.h"
#include "frame/pop_up_handler.h"
#include "navigation/state_handlers.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/clock/every_midnight.h"

namespace game {

template <class T, class Screen, class UI, class... Messages>
class GuestSystem
    : public ListenerHandlerSingleton<T, IMessageHandler<Messages, MsgSender::Server>..., IStateHandler<State::Map>,
                                      IStateHandler<State::Hub>, IStateHandler<Screen>, IStateDataHandler<Screen>,
                                      IMajorStateTransitionHandler<State::Map>,
                                      IMajorStateTransitionHandler<State::Hub>> {
public:
    bool IsInitialised = false;  // it is known who is here

    engine::Routine Setup() { co_return; }  // nothing to prepare
    engine::Routine LoadData() {
        co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
        CheckStatus(true);
        StashFetched.Add(this, [this] { OnPresents(); });
        IsInitialised = true;
    }

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(Screen) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { Look(); }
    void OnEnterState(State::Hub, State::Type previousState) override { Look(); }
    void OnEnterState(Screen, State::Type previousState) override {
        OnArrival();
        if (ScreenUI()) ScreenUI()->Show();
    }
    void OnExitState(Screen, State::Type nextState) override {
        if (ScreenUI()) ScreenUI()->Hide();
        OnLeaving();
    }
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;

    engine::Routine LoadStateData() override {
        ScreenUI() = ScreenContent<UI>(Screen());
        co_return;
    }
    engine::Routine UnloadStateData() override {
        ScreenUI() = nullptr;
        co_return;
    }
    engine::Routine PostLoadMajorStateData() override {
        if (!IsInitialised && T::IsUnlocked()) co_await LoadData();
    }
    engine::Routine PostUnloadMajorStateData() override { co_return; }

protected:
    virtual engine::Ref<UI>& ScreenUI() = 0;  // while it is loaded
    virtual void CheckStatus(bool fromLoad) = 0;
    virtual void ShowBadges() const = 0;
    virtual void OnArrival() {}  // of the player, on that screen
    virtual void OnLeaving() {}
    virtual void OnPresents() {}  // they may be for the guest

    // For whoever has gone to the guest's screen before the answer was there, or stays there at midnight. What he was
    // asked, or was about to tap, was meant for the one before.
    void ShowWhoIsHere() {
        if (!StateManager::IsState<Screen>() || !ScreenUI()) return;
        PopUpHandler::Instance()->CloseAllPopUps();
        engine::Deliberate::RenewAll(ScreenUI()->GetObject());
        ScreenUI()->Show();
    }

private:
    void Look() {
        if (T::IsUnlocked()) CheckStatus(false);
        ShowBadges();
        midnight_.Call(this, [this] { Wake(); });
    }
    // Who fights finds the next one when he comes back.
    void Wake() {
        const State::Type place = StateManager::CurrentMajorState();
        if (place == State::Map() || place == State::Hub()) Look();
    }

    EveryMidnight midnight_;
};

}  // namespace game
