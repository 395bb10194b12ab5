#pragma once
// What the pop-ups about a missing currency have in common. They report through the events of the PopUpHandler; a
// subscription lasts for one showing. Leaving the screen closes them without a word.

#include <utility>

#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "frame/system_button_event_handler_stack.h"

namespace game {

template <class... Handlers>
class NECPopup : public ListenerHandlerComponent<Handlers..., IStateHandler<State::All>> {
public:
    void OnCancel() { End(&PopUpHandler::OnCancelEvent); }
    void ResetAll() {
        if (!std::exchange(is_open_, false)) return;
        ClearEvents();
        ShowCurrencies(false);
        PopUpHandler::Instance()->RemovePopUp(*this);
    }
    virtual void ClearEvents() {
        PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.Clear();
        PopUpHandler::Instance()->OnCancelEvent.Clear();
    }

    // Another one can cover it for a while, or somebody closes it without a word.
    void OnEnable() override { ShowCurrencies(is_open_); }
    void OnDisable() override {
        ShowCurrencies(false);
        if (!PopUpHandler::IsNull() && !PopUpHandler::Instance()->IsOpen(*this)) ResetAll();
    }

    void OnEnterState(State::All, State::Type previousState) override { ResetAll(); }
    void OnExitState(State::All, State::Type nextState) override { ResetAll(); }

protected:
    // The currencies show above it: the player sees what he has, and what comes.
    void Begin() {
        is_open_ = true;
        if (SystemButtonHandler) SystemButtonHandler->SetEnabled(true);
        ShowCurrencies(true);
    }
    // Closes first: who hears of it may open the next pop-up at once.
    void End(engine::Event<> PopUpHandler::*event) {
        if (!is_open_) return;
        const engine::Event<> subscribers = PopUpHandler::Instance()->*event;
        ResetAll();
        subscribers.Raise();
    }

    engine::Ref<SystemButtonEventsHandler> SystemButtonHandler;

private:
    void ShowCurrencies(bool above_all) {
        if (!NavBarView::IsNull()) NavBarView::Instance()->CurrencyBarOverlayUI(above_all, this);
    }

    bool is_open_ = false;
};

}  // namespace game
