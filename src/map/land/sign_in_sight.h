#pragma once
// Keeps a sign on the land readable: it moves sideways where the round buttons at both sides of the screen would hide
// what it says, and doesn't get smaller with the distance than it may. A badge on it is always as large as those on
// buttons.

#include <optional>

#include "engine/scene/reference.h"
#include "engine/ui/rect_transform.h"

namespace game {

class SignInSight final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> sign, badge;
    float room = 156, up_to = 650;  // where the buttons are, on a screen that is 1080 wide
    float smallest = 0;             // of its own size, on such a screen

    void LateUpdate() override;
    int UpdateOrder() const override { return 5; }  // the land is seen from where the camera is now

    DESCRIBE(SignInSight, base(engine::Component), fields(sign, badge, room, up_to, smallest))

private:
    void Place(float moved, float scale);

    std::optional<engine::Vec2> home_;  // of the sign
    engine::Vec2 hangs_at_;             // the badge, from there
    float moved_ = 0, scale_ = 1;       // in the sign's own units
};

}  // namespace game
