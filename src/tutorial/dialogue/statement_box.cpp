#include "tutorial/dialogue/statement_box.h"

#include "engine/core/clock.h"
#include "engine/ui/input.h"
#include "tutorial/dialogue/character.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

REGISTER(StatementBox, StatementBoxAnchored, StatementBoxContainer)

namespace {

void Mirror(engine::Object* object, StatementOrientation side) {
    if (object) object->SetLocalScale({side == StatementOrientation::Left ? -1.0f : 1.0f, 1, 1});
}

// Makes the box the last child of the boxes' anchor, so that it is drawn in front of the others.
void MoveToFront(engine::Object* box) {
    engine::Object* anchor = DialogueSystem::Instance()->DialogueBoxAnchor.Get();
    if (!anchor) return;
    box->SetParent(anchor, engine::Keep::Local);
    box->SetSiblingIndex(int(anchor->Children().size()));
}

}  // namespace

bool StatementBox::TakePlace(StatementOrientation value) {
    if (!TextComponent || DialogueSystem::IsNull()) return false;
    orientation_ = value;
    MoveToFront(GetObject());
    return true;
}

void StatementBox::SetOrientation(StatementOrientation value) {
    if (!TakePlace(value)) return;
    Mirror(GetObject(), value);
    Mirror(TextComponent->GetObject(), value);
    if (NameText) Mirror(NameText->GetObject(), value);
}

void StatementBoxAnchored::SetOrientation(StatementOrientation value) {
    if (TakePlace(value)) Mirror(OrientationFlipContent.Get(), value);
}

bool StatementBox::IsSaid() const {
    const int letters = TextComponent ? TextComponent->CharacterCount() : 0;
    return IsShown() && letters > 0 && TextComponent->MaxVisibleCharacters() >= letters;
}

void StatementBox::Update() {
    const double now = engine::Clock::RealNow();
    if (!engine::Input::IsPointerDown()) pressed_at_ = now;
    if (!IsSaid()) said_at_ = now;
}

// A tap so soon after the last letter wasn't meant for this statement: the player can't have read it yet. While the
// text is still being typed, a tap at most completes it.
void StatementBox::InputReceived() {
    const double shortest = engine::Input::double_tap_time;  // 0 if no person plays: then every tap is deliberate
    const bool is_too_soon = shortest > 0 && IsSaid() && pressed_at_ - said_at_ < shortest;
    if (!is_too_soon) InputReceivedEvent.Raise();
}

void StatementBox::SetAwaitsTap(bool awaits) {
    if (awaits && ButtonComponent) ButtonComponent->SetInteractable(true);
    if (MoreSign) MoreSign->SetActive(awaits);
}

void StatementBox::Shake() {
    if (AnimatorComponent) AnimatorComponent->Trigger("shake");
}

void StatementBox::SetShown(bool shown) {
    if (BackgroundImage) BackgroundImage->SetEnabled(shown);
    if (TextComponent) TextComponent->SetEnabled(shown);
    if (CharacterComponent && CharacterComponent->ImageComponent) CharacterComponent->ImageComponent->SetEnabled(shown);
    if (ButtonComponent) ButtonComponent->GetObject()->SetActive(shown);
    if (NameBG) NameBG->GetObject()->SetActive(shown);
    if (GradientBG) GradientBG->GetObject()->SetActive(shown);
}

void StatementBoxContainer::OnStart() {
    if (!DialogueSystem::IsNull()) MoveToFront(GetObject());
}

void StatementBoxContainer::SetShown(bool shown) {
    if (StatementBox) StatementBox->GetObject()->SetActive(shown);
}

}  // namespace game
