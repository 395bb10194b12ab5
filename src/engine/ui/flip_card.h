#pragma once
// A card with two sides. It shows its back until it is turned over.
//
//   co_await card->Turn();
//   card->ShowFront(false);      // the back, without an animation

#include "engine/scene/reference.h"
#include "engine/ui/ui_component.h"

namespace engine {

class FlipCard final : public UiComponent {
public:
    void ShowFront(bool up);
    Async<void> Turn();

    void OnEnable() override;

private:
    Ref<Object> front_, back_;
    bool front_up_ = false;

    DESCRIBE(FlipCard, base(UiComponent), stored(front_, "front"), stored(back_, "back"), stored(front_up_, "front_up"),
             method(Turn))
};

}  // namespace engine
