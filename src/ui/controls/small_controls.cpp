/*
 * Connects engine controls to events and to the pictures, layers and texts around them, mostly by
 * setting things up once at the start; only the clock text is refreshed in every update.
 */
#include "ui/controls/small_controls.h"

#include "online/clock/timer_manager.h"

namespace game {

REGISTER(CustomSlider, HeldButton, ClickableImage, DropdownLayerFixer, DropdownInactiveSpriteHelper, ShowTimeOnText,
         HighlightComponent)

void CustomSlider::OnDrag(const engine::PointerEventData& event) {
    Slider::OnDrag(event);
    OnDragEvent.Raise(event);
}

void CustomSlider::ShowState(State state) {
    Slider::ShowState(state);
    if (!Background) return;
    // Other states, such as a press, leave the background's colour as it was.
    if (state == State::Normal) Background->SetColor(NormalColor());
    if (state == State::Disabled) Background->SetColor(DisabledColor());
}

void ClickableImage::Awake() {
    if (clickableImage) clickableImage->SetAlphaThreshold(alphaThreshold);
}

void DropdownLayerFixer::Awake() {
    auto* canvas = Get<engine::Canvas>();
    if (!canvas) return;
    canvas->SetHasOwnOrder(true);
    canvas->SetSortingLayer(SortingLayerName);
    canvas->SetSortingOrder(SortingOrder);
}

void DropdownInactiveSpriteHelper::OnStart() {
    // HandleValueChanged() uses InactiveImage without a check, so it is subscribed only if the
    // image exists.
    if (!Toggle || !InactiveImage) return;
    Toggle->Changed.Add(this, &DropdownInactiveSpriteHelper::HandleValueChanged);
    if (SourceImage) InactiveImage->SetSprite(SourceImage->Sprite());
    // The event reports only later changes, so the state at the start must be applied by hand.
    HandleValueChanged(Toggle->IsOn());
}

void DropdownInactiveSpriteHelper::HandleValueChanged(bool on) {
    InactiveImage->GetObject()->SetActive(!on);
}

void ShowTimeOnText::Update() {
    if (text) text->SetContent(engine::FormatDate(engine::ToLocal(TimerManager::UtcNow()), engine::kDateAndTime));
}

}  // namespace game
