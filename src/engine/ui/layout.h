#pragma once
// Layout: gives rectangles their sizes and places before a frame is drawn. A change that affects layout marks the
// rectangle. Only marked branches are visited, so a frame without changes costs nothing.

#include "engine/ui/ui_component.h"

namespace engine {

namespace Layout {
void RebuildNow(RectTransform* rect);
void Update();  // lays out all that has changed; the main loop calls this before drawing
LayoutSize WantedSize(const RectTransform* rect, Axis axis);  // as of the last layout; never negative
bool HasWantedSize(const RectTransform* rect, Axis axis);     // whether any component of `rect` says what it wants
}  // namespace Layout

// The size that an object wants from its layout group. It overrides what its other components want. -1: not set.
class LayoutElement : public UiComponent {
public:
    LayoutSize Width() const { return sizes_[0]; }
    LayoutSize Height() const { return sizes_[1]; }
    void SetWidth(LayoutSize size) { Set(0, size); }
    void SetHeight(LayoutSize size) { Set(1, size); }

    float MinWidth() const { return sizes_[0].min; }
    float MinHeight() const { return sizes_[1].min; }
    float PreferredWidth() const { return sizes_[0].preferred; }
    float PreferredHeight() const { return sizes_[1].preferred; }
    float FlexibleWidth() const { return sizes_[0].flexible; }
    float FlexibleHeight() const { return sizes_[1].flexible; }
    void SetMinWidth(float width) { Set(0, {width, sizes_[0].preferred, sizes_[0].flexible}); }
    void SetMinHeight(float height) { Set(1, {height, sizes_[1].preferred, sizes_[1].flexible}); }
    void SetPreferredWidth(float width) { Set(0, {sizes_[0].min, width, sizes_[0].flexible}); }
    void SetPreferredHeight(float height) { Set(1, {sizes_[1].min, height, sizes_[1].flexible}); }
    void SetFlexibleWidth(float share) { Set(0, {sizes_[0].min, sizes_[0].preferred, share}); }
    void SetFlexibleHeight(float share) { Set(1, {sizes_[1].min, sizes_[1].preferred, share}); }

    bool IgnoresLayout() const override { return ignores_layout_; }
    void SetIgnoresLayout(bool ignores);

    LayoutSize Measure(Axis axis) override { return sizes_[int(axis)]; }
    int LayoutPriority() const override { return 1; }

private:
    void Set(int axis, LayoutSize size);
    LayoutSize sizes_[2];
    bool ignores_layout_ = false;

    DESCRIBE(LayoutElement, base(UiComponent), property(MinWidth, "min_width"), property(MinHeight, "min_height"),
             property(PreferredWidth, "width"), property(PreferredHeight, "height"),
             property(FlexibleWidth, "flexible_width"), property(FlexibleHeight, "flexible_height"),
             property(IgnoresLayout, "ignores_layout"))
};

// Gives its rectangle the size that the content wants, except along an axis that is Free.
class SizeFitter : public UiComponent {
public:
    enum class Fit { Free, Min, Preferred };
    Fit Horizontal() const { return fits_[0]; }
    Fit Vertical() const { return fits_[1]; }
    void SetHorizontal(Fit fit);
    void SetVertical(Fit fit);
    float MaxWidth() const { return max_width_; }  // of the rectangle, even if the content wants more
    void SetMaxWidth(float width);

    bool Arranges() const override { return true; }
    void ArrangeSelf(Axis axis) override;

private:
    Fit fits_[2] = {Fit::Free, Fit::Free};
    float max_width_ = INFINITY;

    DESCRIBE(SizeFitter, base(UiComponent), property(Horizontal, "horizontal"), property(Vertical, "vertical"),
             property(MaxWidth, "max_width"))
};
DESCRIBE_ENUM(SizeFitter::Fit, Free, Min, Preferred)

}  // namespace engine
