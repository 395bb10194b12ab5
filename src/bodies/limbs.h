#pragma once
// The pictures of a creature's limbs, shared by creatures that look the same. They are painted on other threads.
// Pictures that take long are cached on disk for the next start.

#include <memory>
#include <string>
#include <vector>

#include "bodies/body.h"
#include "engine/draw/sprite.h"

namespace bodies {

struct Limbs {
    std::shared_ptr<const Body> body;
    std::vector<std::shared_ptr<const engine::Sprite>> pictures;  // one per part; null: nothing to show at this grade
    Rect solid = body->Solid();
};

// Returns the limbs of "tindersnap", or of "tindersnap+1" at a higher grade. If there is no such body, but a sprite of
// this name ("emoji:🦊"), the sprite is the only limb. Returns null if there is neither. With `close`, bodies are
// painted larger.
std::shared_ptr<const Limbs> LimbsOf(const std::string& name, bool close = false);

}  // namespace bodies
