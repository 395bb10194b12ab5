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

// Where it lies in the pop-up when the panel has arrived, with room around it.
Rect ClearOfFinger::Place(const RectTransform& panel) const {
    constexpr float room = 104;  // more than the quarter of an inch within which taps belong together
    const Rect own = GetRect()->Area();
    Rect place{own.x - room, own.y - room, own.width + 2 * room, own.height + 2 * room};
    for (const Object* part = GetObject(); part != panel.GetObject()->Parent(); part = part->Parent()) {
        place.x += part->LocalPosition().x;
        place.y += part->LocalPosition().y;
    }
    return place;
}

// Where there are several above each other, the finger comes to lie above or below all of them.
void ClearOfFinger::AfterLayout() {
    if (std::exchange(has_looked_, true) || Input::double_tap_time <= 0 || !Input::IsAskedFor()) return;
    RectTransform* panel = Panel();
    if (!panel) return;
    const Vec2 finger = panel->Parent()->LocalPoint(Input::PointerPosition());
    if (!Place(*panel).Contains(finger)) return;
    float bottom = finger.y, top = finger.y;
    for (const ClearOfFinger* each : panel->GetObject()->GetAllInChildren<ClearOfFinger>()) {
        const Rect place = each->Place(*panel);
        if (finger.x < place.x || finger.x > place.x + place.width) continue;
        bottom = std::min(bottom, place.y);
        top = std::max(top, place.y + place.height);
    }
    const float up = finger.y - bottom, down = top - finger.y;
    const float above = panel->Parent()->Area().Top() - panel->GetObject()->LocalPosition().y - panel->Area().Top();
    moved_ = up <= down && up < above ? up : -down;
    panel->SetAnchoredPosition(panel->AnchoredPosition() + Vec2{0, moved_});
}

}  // namespace engine
