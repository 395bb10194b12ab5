#pragma once
// Freezes the picture of everything behind its canvas, so that a pop-up costs no more than its own drawing, however
// lively the screen behind it is. It belongs on a canvas that is drawn alone (see Canvas::IsDrawnAlone).

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace engine {

class StillBackground final : public Component {
public:
    // Seconds until the picture freezes, so that the button that opened the pop-up can come to rest first.
    float delay = 0.4f;
    void Refresh() { since_ = RealTime(); }  // call it after a change behind the canvas that should be seen

    void OnEnable() override { Refresh(); }

    // For the view: whether the background can be drawn from a cached picture, and the time of the last Refresh.
    bool IsDue() const { return IsActiveAndEnabled() && RealTime() >= since_ + delay; }
    double Since() const { return since_; }

private:
    static double RealTime();
    double since_ = 0;

    DESCRIBE(StillBackground, base(Component), fields(delay))
};

}  // namespace engine
