#pragma once
// A message with one or two buttons. It isn't on the stack of pop-ups (frame/pop_up_handler.h), and hides none of them.
//
//   GenericPopupCanvas::Instance()->Show(Localise("LOC_MONSTERCOLLECTIONFULL_TITLE"), words, to_market, [] { ... });

#include <functional>

#include "core/base/listeners.h"
#include "engine/scene/fields.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

DESCRIBED_ENUM(eButtonColorType, Blue, Green, Yellow)

class GenericPopupCanvas final : public ListenerHandlerSingleton<GenericPopupCanvas, IStateHandler<State::All>> {
public:
    using Action = std::function<void()>;

    // The texts aren't localised here. The message begins to close before the button's callback runs, unless
    // `autoHideOnAction` is false.
    void Show(const std::string& heading, const std::string& msg, const std::string& actionButtonText, Action callback,
              eButtonColorType actionButtonColor = eButtonColorType::Yellow, bool autoHideOnAction = true);
    void Show(const std::string& heading, const std::string& msg, const std::string& actionButtonText,
              const std::string& confirmButtonText, Action actionCallback, Action confirmCallback,
              eButtonColorType actionButtonColor = eButtonColorType::Blue,
              eButtonColorType confirmButtonColor = eButtonColorType::Yellow, bool autoHideOnAction = true);
    void Hide();
    bool IsShown() const { return Root && Root->ActiveSelf(); }
    void OnCloseButtonPressed() { Hide(); }
    void Clear();  // removes the callbacks of the buttons
    void OnExitState(State::All, State::Type nextState) override;
    void SetActionButtonColor(eButtonColorType color) { Paint(ActionButton, ActionButtonText, color); }
    void SetConfirmButtonColor(eButtonColorType color) { Paint(ConfirmButton, ConfirmButtonText, color); }

    DESCRIBE(GenericPopupCanvas, base(engine::Component),
             fields(Root, Heading, Message, ActionButton, ConfirmButton, ActionButtonText, ConfirmButtonText,
                    BlueButtonSprite, GreenButtonSprite, YellowButtonSprite),
             method(OnCloseButtonPressed))

private:
    void Paint(const engine::Ref<engine::Button>& button, const engine::Ref<engine::Text>& label,
               eButtonColorType color);
    void Prepare(const engine::Ref<engine::Button>& button, const engine::Ref<engine::Text>& label,
                 const std::string& text, Action action, eButtonColorType color, bool hides);

    engine::Ref<engine::Object> Root;
    engine::Ref<engine::Text> Heading, Message, ActionButtonText, ConfirmButtonText;
    engine::Ref<engine::Button> ActionButton, ConfirmButton;
    engine::Sprite BlueButtonSprite, GreenButtonSprite, YellowButtonSprite;
};

}  // namespace game
