/*
 * Switches toggles, slides their knobs and keeps at most one toggle of a group on. A change first
 * sets the toggle's own state, then turns the others off, then raises Changed, and last lets the
 * group raise Chosen. Active toggles enter themselves in their group's list and leave it when
 * disabled, so hidden ones take no part in the choice.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/ui/deliberate.h"

namespace engine {

void Toggle::SetIsOn(bool on) {
    if (on == is_on_) return;
    Turn(on, false);
    // A listener to Changed may move this toggle to another group; the group in which the change
    // happened is the one to tell.
    const Ref<ToggleGroup> group = group_;
    Changed.Raise(on);
    // A toggle that goes off because another went on stays silent here, as On() already finds the
    // other. If the choice moves from 0 to 2, the group thus tells 2 once, without a -1 in
    // between.
    if (group && (on || !group->On())) group->Tell();
}

void Toggle::SetQuietly(bool on) {
    Turn(on, true);
}

void Toggle::Turn(bool on, bool quietly) {
    is_on_ = on;
    Show();
    if (on && group_ && IsActiveAndEnabled()) group_->TurnOffOthers(this, quietly);
}

void Toggle::Show() {
    ShowCaption();
    if (knob_) return PlaceKnob();
    if (mark_) mark_->SetActive(is_on_);
}

void Toggle::SetKnob(Ref<RectTransform> knob) {
    knob_ = knob;
    Show();
}

void Toggle::PlaceKnob() {
    // In a rectangle of 80 x 40, half is 0.25, so the knob's anchor runs from 0.25 to 0.75.
    // Without a width it stays in the middle.
    const float way = Apply(Ease::InOut, slid_), room = GetRect()->Size().x;
    // The knob keeps the same distance from the ends as from the upper and lower edge.
    const float half = room > 0 ? GetRect()->Size().y / room / 2 : 0.5f;
    const float x = Lerp(half, 1 - half, way);
    knob_->SetAnchors({x, 0.5f}, {x, 0.5f});
    if (!mark_) return;
    // Stays active while the knob slides back, so that the fade-out can be seen.
    mark_->SetActive(way > 0);
    Motion::SetFade(mark_, way);
}

void Toggle::Update() {
    Control::Update();
    const float goal = is_on_ ? 1 : 0;
    if (!knob_ || slid_ == goal) return;
    constexpr float kSlideSeconds = 0.16f;
    const float step = Clock::RealDelta() / kSlideSeconds;
    // The limits make slid_ end at exactly 0 or 1, which the comparison with goal above needs in
    // order to stop.
    slid_ = is_on_ ? std::min(slid_ + step, 1.0f) : std::max(slid_ - step, 0.0f);
    PlaceKnob();
}

void Toggle::SetMark(Ref<Object> mark) {
    mark_ = mark;
    Show();
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    // Removing it first keeps the list free of duplicates when OnEnable passes the group that is
    // already set. An inactive toggle only remembers its group and enters the list in OnEnable.
    if (group_) std::erase(group_->toggles_, this);
    group_ = group;
    if (!group_ || !IsActiveAndEnabled()) return;
    group_->toggles_.emplace_back(this);
    if (!is_on_) return;
    group_->TurnOffOthers(this, true);
    group_->Tell();
}

void Toggle::OnClick(const PointerEventData& event) {
    if (!IsInteractable() || Input::IsDoubleTap()) return;
    if (is_on_ && group_ && !group_->AllowsNone()) return;
    SetIsOn(!is_on_);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    // The knob starts at its end, so nothing slides when the toggle appears.
    slid_ = is_on_ ? 1 : 0;
    Show();
    if (!group_ && GetObject()->Parent()) group_ = GetObject()->Parent()->Get<ToggleGroup>();
    if (group_) SetGroup(group_);
}

void Toggle::OnDisable() {
    Control::OnDisable();
    if (group_) std::erase(group_->toggles_, this);
}

Toggle* ToggleGroup::On() const {
    for (const Ref<Toggle>& toggle : toggles_)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

namespace {

// Returns the toggle's position among those with the same parent.
int PositionOf(const Toggle& toggle) {
    int position = 0;
    const Object* parent = toggle.GetObject()->Parent();
    if (!parent) return 0;
    for (const Object* sibling : parent->Children()) {
        if (sibling == toggle.GetObject()) break;
        // Siblings without a Toggle don't count: after a label and one other toggle, the position
        // is 1.
        position += sibling->Get<Toggle>() != nullptr;
    }
    return position;
}

}  // namespace

int ToggleGroup::Choice() const {
    const Toggle* on = On();
    return on ? PositionOf(*on) : -1;
}

Toggle* ToggleGroup::At(int position) const {
    for (const Ref<Toggle>& toggle : toggles_)
        if (toggle && PositionOf(*toggle) == position) return toggle;
    return nullptr;
}

void ToggleGroup::Choose(int position) {
    if (Toggle* toggle = At(position)) toggle->SetIsOn(true);
}

void ToggleGroup::ChooseQuietly(int position) {
    if (Toggle* toggle = At(position)) toggle->SetQuietly(true);
    // Counts the choice as told, so that a later Tell() raises Chosen only for a different one.
    told_ = Choice();
}

void ToggleGroup::Tell() {
    const int choice = Choice();
    // told_ is set before the listeners run, so a listener that leads back here with the same
    // choice doesn't raise the event again.
    if (choice != told_) Chosen.Raise(told_ = choice);
}

void ToggleGroup::TurnOffOthers(const Toggle* except, bool quietly) {
    const std::vector<Ref<Toggle>> toggles = toggles_;  // a copy, because a listener may hide some
    for (const Ref<Toggle>& toggle : toggles) {
        if (!toggle || toggle == except) continue;
        if (quietly)
            toggle->SetQuietly(false);
        else
            toggle->SetIsOn(false);
    }
}

}  // namespace engine
