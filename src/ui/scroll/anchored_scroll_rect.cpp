/*
 * Keeps chosen elements in view while a scroll view moves. After a layout, the scroll rect tells
 * the anchors found below its content to update; in between, enabled anchors follow the view's
 * Changed event. Both ways end in HandleScrollRectValueChanged(), which copies the anchor's
 * position to its object with y held between two limits. The drag limiter works apart from this:
 * it corrects the content's own position and accepts any ScrollView.
 */
#include "ui/scroll/anchored_scroll_rect.h"

#include <algorithm>

#include "engine/ui/layout.h"
#include "frame/nav_bar_view.h"
#include "navigation/state_manager.h"

using engine::RectTransform;
using engine::Vec2;
using engine::Vec3;

namespace game {

REGISTER(AnchoredScrollRect, ScrollViewAnchor, AnchoredScrollLimit)

// ---- AnchoredScrollRect ----

void AnchoredScrollRect::FindAnchors() {
    if (!Content()) return;
    ContentLayoutGroup = Content()->Get<engine::LayoutGroup>();
    Anchors.clear();
    for (ScrollViewAnchor* anchor : Content()->GetObject()->GetAllInChildren<ScrollViewAnchor>(true))
        Anchors.emplace_back(anchor);
}

void AnchoredScrollRect::AfterLayout() {
    ScrollView::AfterLayout();
    // The search is repeated after each layout until it finds something. Anchors that are added to
    // a list with entries are not picked up here.
    if (Anchors.empty()) FindAnchors();
    UpdateAnchors();
}

void AnchoredScrollRect::UpdateAnchors() {
    for (const engine::Ref<ScrollViewAnchor>& anchor : Anchors)
        if (anchor) anchor->ForcePositionalUpdate();
}

void AnchoredScrollRect::CalculateContentBounds() {
    if (!Content()) return;
    // The layout must be current before the size is read, because SetSize() below stretches the
    // content. Content 300 high in a viewport of 500 grows to 500 and gets Clamped; content 800
    // high stays as it is and gets Elastic.
    engine::Layout::RebuildNow(Content());
    const Vec2 content = Content()->Size(), view = Viewport()->Size();
    Content()->SetSize({std::max(content.x, view.x), std::max(content.y, view.y)});
    SetMovementType(Content()->Size().y == view.y ? Movement::Clamped : Movement::Elastic);
}

void AnchoredScrollRect::ResetScrollRect() {
    SetNormalizedPosition({1, 1});
    UpdateAnchors();
}

// ---- ScrollViewAnchor ----

Vec3 ScrollViewAnchor::ViewportRelativePosition() const {
    // Scrolling moves the parent, not the anchor, so the sum changes with it: an anchor at y -200
    // in content scrolled to y 150 gives -50.
    const RectTransform* parent = GetRect()->Parent();
    return GetRect()->AnchoredPosition3D() + (parent ? parent->AnchoredPosition3D() : Vec3{});
}

float ScrollViewAnchor::TopBar() const {
    const NavBarView* bars = AdjustToTopBar ? NavBarView::Existing() : nullptr;
    return bars ? bars->NavBarTopOffset() : 0;
}

float ScrollViewAnchor::BottomBar() const {
    const NavBarView* bars = AdjustToBottomBar ? NavBarView::Existing() : nullptr;
    return bars ? bars->NavBarBottomOffset() : 0;
}

void ScrollViewAnchor::OnEnable() {
    UiComponent::OnEnable();
    if (ParentScrollRect) ParentScrollRect->Changed.Add(this, &ScrollViewAnchor::HandleScrollRectValueChanged);
    // The anchored object is not a child of the anchor, so it has to be shown and hidden
    // explicitly.
    if (AnchoredObjectTransform) AnchoredObjectTransform->GetObject()->SetActive(true);
    if (ScrollBG) CalculatePosition();
}

void ScrollViewAnchor::OnDisable() {
    UiComponent::OnDisable();
    if (ParentScrollRect) ParentScrollRect->Changed.Remove(this, &ScrollViewAnchor::HandleScrollRectValueChanged);
    if (AnchoredObjectTransform) AnchoredObjectTransform->GetObject()->SetActive(false);
}

void ScrollViewAnchor::Initialise() {
    // Must run before the first override is applied, since overrides overwrite the limits that are
    // saved here. IsInitialised keeps ForcePositionalUpdate() from saving them twice.
    DefaultUpperConstrainedAnchoredPosition = UpperConstrainedAnchoredPosition;
    DefaultLowerConstrainedAnchoredPosition = LowerConstrainedAnchoredPosition;
    IsInitialised = true;
}

void ScrollViewAnchor::CalculatePosition() {
    initialPositionY = AnchoredObjectTransform ? AnchoredObjectTransform->AnchoredPosition().y : 0;
    finalPositionY = UpperConstrainedAnchoredPosition.y - TopBar();
}

void ScrollViewAnchor::ForcePositionalUpdate() {
    if (!IsInitialised) Initialise();
    // Comes first because the position below is clamped to the limits chosen here.
    ApplyStateOffsetOverrides();
    HandleScrollRectValueChanged({});
}

void ScrollViewAnchor::ApplyStateOffsetOverrides() {
    if (StateManager::IsNull() || !IsInitialised) return;
    const auto found = std::ranges::find(StateSpecificOffsetOverrides, StateManager::CurrentState().Name(),
                                         &StateAnchoredOffsetData::StateName);
    const bool is_special = found != StateSpecificOffsetOverrides.end();
    // A state without an entry gets the defaults back, so the limits of the previous state don't
    // linger.
    UpperConstrainedAnchoredPosition =
        is_special ? found->UpperConstrainedAnchoredPosition : DefaultUpperConstrainedAnchoredPosition;
    LowerConstrainedAnchoredPosition =
        is_special ? found->LowerConstrainedAnchoredPosition : DefaultLowerConstrainedAnchoredPosition;
}

void ScrollViewAnchor::HandleScrollRectValueChanged(Vec2) {
    if (!AnchoredObjectTransform) return;
    const Vec3 place = ViewportRelativePosition();
    const float highest = UpperConstrainedAnchoredPosition.y - TopBar();
    const float lowest = LowerConstrainedAnchoredPosition.y + BottomBar();
    // With an upper limit of -20 and a top bar of 80, highest is -100, so a place at -50 is held
    // at -100. If the limits cross, the lower one wins, because max() is applied last.
    const float y = std::max(lowest, std::min(highest, place.y));
    AnchoredObjectTransform->SetAnchoredPosition3D({place.x, y, place.z});
    if (!AnchoredObjectIgnoresLayout) AnchoredObjectTransform->SetSizeDelta(GetRect()->SizeDelta());
    if (!ScrollBG) return;
    const float docked = finalPositionY != 0 ? y / finalPositionY : 1;
    // A share above 0.2 is raised to at least 0.25, smaller ones are used as they are, and
    // negative ones become 0: 0.22 gives 0.25, 0.1 stays 0.1, and 3 gives 1.
    ScrollBGColor.a = std::clamp(docked, docked > 0.2f ? 0.25f : 0.0f, 1.0f);
    ScrollBG->SetColor(ScrollBGColor);
}

// ---- AnchoredScrollLimit ----

void AnchoredScrollLimit::OnDrag(const engine::PointerEventData&) {
    RectTransform* content = ScrollRectObject ? ScrollRectObject->Content().Get() : nullptr;
    if (!content) return;
    const Vec2 place = content->AnchoredPosition();
    if (place.y <= topContentPosY) return content->SetAnchoredPosition({place.x, topContentPosY});
    if (ScrollRectObject->NormalizedPosition().y > 0.01f) return;
    // The limit is fixed once per drag, when the content first comes within 1% of its end. Reached
    // at y 1200 with an offset of -0.5, it is 1199.5, and later moves in this drag can't pass it.
    if (!std::exchange(reachedEnd, true)) lastPosY = place.y + bottomContentPosY;
    content->SetAnchoredPosition({place.x, std::min(place.y, lastPosY)});
}

}  // namespace game
