#pragma once
// Base of the components that live on a rectangle, and what layout asks of them. A subclass that overrides OnEnable or
// OnDisable calls the base's.

#include "engine/ui/rect_transform.h"

namespace engine {

class UiComponent : public Component {
public:
    RectTransform* GetRect() const;  // of its object; made when missing
    void MarkForLayout() { GetRect()->MarkForLayout(); }

    // What it wants. Asked for widths first; for heights when the width is settled. Where several components of an
    // object have an opinion, that of the highest priority counts, among equals the largest.
    virtual LayoutSize Measure(Axis axis) { return {}; }
    virtual int LayoutPriority() const { return 0; }
    virtual bool IgnoresLayout() const { return false; }  // it takes no room in its group and keeps its place

    // What it decides. Parents first, widths before heights.
    virtual bool Arranges() const { return false; }  // whether it does one of these
    virtual void ArrangeSelf(Axis axis) {}
    virtual void ArrangeChildren(Axis axis) {}

    virtual void OnRectChanged() {}  // its size or pivot
    virtual void AfterLayout() {}    // it, or something below it, was laid out

    void OnEnable() override { MarkForLayout(); }
    void OnDisable() override { MarkForLayout(); }

private:
    mutable RectTransform* rect_ = nullptr;

    DESCRIBE(UiComponent, base(Component))
};

}  // namespace engine
