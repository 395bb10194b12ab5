#pragma once
// The only advertisements in the game: short films. Each one is a file in assets/templates/films/. It covers the screen
// until its animation has ended, or the player closes it.

#include "engine/anim/animator.h"
#include "engine/core/object.h"

namespace game {

class ShortFilm final : public engine::Component {
public:
    // Shows the next film, and returns whether the player has seen it to the end. If not, it comes again next time.
    static engine::Async<bool> Show();

    void Update() override;
    void End();    // called by the animation
    void Leave();  // called by the player's button

private:
    engine::Ref<engine::Animator> animator;
    std::optional<bool> was_seen_;

    DESCRIBE(ShortFilm, base(engine::Component), fields(animator), method(End, Leave))
};

}  // namespace game
