#pragma once
// The picture of a living thing. Its feet go where animations take them, and the rest comes after: it leans back when
// it starts, bends forward when it stops, gives way when it lands. So any emoji moves as if it had weight.
//
//   "SoftImage": { "sprite": "emoji:🐉 outline:#1a0a33,5" }          everything that an Image has, too
//   body->Push({4, 1});                                             a blow: the head goes back, then it settles
//
// It stands on the lower edge of its rectangle with whatever is solid, also where its picture leaves room below.
// Clips can bend it as well: { "move": "SoftImage.bend", "keys": [[0, 0], [0.3, 15]] }

#include "engine/ui/image.h"

namespace engine {

class SoftImage final : public Image {
public:
    float softness = 1;  // 0 is a board
    float bend = 0;      // degrees to which its head leans, to the left of its picture

    void Push(Vec2 speed) { speed_ += speed; }  // of its head, in heights a second

    void OnEnable() override;
    void LateUpdate() override;
    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;

private:
    Vec2 Feet() const;     // where they are in the parent's space, in heights
    float Ground() const;  // how much of its picture is free below what is solid

    // Of its head, beside where it would be if it were stiff; in heights, in the parent's space.
    Vec2 lag_, speed_;
    Vec2 last_feet_, feet_speed_;
    mutable engine::Sprite measured_;  // has this ground
    mutable float ground_ = 0;

    DESCRIBE(SoftImage, base(Image), fields(softness, bend))
};

}  // namespace engine
