#pragma once
// A short message that fades in and out again. A button shows one when tapped: "HintComponent": { "MessageKey": ... }.

#include "core/base/listeners.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "ui/popups/fading_message.h"

namespace game {

class Hint final : public ListenerHandlerSingleton<Hint, IStateHandler<State::All>>, public FadingMessage {
public:
    Hint() : FadingMessage(*this, false) {}

    static void Show(const std::string& message);  // a text id, or the text itself

    void OnExitState(State::All, State::Type nextState) override { Hide(); }

    DESCRIBE(Hint, base(engine::Component), base(FadingMessage), fields(Message, MaxWidth))

private:
    void OnAwake() override { Hide(); }

    engine::Ref<engine::Text> Message;
    float MaxWidth = 880;  // units; longer messages are wrapped
};

class HintComponent final : public engine::Component {
public:
    std::string MessageKey;

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(HintComponent, base(engine::Component), fields(MessageKey))

private:
    void HandleClick() { Hint::Show(MessageKey); }

    engine::Ref<engine::Button> Button;
};

}  // namespace game
