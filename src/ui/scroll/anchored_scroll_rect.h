#pragma once
// A scroll view with things that stay in sight: they move with its content, but only between two heights, and clear of
// the bars at the top and the bottom of the screen. The content is never smaller than the window on it.
//
//   In the content stands an empty element with a ScrollViewAnchor; what it holds in place lies beside the content.

#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace game {

class ScrollViewAnchor;

class AnchoredScrollRect final : public engine::ScrollView {
public:
    void ResetScrollRect();         // back to its top
    void CalculateContentBounds();  // after the content has changed

    void OnStart() override { FindAnchors(); }
    void AfterLayout() override;

    DESCRIBE(AnchoredScrollRect, base(ScrollView))

private:
    void FindAnchors();
    void UpdateAnchors();

    engine::Ref<engine::LayoutGroup> ContentLayoutGroup;
    std::vector<engine::Ref<ScrollViewAnchor>> Anchors;
};

// Other limits while a certain screen is open.
struct StateAnchoredOffsetData {
    std::string StateName;
    engine::Vec3 UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition;

    DESCRIBE(StateAnchoredOffsetData,
             fields(StateName, UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition))
};

class ScrollViewAnchor final : public engine::UiComponent {
public:
    engine::Vec3 ViewportRelativePosition() const;

    void Initialise();  // what the scene says are the usual limits
    void CalculatePosition();
    void ForcePositionalUpdate();
    void ApplyStateOffsetOverrides();
    void HandleScrollRectValueChanged(engine::Vec2 position);

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(ScrollViewAnchor, base(UiComponent),
             fields(ParentScrollRect, AnchoredObjectTransform, UpperConstrainedAnchoredPosition,
                    LowerConstrainedAnchoredPosition, StateSpecificOffsetOverrides, AdjustToTopBar, AdjustToBottomBar,
                    AnchoredObjectIgnoresLayout, ScrollBG, ScrollBGColor))

private:
    float TopBar() const;
    float BottomBar() const;

    engine::Ref<AnchoredScrollRect> ParentScrollRect;
    engine::Ref<engine::RectTransform> AnchoredObjectTransform;
    engine::Vec3 UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition;  // only their heights count
    std::vector<StateAnchoredOffsetData> StateSpecificOffsetOverrides;
    bool AdjustToTopBar = false, AdjustToBottomBar = false;
    bool AnchoredObjectIgnoresLayout = false;  // it keeps its own size
    engine::Ref<engine::Image> ScrollBG;       // fades in while the thing comes to its upper limit
    engine::Color ScrollBGColor;

    float initialPositionY = 0, finalPositionY = 0;
    bool IsInitialised = false;
    engine::Vec3 DefaultUpperConstrainedAnchoredPosition, DefaultLowerConstrainedAnchoredPosition;
};

// Holds a content at its top, and a little before its end, while it is dragged.
class AnchoredScrollLimit final : public engine::Component, public engine::IDragHandler {
public:
    void OnBeginDrag(const engine::PointerEventData&) override { reachedEnd = false; }
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData&) override { reachedEnd = false; }

    DESCRIBE(AnchoredScrollLimit, base(engine::Component), fields(ScrollRectObject, topContentPosY, bottomContentPosY))

private:
    engine::Ref<engine::ScrollView> ScrollRectObject;
    float topContentPosY = 0, bottomContentPosY = -0.5f;
    bool reachedEnd = false;
    float lastPosY = 0;
};

}  // namespace game
