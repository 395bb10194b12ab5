#pragma once
// The pictures of a creature's limbs. All who look the same share them; they are painted aside, and kept for the next
// start.

#include <memory>
#include <string>
#include <vector>

#include "bodies/body.h"
#include "engine/draw/sprite.h"

namespace bodies {

struct Limbs {
    std::shared_ptr<const Body> body;
    std::vector<std::shared_ptr<const engine::Sprite>> pictures;  // of its parts; null: not worn at this grade
    Rect solid = body->Solid();
};

// "tindersnap", of a higher grade "tindersnap+1". Whoever has no body yet is a picture: "emoji:🦊". Null for neither.
// Close ones are painted larger.
std::shared_ptr<const Limbs> LimbsOf(const std::string& name, bool close = false);

}  // namespace bodies
