/*
 * Keeps a row of dots in step with the page index of a scroll view. OnChildrenChanged() rebuilds
 * the dots and adopts the current index; after that, OnIndexChange() switches just the old dot and
 * the new one.
 */
#include "ui/scroll/scroll_index_dots.h"

#include "engine/scene/template.h"

namespace game {

REGISTER(ScrollIndexDot, ScrollIndexDotsController)

void ScrollIndexDot::ChangeStatus(bool selected) {
    if (Selected) Selected->SetActive(selected);
    if (Deselected) Deselected->SetActive(!selected);
}

void ScrollIndexDotsController::Setup() {
    if (!Source || !DotRoot || !DotPrefab) return;
    // Setup() may run more than once; removing first prevents a double subscription.
    Source->OnChildIndexChanged.RemoveAll(this);
    Source->OnChildIndexChanged.Add(this, &ScrollIndexDotsController::OnIndexChange);
}

void ScrollIndexDotsController::OnDestroy() {
    if (Source) Source->OnChildIndexChanged.Remove(this, &ScrollIndexDotsController::OnIndexChange);
}

void ScrollIndexDotsController::OnChildrenChanged(int childCount, bool showWithOne) {
    for (const engine::Ref<ScrollIndexDot>& dot : std::exchange(Dots, {}))
        if (dot) dot->GetObject()->Destroy();
    // Checked after the old dots are gone, so that dropping to a single page also clears them.
    if ((childCount < 2 && !showWithOne) || !Source) return;
    for (int i = 0; i < childCount; ++i) {
        ScrollIndexDot* dot = engine::Copy(DotPrefab, DotRoot);
        if (!dot) return;
        dot->ChangeStatus(i == Source->ChildIndex());
        Dots.emplace_back(dot);
    }
    CurrentIndex = Source->ChildIndex();
}

void ScrollIndexDotsController::OnIndexChange(int index) {
    // An index without a dot is ignored and CurrentIndex stays, so the lit dot remains lit.
    if (index == CurrentIndex || index < 0 || size_t(index) >= Dots.size()) return;
    if (CurrentIndex >= 0 && size_t(CurrentIndex) < Dots.size()) Dots[size_t(CurrentIndex)]->ChangeStatus(false);
    CurrentIndex = index;
    Dots[size_t(index)]->ChangeStatus(true);
}

}  // namespace game
