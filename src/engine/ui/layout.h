#pragma once
// Layout: gives rectangles their sizes and places before the picture is drawn. Whatever changes marks its rectangle;
// only branches with a mark are visited, and an idle frame costs nothing.

#include "engine/ui/ui_component.h"

namespace engine {

namespace Layout {
void RebuildNow(RectTransform* rect);                    // this branch, at once
void Update();                                           // all that has changed; the main loop does it before drawing
LayoutSize Wants(const RectTransform* rect, Axis axis);  // as of its last layout; nothing is negative
bool HasOpinion(const RectTransform* rect, Axis axis);   // whether anything on it said what it wants
}  // namespace Layout

// What a rectangle wants of its layout group, over what its other components say. -1: no opinion.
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

// Makes a rectangle as large as what is in it wants to be.
class SizeFitter : public UiComponent {
public:
    enum class Fit { Free, Min, Preferred };
    Fit Horizontal() const { return fits_[0]; }
    Fit Vertical() const { return fits_[1]; }
    void SetHorizontal(Fit fit);
    void SetVertical(Fit fit);

    bool Arranges() const override { return true; }
    void ArrangeSelf(Axis axis) override;

private:
    Fit fits_[2] = {Fit::Free, Fit::Free};

    DESCRIBE(SizeFitter, base(UiComponent), property(Horizontal, "horizontal"), property(Vertical, "vertical"))
};
DESCRIBE_ENUM(SizeFitter::Fit, Free, Min, Preferred)

}  // namespace engine
