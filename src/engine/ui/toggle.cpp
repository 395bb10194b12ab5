#include "engine/ui/toggle.h"

namespace engine {

void Toggle::SetIsOn(bool on) {
    if (on == is_on_) return;
    Turn(on, false);
    Changed.Raise(on);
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
    if (mark_) mark_->SetActive(is_on_);
}

void Toggle::SetMark(Ref<Object> mark) {
    mark_ = mark;
    Show();
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    if (group_) std::erase(group_->toggles_, this);
    group_ = group;
    if (!group_ || !IsActiveAndEnabled()) return;
    group_->toggles_.emplace_back(this);
    if (is_on_) group_->TurnOffOthers(this, true);
}

void Toggle::OnClick(const PointerEventData& event) {
    if (!IsInteractable()) return;
    if (is_on_ && group_ && !group_->AllowsNone()) return;
    SetIsOn(!is_on_);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    Show();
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

void ToggleGroup::TurnOffOthers(const Toggle* but, bool quietly) {
    const std::vector<Ref<Toggle>> toggles = toggles_;  // a listener may hide some
    for (const Ref<Toggle>& toggle : toggles) {
        if (!toggle || toggle == but) continue;
        if (quietly)
            toggle->SetQuietly(false);
        else
            toggle->SetIsOn(false);
    }
}

}  // namespace engine
