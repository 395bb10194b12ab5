#pragma once
// A scroll view with elements that stay visible: they move with its content, but only between two heights. Each of them
// can also keep clear of the bars at the top and the bottom of the screen.
//
// For each of these elements, the content has an empty object with a ScrollViewAnchor. The element itself is a sibling
// of the content.

#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace game {

class ScrollViewAnchor;

class AnchoredScrollRect final : public engine::ScrollView {
public:
    void ResetScrollRect();         // scrolls back to the top
    void CalculateContentBounds();  // call it when the content has changed; makes it at least as large as the viewport

    void OnStart() override { FindAnchors(); }
    void AfterLayout() override;

    DESCRIBE(AnchoredScrollRect, base(ScrollView))

private:
    void FindAnchors();
    void UpdateAnchors();

    engine::Ref<engine::LayoutGroup> ContentLayoutGroup;
    std::vector<engine::Ref<ScrollViewAnchor>> Anchors;
};

// Limits that replace those of an anchor while a certain screen is open.
struct StateAnchoredOffsetData {
    std::string StateName;
    engine::Vec3 UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition;

    DESCRIBE(StateAnchoredOffsetData,
             fields(StateName, UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition))
};

class ScrollViewAnchor final : public engine::UiComponent {
public:
    engine::Vec3 ViewportRelativePosition() const;

    void Initialise();  // stores the limits from the scene as defaults
    void CalculatePosition();
    void ForcePositionalUpdate();
    void ApplyStateOffsetOverrides();
    void HandleScrollRectValueChanged(engine::Vec2 position);

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(ScrollViewAnchor, base(UiComponent),
             fields(ParentScrollRect, AnchoredObjectTransform, UpperConstrainedAnchoredPosition,
                    LowerConstrainedAnchoredPosition, StateSpecificOffsetOverrides, AdjustToTopBar, AdjustToBottomBar,
                    AnchoredObjectIgnoresLayout, ScrollBGColor),
             optional(ScrollBG))

private:
    float TopBar() const;
    float BottomBar() const;

    engine::Ref<AnchoredScrollRect> ParentScrollRect;
    engine::Ref<engine::RectTransform> AnchoredObjectTransform;
    engine::Vec3 UpperConstrainedAnchoredPosition, LowerConstrainedAnchoredPosition;  // only y is used
    std::vector<StateAnchoredOffsetData> StateSpecificOffsetOverrides;
    bool AdjustToTopBar = false, AdjustToBottomBar = false;
    bool AnchoredObjectIgnoresLayout = false;  // the anchored object keeps its own size
    engine::Ref<engine::Image> ScrollBG;       // its opacity is the anchored object's y as a share of the upper limit
    engine::Color ScrollBGColor;

    float initialPositionY = 0, finalPositionY = 0;
    bool IsInitialised = false;
    engine::Vec3 DefaultUpperConstrainedAnchoredPosition, DefaultLowerConstrainedAnchoredPosition;
};

// Stops the content at its top, and just before its end, while it is dragged.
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
