#pragma once
// What is gained or paid flies from where it was to where it is kept, in one line; also across screens and pop-ups:
//
//   Fly({FindSprite("painted:thing,mint_tea"), 5}, shield, bar);                five cups, one after another
//   co_await Fly({picture, 3}, row->Child("Sign"), chest, [this](int landed) { Show(landed); });
//   CountTo(label, 912, 940);                                                   the number runs up, or down
//
// Rewards know by themselves where they belong: see rewards/hud/presents.h.

#include <functional>
#include <string>

#include "engine/core/object.h"
#include "engine/draw/sprite.h"
#include "engine/ui/text.h"

namespace game {

struct Swarm {
    engine::Sprite picture;
    int pieces = 1;
    float size = 76;    // of each, in units
    float bursts = 90;  // so far they burst out before they set off; 0: they set off at once
};

// `landed` gets 1 for the first of them; it is called for each, whatever becomes of the screen meanwhile. Without a
// goal they rise and fade. It ends with the last one.
engine::Async<void> Fly(Swarm swarm, engine::Ref<engine::Object> from, engine::Ref<engine::Object> to,
                        std::function<void(int number)> landed = {});

// As the player reads it: "1,234", unless `words` says otherwise.
engine::Async<void> CountTo(engine::Ref<engine::Text> text, int from, int to, float seconds = 0.5f,
                            std::function<std::string(int)> words = {});

}  // namespace game
