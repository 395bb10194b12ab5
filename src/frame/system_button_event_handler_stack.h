#pragma once
// The back button (Escape on a desktop computer) closes what was opened last. Screens and pop-ups have a handler for
// it, which is active while its object is shown:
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
    // Called for a tap beside a pop-up. Ignores a hasty second tap while the pop-up is still opening, and a click that
    // only brings the game's window to the front: losing the focus has paused the battle, and the click would resume
    // it.
    void GoBack() const;

    DESCRIBE(SystemButtonEventsHandler, base(engine::Component), stored(BackButtonPressed, "pressed"), method(GoBack))

private:
    double came_back_at_ = -1e9;
};

class SystemButtonEventHandlerStack final : public MonoSingleton<SystemButtonEventHandlerStack> {
public:
    std::vector<engine::Ref<SystemButtonEventsHandler>> ButtonStack;  // in the order in which they were enabled
    bool SystemButtonEnabled = false;                                 // true once the game's loading screen has ended

    void Update() override;

    // Returns whether keys belong to a dialogue. A lesson that only waits for the player doesn't count: a player who
    // may tap anything must also be able to close and leave things with the keys.
    static bool DoesDialogueTakeKeys();

    DESCRIBE(SystemButtonEventHandlerStack)

private:
    void GoBack();
    SystemButtonEventsHandler* Top() const;
};

}  // namespace game
