#include "ui/scroll/scroll_rect_menu.h"

#include "engine/base/number.h"
#include "engine/core/clock.h"
#include "engine/ui/gesture.h"
#include "engine/ui/layout.h"

using engine::Vec2;

namespace game {

REGISTER(ScrollRectMenu)

namespace {

constexpr float kSideways = 0.3f;                // a swipe is sideways if y makes up less than this share of its length
constexpr float kArrivalDistanceSquared = 0.1f;  // square units

}  // namespace

void ScrollRectMenu::Awake() {
    ScrollView::Awake();
    scaledPanelWidth = masterPanelWidth;
    if (Content()) referencePosition = Content()->AnchoredPosition().x;
}

void ScrollRectMenu::Initialise() {
    horizontalDragCounter = horizontalDragThreshold;
    if (!layoutGroup) return;
    numPanels = 0;
    for (const engine::Object* panel : layoutGroup->GetObject()->Children())
        numPanels += panel->Get<engine::LayoutElement>() != nullptr;
    engine::Gestures::Swiped().RemoveAll(this);
    engine::Gestures::Swiped().Add(this, &ScrollRectMenu::HandleSwipe);
}

void ScrollRectMenu::HandleSwipe(Vec2 way) {
    const float length = Length(way);
    if (length <= 0 || std::abs(way.y) / length >= kSideways) return;
    currentIndex += way.x / length > kSideways ? -1 : 1;
    MoveToPanel(currentIndex, false);
}

float ScrollRectMenu::GetScaleFactor() const {
    return layoutGroup ? Length(layoutGroup->GetObject()->WorldMatrix().Direction({1, 0, 0})) : 1;
}

// ---- Moving ----

void ScrollRectMenu::MoveToPanel(int panelIndex, bool isMoveImmediate) {
    if (MovingToPanel || !Content()) return;
    currentIndex = std::clamp(panelIndex, 0, std::max(numPanels - 1, 0));
    if (panelIndexDelegate) panelIndexDelegate(panelIndex);
    const Vec2 target = {referencePosition - contentOffset - scaledPanelWidth * float(currentIndex),
                         Content()->AnchoredPosition().y};
    if (isMoveImmediate || !IsActiveAndEnabled()) return Content()->SetAnchoredPosition(target);
    MovingToPanel = true;
    co.Stop();
    co = Start(Move(target));
}

engine::Routine ScrollRectMenu::Move(Vec2 target) {
    for (;;) {
        co_await engine::EndOfFrame();
        const Vec2 place = Content()->AnchoredPosition(), way = target - place;
        if (Dot(way, way) <= kArrivalDistanceSquared) break;
        Content()->SetAnchoredPosition(
            engine::SmoothDamp(place, target, CurrentLimitPosition, PanelMoveTime, engine::Clock::Delta()));
    }
    MovingToPanel = false;
}

int ScrollRectMenu::RefreshCurrentPanelId() {
    const float place = Content() ? referencePosition - contentOffset - Content()->AnchoredPosition().x : 0;
    currentIndex = std::clamp(engine::RoundToInt(place / scaledPanelWidth), 0, std::max(numPanels - 1, 0));
    return currentIndex;
}

// Hiding the menu also ends a move.
void ScrollRectMenu::OnDisable() {
    ScrollView::OnDisable();
    MovingToPanel = isDragging = false;
}

// ---- Drags ----

void ScrollRectMenu::OnBeginDrag(const engine::PointerEventData& event) {
    if (disableTouchScrolling) return;
    isDragging = horizontalDragThreshold == 0;
    if (isDragging)
        ScrollView::OnBeginDrag(event);
    else
        horizontalDragCounter = event.delta.x;
}

void ScrollRectMenu::OnDrag(const engine::PointerEventData& event) {
    if (disableTouchScrolling) return;
    horizontalDragCounter += event.delta.x;
    if (isDragging) return ScrollView::OnDrag(event);
    if (std::abs(horizontalDragCounter) < horizontalDragThreshold) return;
    isDragging = true;
    ScrollView::OnBeginDrag(event);
}

void ScrollRectMenu::OnEndDrag(const engine::PointerEventData& event) {
    if (disableTouchScrolling) return;
    if (isDragging) ScrollView::OnEndDrag(event);
    isDragging = false;
    CurrentLimitPosition = Velocity() * GetScaleFactor();
    SetVelocity({});
    RefreshCurrentPanelId();
    MoveToPanel(currentIndex, false);
}

}  // namespace game
