#pragma once
// The shadow of a sibling that animations move over flat ground. It stays on the ground, and gets smaller and fainter
// when the sibling jumps. Its rectangle is its size while the sibling stands on the ground.
//
//   { "name": "Shadow", "rect": { "size": [320, 74] }, "GroundShadow": { "of": "Body" } }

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
