#pragma once
// The back button, Escape on a desk: it closes what was opened last. Whatever it can close carries a handler, which
// listens while its object is shown:
//
//   "SystemButtonEventsHandler": "Popup.Close"
//   popup->SystemButtonHandler->BackButtonPressed.Add(this, &Shop::OnPurchaseCancelled);

#include "core/base/singleton.h"
#include "engine/ui/control_event.h"

namespace game {

class SystemButtonEventsHandler final : public engine::Component {
public:
    engine::ControlEvent<> BackButtonPressed;

    void OnEnable() override;
    void OnDisable() override;
    void OnFocus(bool focused) override;
    // For a tap beside a pop-up, but not for the second one of whoever opened it in a hurry, nor for a click that only
    // brings the game's window back: a fight has paused meanwhile.
    void GoBack() const;

    DESCRIBE(SystemButtonEventsHandler, base(engine::Component), stored(BackButtonPressed, "pressed"), method(GoBack))

private:
    double came_back_at_ = -1e9;
};

class SystemButtonEventHandlerStack final : public MonoSingleton<SystemButtonEventHandlerStack> {
public:
    std::vector<engine::Ref<SystemButtonEventsHandler>> ButtonStack;  // the last one gets the next press
    bool SystemButtonEnabled = false;                                 // from the end of the first loading screen on

    void Update() override;

    // Whether keys are for somebody who talks. A lesson that only waits doesn't: whoever may touch anything closes and
    // leaves things in this way, too.
    static bool HasDialogueTheWord();

    DESCRIBE(SystemButtonEventHandlerStack)

private:
    void GoBack();
    SystemButtonEventsHandler* Top() const;
};

}  // namespace game
