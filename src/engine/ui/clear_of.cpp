#include "engine/ui/clear_of.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/deliberate.h"
#include "engine/ui/input.h"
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
    const float half = std::abs(middle(*other) - middle(*GetRect())) - other->Size().x / 2 - gap;
    if (GetRect()->Size().x > 2 * half) GetRect()->SetSize(axis, std::max(2 * half, 0.0f));
}

RectTransform* ClearOfFinger::Panel() const {
    for (const Object* part = GetObject(); part && part->Parent(); part = part->Parent())
        if (part->Parent()->Get<Popup>()) return RectTransform::Of(part);
    return nullptr;
}

void ClearOfFinger::OnDisable() {
    UiComponent::OnDisable();
    RectTransform* panel = Panel();
    if (panel && moved_ != 0) panel->SetAnchoredPosition(panel->AnchoredPosition() - Vec2{0, moved_});
    moved_ = 0;
    has_looked_ = false;
}

// As it will lie when the panel has arrived.
void ClearOfFinger::AfterLayout() {
    if (std::exchange(has_looked_, true) || Input::double_tap_time <= 0 || !Input::IsAskedFor()) return;
    RectTransform* panel = Panel();
    if (!panel) return;
    constexpr float gap = 104;  // more than the quarter of an inch within which taps belong together
    const Rect own = GetRect()->Area();
    Rect area{own.x - gap, own.y - gap, own.width + 2 * gap, own.height + 2 * gap};
    for (const Object* part = GetObject(); part != panel->GetObject()->Parent(); part = part->Parent()) {
        area.x += part->LocalPosition().x;
        area.y += part->LocalPosition().y;
    }
    const Vec2 finger = panel->Parent()->LocalPoint(Input::PointerPosition());
    if (!area.Contains(finger)) return;
    const float up = finger.y - area.y, down = area.y + area.height - finger.y;
    moved_ = up <= down ? up : -down;
    panel->SetAnchoredPosition(panel->AnchoredPosition() + Vec2{0, moved_});
}

}  // namespace engine
