#pragma once
// The banner that reports how something went: bought, refused, full, on its way. It covers nothing, and goes by itself
// or with a tap on it. A new one replaces the one before.
//
//   InformationPopUp::ShowInfoPopUp("LOC_SIGN_IN_FAILED_HEADER", "LOC_SIGN_IN_FAILED_MSG", InformationType::Negative);
//
// Both texts are ids; what is no id is shown as it is.

#include "core/base/listeners.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "ui/popups/fading_message.h"

namespace game {

DESCRIBED_ENUM(InformationType, Positive, Neutral, Negative)

class InformationPopUp final : public ListenerHandlerSingleton<InformationPopUp, IStateHandler<State::All>>,
                               public FadingMessage {
public:
    InformationPopUp() : FadingMessage(*this, true) {}

    // Good news have a tick, unless told otherwise. -1: for the usual time. The offset is in units, upwards.
    static void ShowInfoPopUp(const std::string& title, const std::string& message, InformationType messageType,
                              bool showImage = true, float displaytime = -1, float yOffset = 0);
    void CloseOnTap() { Vanish(TapFadeOutTime); }

    void OnExitState(State::All, State::Type nextState) override { Hide(); }

    DESCRIBE(InformationPopUp, base(engine::Component), base(FadingMessage),
             fields(Title, Message, Tick, Banner, Root, TapFadeOutTime, PositiveColour, NeutralColour, NegativeColour),
             method(CloseOnTap))

private:
    void OnAwake() override;
    void SetKind(InformationType messageType, bool showImage);

    engine::Ref<engine::Text> Title, Message;
    engine::Ref<engine::Image> Tick, Banner;
    engine::Ref<engine::RectTransform> Root;
    float TapFadeOutTime = 0.08f;
    engine::Color PositiveColour, NeutralColour, NegativeColour;
    engine::Vec2 InitialRootPosition;
};

}  // namespace game
