#pragma once
// Lets a scroll view come to rest on whole cells of its grid: on the nearest one after a drag, one further after a
// quick swipe, on the tapped one. It sits beside the ScrollView, whose content has a GridLayoutGroup.
//
//   pages->OnChildIndexChanged.Add(this, &Dots::Show);
//   pages->ScrollToIndex(2);

#include "engine/anim/ease.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace game {

struct ClickEventArgs;

class SelfCenteringScrollRect : public engine::UiComponent, public engine::IDragHandler {
public:
    engine::Event<int> OnChildIndexChanged;  // another element is the current one
    engine::Event<engine::Vec2> OnScroll;    // every movement, with the normalised position

    void Setup();  // at the first frame
    int ChildCount() const;
    int ChildIndex() const { return CI; }
    void SetChildIndex(int index);

    void ScrollToElement(int elementIndex, bool instant);
    void ScrollToIndex(int index);
    virtual void Turn(int elements);  // scrolls on by so many elements, as far as there are any
    void ResetOffset();

    // To a stopping point near a place on the axis: the one before it, or the next one where the content moves there.
    void BeginScrollingToTarget(float startingPoint, bool usePreviousStoppingPos, bool scrollToCentre);
    int GetClosestStoppingPoint(float startingPoint, bool alwaysUsePrevious, bool scrollToCentre) const;
    bool IsOutOfBounds() const;

    float SpeedThreshold = 150;                    // units a second, below which it settles
    float LerpDuration = 1;                        // seconds that settling takes
    engine::Ease LerpEase = engine::Ease::Linear;  // how it speeds up and slows down
    float ScrollTolerance = 3;                     // a third of a cell is enough to go on to the next one
    float SwipeThreshold = 0;                      // the speed that steps one element on; 0: none
    bool UseAutoCentering = true, CenterOnTap = true;

    void OnBeginDrag(const engine::PointerEventData& event) override { InternalOnBeginDrag(event); }
    void OnDrag(const engine::PointerEventData& event) override {}
    void OnEndDrag(const engine::PointerEventData& event) override { InternalOnEndDrag(event); }

    void OnStart() override { Setup(); }
    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(SelfCenteringScrollRect, base(UiComponent),
             fields(SpeedThreshold, LerpDuration, LerpEase, ScrollTolerance, SwipeThreshold, UseAutoCentering,
                    CenterOnTap))

protected:
    virtual bool InternalOnBeginDrag(const engine::PointerEventData& event);
    virtual bool InternalOnEndDrag(const engine::PointerEventData& event);
    virtual void Settle();  // when it is shown again

private:
    engine::Axis ScrollAxis() const { return IsVerticalScrollRect ? engine::Axis::Vertical : engine::Axis::Horizontal; }
    float Position() const;  // of the content, along the axis
    void SetPosition(float position);
    int LastStop() const;
    int CellsInView() const;
    void HandleValueChanged(engine::Vec2 position);
    void HandleTap(const ClickEventArgs& args);
    void HandleContentCount();
    engine::Routine MeasureLater();
    engine::Routine MeasureBounds();
    void MeasureBoundsNow();
    void SlideTo(int offset);
    engine::Routine Snap();
    void StopSnap();

    engine::Ref<engine::ScrollView> scroll_;
    engine::Ref<engine::RectTransform> contentTransform;
    engine::Ref<engine::GridLayoutGroup> GridLayout;
    bool IsVerticalScrollRect = false, IsBeingDragged = false;
    int VisibleCells = 0, CI = 0;
    float ContentCellSize = 0;
    float ScrollBounds = 0;  // the furthest that it scrolls
    float PreviousSpeed = 0;

    engine::TaskHandle snap_;
    float LerpTimeRemaining = 0, LerpTarget = 0, LerpStartPos = 0;
};

}  // namespace game
