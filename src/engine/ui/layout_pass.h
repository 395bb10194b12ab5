#pragma once
// How layout works inside. Each rectangle carries a mark: something in or below it has changed. A marked rectangle has
// marked parents up to the top one, which waits here for the next pass. Branches without a mark keep what they
// measured last time, so a clock in one row of a long list costs one row.

#include "engine/ui/layout.h"

namespace engine {

class LayoutPass {
public:
    static void AddTop(RectTransform& rect);               // one without a parent, in which something has changed
    static void Resized(RectTransform& rect, bool wider);  // by whomever

    static void UpdateAll();
    static void Rebuild(RectTransform& rect);
    static LayoutSize Wants(const RectTransform& rect, Axis axis) { return rect.wants_[int(axis)]; }

private:
    static void Visit(RectTransform& rect);  // looks for groups that are not inside others
    static void Build(RectTransform& rect);
    static LayoutSize Measure(RectTransform& rect, Axis axis);
    static void Arrange(RectTransform& rect, Axis axis);
    static void Finish(RectTransform& rect);
    static void TellOthers();
    template <class Call>
    static void ForChildren(const RectTransform& rect, Call call);  // the active ones
};

}  // namespace engine
