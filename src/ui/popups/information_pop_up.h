#pragma once
// The banner that reports how something went: bought, refused, full, on its way. It doesn't block the screen, and
// disappears by itself or when tapped. A new message replaces the previous one.
//
//   InformationPopUp::ShowInfoPopUp("LOC_SIGN_IN_FAILED_HEADER", "LOC_SIGN_IN_FAILED_MSG", InformationType::Negative);
//
// Each of the two texts is an id, or the text itself.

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

    // `showImage` gives positive messages a tick. `displaytime` is in seconds; -1: DisplayTime.
    // `yOffset` is in units, upwards.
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
