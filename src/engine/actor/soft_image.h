#pragma once
// The picture of a creature, which makes any emoji move as if it had weight. Its feet follow the animations exactly,
// and the rest of its body lags behind: it leans back when it starts, bends forward when it stops, and is squashed when
// it lands.
//
//   "SoftImage": { "sprite": "emoji:🐉 outline:#1a0a33,5" }          has all fields of an Image, too
//   body->Push({4, 1});                                             a hit: the head is thrown back, then settles
//
// Its lowest opaque point touches the lower edge of its rectangle, even if the picture has empty space below, or the
// creature has fallen. Clips can bend it, or make it fall over:
//
//   { "move": "fallen", "keys": [[0, 0], [0.4, 1]] }

#include "engine/ui/image.h"

namespace engine {

class SoftImage final : public Image {
public:
    float softness = 1;  // how strongly movements bend it; 0: not at all
    float bend = 0;      // degrees by which its head leans to the left of the picture
    float fallen = 0;    // 1: it lies on the ground, on its back if it is long and low, otherwise on its side

    void Push(Vec2 speed) { speed_ += speed; }  // pushes its head; speed: in multiples of its height per second

    void OnEnable() override;
    void LateUpdate() override;
    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;

private:
    Vec2 Feet() const;  // their position in the parent's space, in multiples of the rectangle's height
    void FindEdges() const;
    // Returns how far the lowest opaque point is above the ground, which is where the feet are when the creature is
    // upright. In the parent's space; `now` is the transform of the rectangle, `turned` that of the picture.
    float Gap(const Affine& now, const Affine& turned, Vec2 size) const;

    // Position and speed of the head, relative to where it would be if the body were stiff. In the parent's space, in
    // multiples of the picture's height.
    Vec2 lag_, speed_;
    Vec2 last_feet_, feet_speed_;

    // The opaque part of the picture: the ends of each row, relative to the middle and as shares of its size.
    mutable engine::Sprite measured_;
    mutable std::vector<Vec2> solid_;
    mutable bool is_low_ = false;

    DESCRIBE(SoftImage, base(Image), fields(softness, bend, fallen))
};

}  // namespace engine
