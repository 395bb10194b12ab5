#pragma once
// The shadow of something that moves over flat ground: it stays down there, and gets smaller and fainter when that
// jumps. Its rectangle is its size while the other one stands on the ground.
//
//   { "name": "Shadow", "rect": { "size": [320, 74] }, "GroundShadow": { "of": "Body" } }       both have one parent

#include "engine/scene/reference.h"
#include "engine/ui/graphic.h"

namespace engine {

class GroundShadow final : public Graphic {
public:
    GroundShadow();

    Ref<Object> of;

    void LateUpdate() override;
    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;

private:
    DESCRIBE(GroundShadow, base(Graphic), fields(of))
};

}  // namespace engine
