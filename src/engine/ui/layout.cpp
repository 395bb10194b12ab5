/*
 * Runs layout passes over marked rectangles. Changed roots queue up in one shared Pending record;
 * UpdateAll() takes them in rounds, and Visit() descends to the outermost rectangle that arranges
 * something, where Build() measures and arranges the branch, first in width, then in height.
 * Components hear of the results through TellOthers() after the pass, so their callbacks don't run
 * in the middle of it. Rebuild() does the same for one rectangle at once. The LayoutElement and
 * SizeFitter setters mark their rectangle for a later pass.
 */
#include "engine/ui/layout.h"

#include <algorithm>

#include "engine/core/loop.h"
#include "engine/ui/layout_pass.h"

namespace engine {

namespace {

using Rects = std::vector<Ref<RectTransform>>;

// State shared by all passes. `running` is a depth rather than a flag, because Rebuild() may be
// called while another pass is under way. While it isn't 0, Resized() queues its news instead of
// telling it.
struct Pending {
    Rects roots;
    Rects resized, finished;  // their components are told when the pass is over
    int running = 0;
};

// Created on first use and never deleted, so it stays usable while other static objects are
// destroyed at exit.
Pending& PendingLayout() {
    static auto* pending = new Pending;
    return *pending;
}

// Clears a processed list, and gives its memory back to the list that it was taken from.
void Reuse(Rects& done, Rects& list) {
    // Clearing keeps the capacity. The swap is left out if `list` has got memory of its own since,
    // because it may then hold new entries.
    done.clear();
    if (list.capacity() == 0) list.swap(done);
}

// Goes by index, and looks at the reference and the size again before each call, because a
// callback may change the list of components or end the life of the rectangle.
void TellResized(const Ref<RectTransform>& rect) {
    for (size_t i = 0; rect && i < rect->GetParts().all.size(); ++i) rect->GetParts().all[i]->OnRectChanged();
}

// A value of higher priority replaces the others. Where priorities are equal, the largest value counts.
void Combine(float& value, int& priority, float other, int other_priority) {
    // A negative value means not set and leaves the result alone. Starting from -1 at priority -1:
    // 50 at priority 0 gives 50, then 30 at priority 1 gives 30, then 80 at priority 1 gives 80.
    if (other < 0 || other_priority < priority) return;
    value = other_priority > priority ? other : std::max(value, other);
    priority = other_priority;
}

constexpr int most_rounds = 8;  // in one Update(): a layout may cause changes that need another one

}  // namespace

template <class Call>
void LayoutPass::ForChildren(const RectTransform& rect, Call call) {
    for (const Object* child : rect.GetObject()->Children())
        if (child->ActiveInHierarchy())
            if (RectTransform* found = RectTransform::Of(child)) call(*found);
}

void LayoutPass::QueueRoot(RectTransform& rect) {
    PendingLayout().roots.emplace_back(&rect);
}

// A new width makes the measured height outdated, since text may wrap differently. The parents are
// marked only on the change from clean to stale; a stale rectangle has marked them before.
void LayoutPass::Resized(RectTransform& rect, bool wider) {
    if (wider) rect.measured_[int(Axis::Vertical)] = false;
    if (!rect.stale_) {
        rect.stale_ = true;
        rect.MarkParents();
    }
    if (PendingLayout().running)
        PendingLayout().resized.emplace_back(&rect);
    else
        TellResized(&rect);
}

void LayoutPass::UpdateAll() {
    Pending& pending = PendingLayout();
    // Roots that are queued during a round go into the emptied list and wait for the next round.
    // What is left after the last round stays queued for the next Update(), so layouts that keep
    // changing each other can't hang the frame.
    for (int round = 0; round < most_rounds && !pending.roots.empty(); ++round) {
        Rects roots = std::exchange(pending.roots, {});
        ++pending.running;
        for (const Ref<RectTransform>& root : roots)
            if (root && root->GetObject()->ActiveInHierarchy()) Visit(*root);
        --pending.running;
        Reuse(roots, pending.roots);
        TellOthers();
    }
}

// Lays out one active rectangle immediately. Setting the mark by hand makes Measure() ignore the
// stored result of this rectangle; unmarked children still use theirs. In a nested call, telling
// the components is left to the outermost pass.
void LayoutPass::Rebuild(RectTransform& rect) {
    if (!rect.GetObject()->ActiveInHierarchy()) return;
    const Vec2 size = rect.Size();
    rect.stale_ = true;
    ++PendingLayout().running;
    Build(rect);
    --PendingLayout().running;
    if (rect.Size() != size) rect.MarkParents();  // the parents' layout only depends on the size
    if (!PendingLayout().running) TellOthers();
}

void LayoutPass::TellOthers() {
    // The lists are taken out before the loops, since callbacks may resize rectangles or rebuild,
    // which adds to the shared lists. Size changes are told before AfterLayout().
    Rects resized = std::exchange(PendingLayout().resized, {}), finished = std::exchange(PendingLayout().finished, {});
    for (const Ref<RectTransform>& rect : resized) TellResized(rect);
    for (const Ref<RectTransform>& rect : finished)
        for (size_t i = 0; rect && i < rect->GetParts().all.size(); ++i) rect->GetParts().all[i]->AfterLayout();
    Reuse(resized, PendingLayout().resized);
    Reuse(finished, PendingLayout().finished);
}

// Goes down through marked rectangles that arrange nothing themselves. At the first one with an
// active arranging component, Build() takes over the whole branch, so Visit() doesn't go deeper
// there.
void LayoutPass::Visit(RectTransform& rect) {
    if (!rect.stale_) return;
    const auto arranges = [](const UiComponent* part) { return part->IsActiveAndEnabled() && part->Arranges(); };
    if (std::ranges::any_of(rect.GetParts().all, arranges)) return Build(rect);
    ForChildren(rect, Visit);
    rect.stale_ = false;
    if (!rect.GetParts().all.empty()) PendingLayout().finished.emplace_back(&rect);
}

// Widths are final before heights are measured: the height of a text depends on its lines, and those on its width.
void LayoutPass::Build(RectTransform& rect) {
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        Measure(rect, axis);
        Arrange(rect, axis);
    }
    Finish(rect);
}

// Measures children before their parent, because a group adds up the stored wishes of its
// children. A result is reused if the rectangle is unmarked and this axis is still valid.
LayoutSize LayoutPass::Measure(RectTransform& rect, Axis axis) {
    LayoutSize& wants = rect.wants_[int(axis)];
    if (!rect.stale_ && rect.measured_[int(axis)]) return wants;
    ForChildren(rect, [axis](RectTransform& child) { Measure(child, axis); });
    wants = {};
    // Each of the three values has its own priority, so a component can override one and leave the
    // others. With {20, 80, -1} at priority 0 and {-1, 120, -1} at priority 1, the result is {20,
    // 120, -1}.
    int priorities[3] = {-1, -1, -1};
    for (UiComponent* part : rect.GetParts().all) {
        if (!part->IsActiveAndEnabled()) continue;
        const LayoutSize size = part->Measure(axis);
        const int priority = part->LayoutPriority();
        Combine(wants.min, priorities[0], size.min, priority);
        Combine(wants.preferred, priorities[1], size.preferred, priority);
        Combine(wants.flexible, priorities[2], size.flexible, priority);
    }
    rect.measured_[int(axis)] = true;
    return wants;
}

// Works from the top down: a rectangle settles its own size before it divides it among its
// children. The marks of the children are read after that, so a child that Resized() has just
// marked is arranged, too.
void LayoutPass::Arrange(RectTransform& rect, Axis axis) {
    for (UiComponent* part : rect.GetParts().all)
        if (part->IsActiveAndEnabled()) part->ArrangeSelf(axis);
    for (UiComponent* part : rect.GetParts().all)
        if (part->IsActiveAndEnabled()) part->ArrangeChildren(axis);
    ForChildren(rect, [axis](RectTransform& child) {
        if (child.stale_) Arrange(child, axis);
    });
}

// Clears the marks only after both axes are done, because Arrange() needs them to find its way
// each time. Children are listed before their parent, and hear AfterLayout() in that order.
void LayoutPass::Finish(RectTransform& rect) {
    ForChildren(rect, [](RectTransform& child) {
        if (child.stale_) Finish(child);
    });
    rect.stale_ = false;
    if (!rect.GetParts().all.empty()) PendingLayout().finished.emplace_back(&rect);
}

// ---- Layout ----

void Layout::RebuildNow(RectTransform* rect) {
    if (rect) LayoutPass::Rebuild(*rect);
}

void Layout::Update() {
    LayoutPass::UpdateAll();
}

// `rect` must not be null. The minimum is settled first, because the preferred size is raised to
// it: {40, -1, -1} becomes {40, 40, 0}.
LayoutSize Layout::WantedSize(const RectTransform* rect, Axis axis) {
    LayoutSize size = LayoutPass::WantedSize(*rect, axis);
    size.min = std::max(size.min, 0.0f);
    size.preferred = std::max(size.preferred, size.min);
    size.flexible = std::max(size.flexible, 0.0f);
    return size;
}

// Looks at the raw values, since after the corrections in WantedSize() an unset size can't be told
// from 0.
bool Layout::HasWantedSize(const RectTransform* rect, Axis axis) {
    const LayoutSize size = LayoutPass::WantedSize(*rect, axis);
    return size.min >= 0 || size.preferred >= 0 || size.flexible >= 0;
}

// ---- LayoutElement, SizeFitter ----

void LayoutElement::Set(int axis, LayoutSize size) {
    // Index 0 is the width and 1 the height, as in int(axis).
    sizes_[axis] = size;
    MarkForLayout();
}

void LayoutElement::SetIgnoresLayout(bool ignores) {
    ignores_layout_ = ignores;
    MarkForLayout();
}

void SizeFitter::SetHorizontal(Fit fit) {
    fits_[0] = fit;
    MarkForLayout();
}

void SizeFitter::SetVertical(Fit fit) {
    fits_[1] = fit;
    MarkForLayout();
}

void SizeFitter::SetMaxWidth(float width) {
    max_width_ = width;
    MarkForLayout();
}

// Runs after Measure() for the same axis, so the wishes are current. The width limit applies
// before heights are measured: content that prefers 500 with a limit of 300 gets 300, and its
// height is then measured at that width.
void SizeFitter::ArrangeSelf(Axis axis) {
    const Fit fit = fits_[int(axis)];
    if (fit == Fit::Free) return;
    const LayoutSize wants = Layout::WantedSize(GetRect(), axis);
    const float size = fit == Fit::Min ? wants.min : wants.preferred;
    GetRect()->SetSize(axis, axis == Axis::Horizontal ? std::min(size, max_width_) : size);
}

}  // namespace engine
