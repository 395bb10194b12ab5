#pragma once
// Keeps a sign on the land readable: moves it sideways where the round buttons at both sides of the screen would cover
// it, and limits how small it gets in the distance. A badge on it always has the size of those on buttons.

#include <optional>

#include "engine/scene/reference.h"
#include "engine/ui/rect_transform.h"

namespace game {

class SignInSight final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> sign, badge;  // the badge is a child of the sign, or null
    float room = 156, up_to = 650;  // width and upper end of the buttons, on a screen that is 1080 wide
    float smallest = 0;             // the sign's smallest scale, on such a screen

    void LateUpdate() override;
    int UpdateOrder() const override { return 5; }  // after the camera and the lens

    DESCRIBE(SignInSight, base(engine::Component), fields(sign, room, up_to, smallest), optional(badge))

private:
    void Place(float moved, float scale);

    std::optional<engine::Vec2> home_;  // original position of the sign
    float moved_ = 0, scale_ = 1;       // moved_: to the side, in units of the sign's parent
};

}  // namespace game
