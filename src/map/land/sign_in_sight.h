#pragma once
// Moves a sign on the land sideways, so that the round buttons at both sides of the screen don't hide what it says.

#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/rect_transform.h"

namespace game {

class SignInSight final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> sign;
    std::vector<engine::Ref<engine::RectTransform>> with_it;  // what hangs on it goes along
    float room = 156, up_to = 650;                            // where the buttons are, on a screen that is 1080 wide

    void LateUpdate() override;
    int UpdateOrder() const override { return 5; }  // the land is seen from where the camera is now

    DESCRIBE(SignInSight, base(engine::Component), fields(sign, with_it, room, up_to))

private:
    void Move(float by);
    float moved_ = 0;  // in the sign's own units
};

}  // namespace game
