#pragma once
// What the back button does if there is nothing left to close: it pauses or resumes a battle, ignores the player while
// a creature hatches, and otherwise asks whether to quit the game.

#include "engine/scene/reference.h"
#include "frame/system_button_event_handler_stack.h"

namespace game {

class ExitGamePopup final : public engine::Component {
public:
    void OpenPopup();
    void ClosePopup();
    void TogglePopup();
    void ExitGame();
    void Update() override;

    DESCRIBE(ExitGamePopup, base(engine::Component), fields(PopupRoot, SystemButtonHandler),
             method(OpenPopup, ClosePopup, TogglePopup, ExitGame))

private:
    engine::Ref<engine::Object> PopupRoot;
    engine::Ref<SystemButtonEventsHandler> SystemButtonHandler;
};

}  // namespace game
