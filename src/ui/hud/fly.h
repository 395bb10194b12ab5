#pragma once
// Lets rewards and payments fly from one object to another, also across screens and pop-ups:
//
//   Fly({FindSprite("painted:thing,mint_tea"), 5}, shield, bar);                five cups, one after another
//   co_await Fly({picture, 3}, row->Child("Sign"), chest, [label](int landed) { if (label) Show(label, landed); });
//   CountTo(label, 912, 940);                                                   counts up, or down

#include <functional>
#include <string>

#include "engine/core/object.h"
#include "engine/draw/sprite.h"
#include "engine/ui/text.h"

namespace game {

struct Swarm {
    engine::Sprite picture;
    int pieces = 1;
    float size = 76;    // width and height of a piece, in units
    float bursts = 90;  // how far the pieces first burst apart, in units; 0: not at all
};

// Completes when the last piece has arrived. Calls `landed` for each piece, with 1 for the first, even if the screen
// closes meanwhile, so it must capture a Ref, not `this`. If `to` is null, the pieces rise and fade out. If `from` is
// null, nothing happens.
engine::Async<void> Fly(Swarm swarm, engine::Ref<engine::Object> from, engine::Ref<engine::Object> to,
                        std::function<void(int number)> landed = {});

// Animates a number from `from` to `to`, in the player's notation ("1,234") unless `words` formats the numbers.
engine::Async<void> CountTo(engine::Ref<engine::Text> text, int from, int to, float seconds = 0.5f,
                            std::function<std::string(int)> words = {});

}  // namespace game
