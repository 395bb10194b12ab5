/*
 * Fills a single banner with texts, sound and colour, shows it for a time through FadingMessage
 * and lets it move into place. SetKind handles what depends on the type of message, Write the
 * texts.
 */
#include "ui/popups/information_pop_up.h"

#include "content/localisation/localise.h"
#include "engine/anim/motion.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(InformationPopUp)

namespace {

constexpr engine::Motion::Entrance kDrop{.from = {0, 60}, .seconds = 0.32f, .fade = 0.01f, .real_time = true};

struct Manner {
    SoundEvent sound;
    engine::Color colour;
};

void Write(const engine::Ref<engine::Text>& label, const std::string& text) {
    if (label) label->SetContent(LocaliseOr(text, text));
}

}  // namespace

void InformationPopUp::OnAwake() {
    // Later offsets are added to this stored position, not to the current one. Otherwise two
    // messages with an offset of 50 would stand at 50 and then at 100.
    if (Root) InitialRootPosition = Root->AnchoredPosition();
    Hide();
}

void InformationPopUp::ShowInfoPopUp(const std::string& title, const std::string& message, InformationType messageType,
                                     bool showImage, float displaytime, float yOffset) {
    InformationPopUp* self = Instance();
    if (!self) return;
    self->SetKind(messageType, showImage);
    Write(self->Title, title);
    Write(self->Message, message);
    self->Appear(displaytime == -1 ? self->DisplayTime : displaytime);
    if (!self->Root) return;
    self->Root->SetAnchoredPosition(self->InitialRootPosition + engine::Vec2{0, yOffset});
    engine::Motion::Arrive(self->Root, kDrop);
}

void InformationPopUp::SetKind(InformationType messageType, bool showImage) {
    // The rows follow the order of InformationType, whose value is the index. The table is built
    // on each call because the colours are fields of the object.
    const Manner kinds[] = {{SoundEvent::PopupInfoPositive, PositiveColour},
                            {SoundEvent::PopupInfoNeutral, NeutralColour},
                            {SoundEvent::PopupInfoNegative, NegativeColour}};
    if (size_t(messageType) >= std::size(kinds)) return;
    ZXAudioManager::PlayOneShot(kinds[size_t(messageType)].sound);
    // Set both ways, so that a neutral message switches off the tick left by a positive one.
    if (Tick) Tick->GetObject()->SetActive(messageType == InformationType::Positive && showImage);
    if (Banner) Banner->SetColor(kinds[size_t(messageType)].colour);
}

}  // namespace game
