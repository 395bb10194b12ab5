#pragma once
// Makes a scroll view stop at whole cells of its grid, after a drag, a quick swipe or a tap on a cell. Belongs on the
// object of the ScrollView, whose content needs a GridLayoutGroup.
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
    engine::Event<int> OnChildIndexChanged;  // raised when another element becomes the current one
    engine::Event<engine::Vec2> OnScroll;    // raised for every movement, with the normalised position

    void Setup();  // called before the first frame; the content is measured two frames later
    int ChildCount() const;
    int ChildIndex() const { return CI; }
    void SetChildIndex(int index);

    void ScrollToElement(int elementIndex, bool instant);
    void ScrollToIndex(int index);
    virtual void ScrollBy(int elements);  // scrolls by this many elements, but not beyond the first or last one
    void ResetOffset();

    // Scrolls to the stopping point nearest to `startingPoint`, or brings the cell there to the centre. Without
    // `usePreviousStoppingPos`, content that is moving forwards can scroll on to the next stopping point instead.
    void BeginScrollingToTarget(float startingPoint, bool usePreviousStoppingPos, bool scrollToCentre);
    int GetClosestStoppingPoint(float startingPoint, bool alwaysUsePrevious, bool scrollToCentre) const;
    bool IsOutOfBounds() const;

    float SpeedThreshold = 150;                    // units per second; a slower view moves to a stopping point
    float LerpDuration = 1;                        // seconds for moving to a stopping point
    engine::Ease LerpEase = engine::Ease::Linear;  // the easing of that movement
    float ScrollTolerance = 3;                     // 3: a drag forwards over a third of a cell reaches the next one
    float SwipeThreshold = 0;                      // units per second; faster swipes move on by one element; 0: off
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
    virtual void Settle();  // called when the view is shown again

private:
    engine::Axis ScrollAxis() const { return IsVerticalScrollRect ? engine::Axis::Vertical : engine::Axis::Horizontal; }
    float Position() const;  // of the content, along the scroll axis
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
    float ScrollBounds = 0;  // how far the content can be scrolled
    float PreviousSpeed = 0;

    engine::TaskHandle snap_;
    float LerpTimeRemaining = 0, LerpTarget = 0, LerpStartPos = 0;
};

}  // namespace game
