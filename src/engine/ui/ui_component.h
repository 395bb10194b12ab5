#pragma once
// Base of the components that need a rectangle, with what layout asks of them. Subclasses that override OnEnable or
// OnDisable must call the base class.

#include "engine/ui/rect_transform.h"

namespace engine {

class UiComponent : public Component {
public:
    RectTransform* GetRect() const;  // the rectangle of this object; added if it is missing
    void MarkForLayout() { GetRect()->MarkForLayout(); }

    // Returns the size that the component wants. Layout asks for widths first, and for heights when the width is final.
    // If several components of an object want a size, the highest priority counts; of equal ones, the largest size.
    virtual LayoutSize Measure(Axis axis) { return {}; }
    virtual int LayoutPriority() const { return 0; }
    virtual bool IgnoresLayout() const { return false; }  // the object takes no room in its group, and keeps its place

    // ArrangeSelf() sizes the object, ArrangeChildren() places its children. Parents come first, widths before heights.
    virtual bool Arranges() const { return false; }  // whether the component does either
    virtual void ArrangeSelf(Axis axis) {}
    virtual void ArrangeChildren(Axis axis) {}

    virtual void OnRectChanged() {}  // the rectangle's size or pivot has changed
    virtual void AfterLayout() {}    // the object, or something below it, was laid out

    void OnEnable() override { MarkForLayout(); }
    void OnDisable() override { MarkForLayout(); }

private:
    mutable RectTransform* rect_ = nullptr;

    DESCRIBE(UiComponent, base(Component))
};

}  // namespace engine
