#pragma once
// Asks whether the game may send notifications, and gives something for a yes.

#include "engine/base/not_built.h"
#include "engine/core/object.h"

namespace game {

class PushNotificationPopup final : public engine::Component {
public:
    void Show() { NOT_BUILT("the question about notifications"); }
};

}  // namespace game
