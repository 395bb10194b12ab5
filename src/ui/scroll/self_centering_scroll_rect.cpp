#include "ui/scroll/self_centering_scroll_rect.h"

#include <cmath>

#include "engine/base/number.h"
#include "engine/core/clock.h"
#include "engine/ui/layout.h"
#include "ui/scroll/scroll_content.h"

using engine::Along;
using engine::RoundToInt;
using engine::SizeFitter;
using engine::Vec2;

namespace game {

REGISTER(SelfCenteringScrollRect)

namespace {

// Each step of the mouse wheel turns a page. Otherwise, the scroll view would stop between two pages.
class PageWheel final : public engine::Component, public engine::IScrollHandler {
public:
    void OnScroll(const engine::PointerEventData& event) override {
        Get<engine::ScrollView>()->StopMovement();
        const float steps = event.scroll.x != 0 ? event.scroll.x : -event.scroll.y;
        if (steps != 0) Get<SelfCenteringScrollRect>()->ScrollBy(steps > 0 ? 1 : -1);
    }
};

template <class T>
T* GetOrAdd(engine::Object* object) {
    T* present = object->Get<T>();
    return present ? present : object->Add<T>();
}

}  // namespace

void SelfCenteringScrollRect::Setup() {
    scroll_ = Get<engine::ScrollView>();
    if (!scroll_ || !scroll_->Content()) return;
    contentTransform = scroll_->Content();
    engine::Object* content = contentTransform->GetObject();
    GridLayout = content->Get<engine::GridLayoutGroup>();
    if (!GridLayout) return Destroy();

    // Setup() may be called again to repeat the measurements, but must add its listeners only once.
    scroll_->Changed.Remove(this, &SelfCenteringScrollRect::HandleValueChanged);
    scroll_->Changed.Add(this, &SelfCenteringScrollRect::HandleValueChanged);
    if (CenterOnTap) {
        auto* taps = GetOrAdd<ScrollContentClickHandler>(content);
        taps->ClickEvent.RemoveAll(this);
        taps->ClickEvent.Add(this, &SelfCenteringScrollRect::HandleTap);
    }
    auto* changes = GetOrAdd<HierarchyChangeNotifier>(content);
    changes->ChildModifiedEvent.RemoveAll(this);
    changes->ChildModifiedEvent.Add(this, &SelfCenteringScrollRect::HandleContentCount);
    GetOrAdd<PageWheel>(GetObject());

    IsVerticalScrollRect = scroll_->Vertical();
    auto* fitter = GetOrAdd<SizeFitter>(content);
    const Vec2 low = contentTransform->AnchorMin(), pivot = contentTransform->Pivot();
    if (IsVerticalScrollRect) {
        contentTransform->SetAnchors({low.x, 1}, {contentTransform->AnchorMax().x, 1});
        contentTransform->SetPivot({pivot.x, 1});
    } else {
        contentTransform->SetAnchors({0, low.y}, {0, contentTransform->AnchorMax().y});
        contentTransform->SetPivot({0, pivot.y});
    }
    fitter->SetVertical(IsVerticalScrollRect ? SizeFitter::Fit::Min : SizeFitter::Fit::Free);
    fitter->SetHorizontal(IsVerticalScrollRect ? SizeFitter::Fit::Free : SizeFitter::Fit::Min);
    ContentCellSize = Along(GridLayout->CellSize(), ScrollAxis()) + Along(GridLayout->Spacing(), ScrollAxis());
    VisibleCells = CellsInView();

    const engine::Ref<engine::Scrollbar> along =
        IsVerticalScrollRect ? scroll_->VerticalBar() : scroll_->HorizontalBar();
    const engine::Ref<engine::Scrollbar> across =
        IsVerticalScrollRect ? scroll_->HorizontalBar() : scroll_->VerticalBar();
    if (along) along->SetInteractable(false);
    if (across) across->SetEnabled(false);
    Start(MeasureLater());
}

// ---- Measures ----

float SelfCenteringScrollRect::Position() const {
    return Along(contentTransform->AnchoredPosition(), ScrollAxis());
}

void SelfCenteringScrollRect::SetPosition(float position) {
    Vec2 place = contentTransform->AnchoredPosition();
    Along(place, ScrollAxis()) = position;
    contentTransform->SetAnchoredPosition(place);
}

void SelfCenteringScrollRect::ResetOffset() {
    if (contentTransform) contentTransform->SetAnchoredPosition({0, contentTransform->AnchoredPosition().y});
}

int SelfCenteringScrollRect::CellsInView() const {
    return ContentCellSize > 0 ? RoundToInt(Along(scroll_->Viewport()->Size(), ScrollAxis()) / ContentCellSize) : 0;
}

int SelfCenteringScrollRect::LastStop() const {
    return engine::ToInt(ScrollBounds);
}

engine::Routine SelfCenteringScrollRect::MeasureLater() {
    co_await engine::NextFrame();
    VisibleCells = CellsInView();
    HandleContentCount();
}

void SelfCenteringScrollRect::HandleContentCount() {
    if (IsActiveAndEnabled()) Start(MeasureBounds());
}

engine::Routine SelfCenteringScrollRect::MeasureBounds() {
    co_await engine::NextFrame();
    MeasureBoundsNow();
}

void SelfCenteringScrollRect::MeasureBoundsNow() {
    const float content = Along(contentTransform->Size(), ScrollAxis());
    ScrollBounds = std::max(content - Along(GetRect()->Size(), ScrollAxis()), 0.0f);
}

bool SelfCenteringScrollRect::IsOutOfBounds() const {
    if (!contentTransform) return false;
    const float offset = IsVerticalScrollRect ? Position() : -Position();
    // The scroll view doesn't spring back to its end exactly.
    return offset < -0.1f || offset > ScrollBounds + 0.1f;
}

// ---- The current element ----

int SelfCenteringScrollRect::ChildCount() const {
    return contentTransform ? int(contentTransform->GetObject()->Children().size()) : 0;
}

void SelfCenteringScrollRect::SetChildIndex(int index) {
    if (index == CI) return;
    CI = index;
    OnChildIndexChanged.Raise(index);
}

void SelfCenteringScrollRect::HandleValueChanged(Vec2 position) {
    OnScroll.Raise(position);
    if (!IsBeingDragged) {
        const float speed = Length(scroll_->Velocity());
        const bool slows_down = speed < PreviousSpeed && !IsOutOfBounds();
        PreviousSpeed = speed;
        if (slows_down && speed <= SpeedThreshold && !snap_ && UseAutoCentering)
            BeginScrollingToTarget(Position(), false, false);
    }
    constexpr float kRoundingTolerance = 0.0001f;
    if (position.x < -kRoundingTolerance)
        SetChildIndex(0);
    else if (position.x > 1 + kRoundingTolerance && ChildCount() > 0)
        SetChildIndex(ChildCount() - 1);
}

// ---- Stopping points ----

int SelfCenteringScrollRect::GetClosestStoppingPoint(float startingPoint, bool alwaysUsePrevious,
                                                     bool scrollToCentre) const {
    if (!contentTransform || ContentCellSize <= 0) return 0;
    const float cell = ContentCellSize, forward = IsVerticalScrollRect ? cell : -cell;
    int previous = RoundToInt(cell * engine::Round(startingPoint / cell));
    if (scrollToCentre) {
        const int half = RoundToInt(cell * float(VisibleCells / 2));
        previous += IsVerticalScrollRect ? half : -half;
    }
    if (alwaysUsePrevious) return previous;
    const int next = RoundToInt(float(previous) + forward);

    const float tolerance = cell - cell / ScrollTolerance, position = Position();
    const Vec2 velocity = scroll_->Velocity();
    const bool moves_on = IsVerticalScrollRect ? velocity.y > 0 : velocity.x < 0;
    if (moves_on) return std::abs(position - float(next)) < tolerance ? next : previous;
    return std::abs(position - float(previous)) < tolerance ? previous : next;
}

void SelfCenteringScrollRect::BeginScrollingToTarget(float startingPoint, bool usePreviousStoppingPos,
                                                     bool scrollToCentre) {
    if (!contentTransform || ContentCellSize <= 0) return;
    const int stop = GetClosestStoppingPoint(startingPoint, usePreviousStoppingPos, scrollToCentre);
    // The first elements can't come to the centre: there is nothing before them.
    const int offset = scrollToCentre ? std::max(stop, 0) : std::abs(stop);
    SetChildIndex(RoundToInt(float(offset) / ContentCellSize));
    SlideTo(offset);
}

void SelfCenteringScrollRect::ScrollToIndex(int index) {
    if (contentTransform) SlideTo(RoundToInt(ContentCellSize * float(index)));
}

void SelfCenteringScrollRect::ScrollBy(int elements) {
    const int target = std::clamp(CI + elements, 0, std::max(ChildCount() - 1, 0));
    if (target == CI || !scroll_->IsActiveAndEnabled()) return;
    SetChildIndex(target);
    ScrollToIndex(target);
}

void SelfCenteringScrollRect::ScrollToElement(int elementIndex, bool instant) {
    if (!GridLayout || elementIndex < 0 || elementIndex >= ChildCount()) return;
    StopSnap();
    const auto* element = engine::RectTransform::Of(GridLayout->GetObject()->Children()[size_t(elementIndex)]);
    if (!element) return;
    engine::Layout::Update();
    MeasureBoundsNow();
    // The distance from the beginning of the content to the beginning of the element.
    const Vec2 place = element->GetObject()->LocalPosition().XY();
    const engine::Rect area = element->Area();
    const float begin = std::abs(IsVerticalScrollRect ? place.y + area.Top() : place.x + area.x);
    const bool to_centre = !IsVerticalScrollRect;
    if (!instant) return BeginScrollingToTarget(begin, true, to_centre);
    const int offset = std::clamp(GetClosestStoppingPoint(begin, true, to_centre), 0, LastStop());
    scroll_->StopMovement();  // it may still be springing back from beyond its end
    SetPosition(float(IsVerticalScrollRect ? offset : -offset));
    SetChildIndex(RoundToInt(float(offset) / ContentCellSize));
}

void SelfCenteringScrollRect::HandleTap(const ClickEventArgs& args) {
    if (ContentCellSize <= 0) return;
    StopSnap();
    const float tapped = Along(args.ClickPos, ScrollAxis());
    const float begin = std::floor(tapped / ContentCellSize) * ContentCellSize;  // where the tapped cell begins
    BeginScrollingToTarget(begin, true, !IsVerticalScrollRect);
}

// ---- Scrolling ----

void SelfCenteringScrollRect::SlideTo(int offset) {
    StopSnap();
    const int target = std::clamp(offset, 0, LastStop());
    LerpStartPos = Position();
    LerpTarget = float(IsVerticalScrollRect ? target : -target);
    LerpTimeRemaining = LerpDuration;
    scroll_->StopMovement();
    scroll_->SetInertia(false);
    if (IsActiveAndEnabled()) snap_ = Start(Snap());
}

engine::Routine SelfCenteringScrollRect::Snap() {
    while (LerpTimeRemaining >= 0) {
        LerpTimeRemaining -= engine::Clock::Delta();
        const float way = LerpDuration > 0 ? std::clamp(1 - LerpTimeRemaining / LerpDuration, 0.0f, 1.0f) : 1;
        SetPosition(engine::LerpUnclamped(LerpStartPos, LerpTarget, engine::Apply(LerpEase, way)));
        if (way >= 1) break;
        co_await engine::NextFrame();
    }
    scroll_->SetInertia(true);
}

void SelfCenteringScrollRect::StopSnap() {
    snap_.Stop();
    if (scroll_) scroll_->SetInertia(true);
}

// ---- Drags ----

bool SelfCenteringScrollRect::InternalOnBeginDrag(const engine::PointerEventData&) {
    StopSnap();
    IsBeingDragged = true;
    return true;
}

bool SelfCenteringScrollRect::InternalOnEndDrag(const engine::PointerEventData&) {
    if (!contentTransform || IsOutOfBounds()) return false;
    const Vec2 velocity = scroll_->Velocity();
    const float speed = Length(velocity);
    IsBeingDragged = false;
    if (SwipeThreshold > 0 && speed >= SwipeThreshold) {
        const int target = std::clamp(CI + (velocity.x < 0 ? 1 : -1), 0, ChildCount());
        if (target != ChildCount()) {
            SetChildIndex(target);
            ScrollToIndex(target);
            return true;
        }
    }
    if (speed <= SpeedThreshold && !snap_ && UseAutoCentering) BeginScrollingToTarget(Position(), false, false);
    return true;
}

// ---- Showing and hiding ----

void SelfCenteringScrollRect::OnEnable() {
    UiComponent::OnEnable();
    Settle();
}

void SelfCenteringScrollRect::Settle() {
    if (contentTransform) BeginScrollingToTarget(Position(), false, false);
}

void SelfCenteringScrollRect::OnDisable() {
    UiComponent::OnDisable();
    IsBeingDragged = false;
    StopSnap();
}

}  // namespace game
