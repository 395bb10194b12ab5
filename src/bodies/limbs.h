#pragma once
// The pictures of a creature's limbs. Creatures that look the same share them. They are painted on other threads, and
// cached on disk for the next start.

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

// Returns the limbs of "tindersnap", or of "tindersnap+1" at a higher grade. A creature without a body can be a single
// picture instead: "emoji:🦊". Returns null for any other name. With `close`, the pictures are larger.
std::shared_ptr<const Limbs> LimbsOf(const std::string& name, bool close = false);

}  // namespace bodies
