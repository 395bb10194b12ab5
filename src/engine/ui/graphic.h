#pragma once
// Base of everything that draws on a canvas. An object has at most one of them.

#include "engine/ui/ui_component.h"

namespace engine {

class Graphic : public UiComponent {
public:
    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color) { color_ = color; }
    bool TakesTaps() const { return takes_taps_; }  // off: taps go through it
    void SetTakesTaps(bool takes) { takes_taps_ = takes; }

    // Whether a point of its rectangle counts as touched. Images with holes let taps through those.
    virtual bool IsSolidAt(Vec2 local_point) const { return true; }

    // What a control multiplies the colour by, to show its state.
    engine::Color StateColor() const { return state_color_; }
    void SetStateColor(engine::Color color) { state_color_ = color; }

private:
    engine::Color color_, state_color_;
    bool takes_taps_ = true;
};

}  // namespace engine
