#pragma once
// The one film that there is: it runs wherever players watch an advertisement. It covers the screen until its animation
// has ended, or the player leaves.

#include "engine/anim/animator.h"
#include "engine/core/object.h"

namespace game {

class ShortFilm final : public engine::Component {
public:
    static engine::Async<bool> Show();  // whether he has seen it to its end

    void End();    // called by the animation
    void Leave();  // the player's button

private:
    engine::Ref<engine::Animator> animator;
    std::optional<bool> was_seen_;

    DESCRIBE(ShortFilm, base(engine::Component), fields(animator), method(End, Leave))
};

}  // namespace game
