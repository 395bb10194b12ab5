#pragma once
// Base of images, texts and everything else that a canvas draws itself. An object should have only one: of several, the
// canvas draws the last.

#include "engine/ui/ui_component.h"

namespace engine {

class Painter;
struct Affine;

// A plain Graphic draws nothing: it is an invisible area that takes taps.
class Graphic : public UiComponent {
public:
    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color) { color_ = color; }
    bool TakesTaps() const { return takes_taps_; }  // off: taps go through this graphic
    void SetTakesTaps(bool takes) { takes_taps_ = takes; }

    // Paints the graphic. `place` leads from its own space, with the pivot at (0, 0), to the painter's; its colour is
    // multiplied by `tint`, which combines its state and the groups above it.
    virtual void Draw(Painter& painter, const Affine& place, engine::Color tint) {}

    // Returns whether a point of its rectangle counts as touched. Images can let taps through their transparent parts:
    // see Image::AlphaThreshold().
    virtual bool IsSolidAt(Vec2 local_point) const { return true; }

    // What a control multiplies the colour by, to show its state.
    engine::Color StateColor() const { return state_color_; }
    void SetStateColor(engine::Color color) { state_color_ = color; }

private:
    engine::Color color_, state_color_;
    bool takes_taps_ = true;

    DESCRIBE(Graphic, base(UiComponent), property(Color, "color"), property(TakesTaps, "takes_taps"))
};

}  // namespace engine
