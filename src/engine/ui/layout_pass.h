#pragma once
// How layout works inside. A rectangle is marked (stale_) when something in or below it has changed. Then all its
// parents are marked, too, up to the root, which waits here for the next pass. Branches without a mark keep their
// last measurements, so a clock in one row of a long list costs one row.

#include "engine/ui/layout.h"

namespace engine {

class LayoutPass {
public:
    static void QueueRoot(RectTransform& rect);            // for a changed rectangle without a parent
    static void Resized(RectTransform& rect, bool wider);  // to be called when size or pivot has changed

    static void UpdateAll();
    static void Rebuild(RectTransform& rect);
    static LayoutSize WantedSize(const RectTransform& rect, Axis axis) { return rect.wants_[int(axis)]; }

private:
    static void Visit(RectTransform& rect);  // finds the outermost groups, and lays them out
    static void Build(RectTransform& rect);
    static LayoutSize Measure(RectTransform& rect, Axis axis);
    static void Arrange(RectTransform& rect, Axis axis);
    static void Finish(RectTransform& rect);
    static void TellOthers();
    template <class Call>
    static void ForChildren(const RectTransform& rect, Call call);  // only the active ones
};

}  // namespace engine
