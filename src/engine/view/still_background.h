#pragma once
// Makes everything below its canvas stand still while it is shown: a pop-up costs no more than itself, however lively
// the screen behind it is. It belongs on a canvas that is drawn alone.

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace engine {

class StillBackground final : public Component {
public:
    float delay = 0.4f;                      // what was pressed to open it comes to rest first
    void Refresh() { since_ = RealTime(); }  // something below has changed that should be seen

    void OnEnable() override { Refresh(); }

    // For the view: it stands still since then, and may be shown from a picture.
    bool IsDue() const { return IsActiveAndEnabled() && RealTime() >= since_ + delay; }
    double Since() const { return since_; }

private:
    static double RealTime();
    double since_ = 0;

    DESCRIBE(StillBackground, base(Component), fields(delay))
};

}  // namespace engine
