#pragma once
// Keeps something on the land as large as what lies on the screen, however far away it stands: badges, above all. Where
// it answers taps is a matter of the land, and stays as it is.

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class ScreenSized final : public engine::Component {
public:
    void LateUpdate() override;
    int UpdateOrder() const override { return 4; }  // the land is seen from where the camera is now

    DESCRIBE(ScreenSized, base(engine::Component))
};

}  // namespace game
