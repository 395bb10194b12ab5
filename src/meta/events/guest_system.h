#pragma once
// Base class of the systems for seasonal and challenge events, in which a guest visits the player. They check for a new
// guest whenever the player opens the map or the town. They also show the guest's screen.

#include "content/catalogue/content_layer.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/layer/stash.h"
#include "navigation/state_handlers.h"
#include "navigation/state_root_component.h"

namespace game {

template <class T, class Screen, class UI, class... Messages>
class GuestSystem
    : public ListenerHandlerSingleton<T, IMessageHandler<Messages, MsgSender::Server>..., IStateHandler<State::Map>,
                                      IStateHandler<State::Hub>, IStateHandler<Screen>, IStateDataHandler<Screen>,
                                      IMajorStateTransitionHandler<State::Map>,
                                      IMajorStateTransitionHandler<State::Hub>> {
public:
    bool IsInitialised = false;  // the current event is known

    engine::Routine Setup() { co_return; }
    engine::Routine LoadData() {
        co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
        CheckStatus(true);
        StashClaimed.Add(this, [this] { OnPresents(); });
        IsInitialised = true;
    }

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(Screen) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { CheckForGuest(); }
    void OnEnterState(State::Hub, State::Type previousState) override { CheckForGuest(); }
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
    virtual engine::Ref<UI>& ScreenUI() = 0;  // null unless the screen is loaded
    virtual void CheckStatus(bool fromLoad) = 0;
    virtual void ShowBadges() const = 0;
    virtual void OnArrival() {}  // the player opens the guest's screen
    virtual void OnLeaving() {}
    virtual void OnPresents() {}  // the player has claimed rewards, which may be tokens for the guest

private:
    void CheckForGuest() {
        if (T::IsUnlocked()) CheckStatus(false);
        ShowBadges();
    }
};

}  // namespace game
