#pragma once
// The base class of pop-ups about a missing currency (NEC: not enough currency). They raise the events of PopUpHandler,
// which forget their subscribers when the pop-up closes. Leaving the screen closes the pop-up without an event.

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

    // A hidden pop-up may still be open, below another one. So hiding only resets it if PopUpHandler has closed it.
    void OnEnable() override { ShowCurrencies(is_open_); }
    void OnDisable() override {
        ShowCurrencies(false);
        if (!PopUpHandler::IsNull() && !PopUpHandler::Instance()->IsOpen(*this)) ResetAll();
    }

    void OnEnterState(State::All, State::Type previousState) override { ResetAll(); }
    void OnExitState(State::All, State::Type nextState) override { ResetAll(); }

protected:
    // Shows the currencies above the pop-up, so that the player sees what they have and what they get.
    void Begin() {
        is_open_ = true;
        if (SystemButtonHandler) SystemButtonHandler->SetEnabled(true);
        ShowCurrencies(true);
    }
    // Closes the pop-up before it raises the event, because a subscriber may open the next pop-up at once.
    void End(engine::Event<> PopUpHandler::* event) {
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
