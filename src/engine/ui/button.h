#pragma once
// A button: raises Clicked when it is tapped.
//
//   button->Clicked.Add(this, &Panel::OnPlay);

#include "engine/ui/control.h"

namespace engine {

class Button : public Control, public IClickHandler {
public:
    ControlEvent<> Clicked;
    void Click() { Clicked.Raise(); }  // for code; works even if the button is disabled

    void OnClick(const PointerEventData& event) override {
        if (IsInteractable()) Click();
    }

private:
    DESCRIBE(Button, base(Control), stored(Clicked, "clicked"), method(Click))
};

}  // namespace engine
