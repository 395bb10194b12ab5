#pragma once
// Base of everything that draws on a canvas. An object has at most one of them.

#include "engine/ui/ui_component.h"

namespace engine {

class Painter;
struct Affine;

// On its own it draws nothing: an invisible area that takes taps.
class Graphic : public UiComponent {
public:
    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color) { color_ = color; }
    bool TakesTaps() const { return takes_taps_; }  // off: taps go through this graphic
    void SetTakesTaps(bool takes) { takes_taps_ = takes; }

    // Paints it. `place` leads from its own space, with the pivot at (0, 0), to the painter's; `tint` is what its state
    // and the groups above it do to its colour.
    virtual void Draw(Painter& painter, const Affine& place, engine::Color tint) {}

    // Returns whether a point of its rectangle counts as touched. Images let taps through their transparent parts.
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
