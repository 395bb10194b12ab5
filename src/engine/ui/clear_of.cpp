/*
 * Caps an element's width so that it ends before a sibling, and asks a pop-up to avoid the finger
 * once per enabling, after layout.
 */
#include "engine/ui/clear_of.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/popup.h"

namespace engine {

void ClearOf::SetOther(Object* other) {
    other_ = other;
    MarkForLayout();
}

void ClearOf::ArrangeSelf(Axis axis) {
    const RectTransform* other = RectTransform::Of(other_);
    if (axis != Axis::Horizontal || !other || !other_->ActiveInHierarchy()) return;
    constexpr float gap = 20;
    const auto middle = [](const RectTransform& rect) {
        return rect.GetObject()->LocalPosition().x + rect.Area().x + rect.Size().x / 2;
    };
    // The room on one side of the own middle: with middles 400 apart and a button 80 wide, 400 -
    // 40 - 20 = 340 are left, which allows a width of 680.
    const float half = std::abs(middle(*other) - middle(*GetRect())) - other->Size().x / 2 - gap;
    if (GetRect()->Size().x > 2 * half) GetRect()->SetSize(axis, std::max(2 * half, 0.0f));
}

void ClearOfFinger::OnDisable() {
    UiComponent::OnDisable();
    has_asked_ = false;
}

void ClearOfFinger::AfterLayout() {
    if (std::exchange(has_asked_, true)) return;
    if (Popup* popup = GetObject()->GetInParents<Popup>()) popup->AvoidFinger();
}

}  // namespace engine
