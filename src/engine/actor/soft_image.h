#pragma once
// The picture of a living thing. Its feet go where animations take them, and the rest comes after: it leans back when
// it starts, bends forward when it stops, gives way when it lands. So any emoji moves as if it had weight.
//
//   "SoftImage": { "sprite": "emoji:🐉 outline:#1a0a33,5" }          everything that an Image has, too
//   body->Push({4, 1});                                             a blow: the head goes back, then it settles
//
// It stands on the lower edge of its rectangle with whatever is solid: where its picture leaves room below, and when it
// leans, turns or lies. Clips can bend it and throw it over, too: { "move": "fallen", "keys": [[0, 0], [0.4, 1]] }

#include "engine/ui/image.h"

namespace engine {

class SoftImage final : public Image {
public:
    float softness = 1;  // 0 is a board
    float bend = 0;      // degrees to which its head leans, to the left of its picture
    float fallen = 0;    // 1: it lies there. What is long and low lies on its back, all others on their side

    void Push(Vec2 speed) { speed_ += speed; }  // of its head, in heights a second

    void OnEnable() override;
    void LateUpdate() override;
    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;

private:
    Vec2 Feet() const;  // where they are in the parent's space, in heights
    void FindEdges() const;
    // Between the ground, where the feet of its rectangle would be upright, and its lowest solid point; in the parent's
    // space. `now` is how its rectangle lies there, `turned` how its picture does.
    float Gap(const Affine& now, const Affine& turned, Vec2 size) const;

    // Of its head, beside where it would be if it were stiff; in heights, in the parent's space.
    Vec2 lag_, speed_;
    Vec2 last_feet_, feet_speed_;

    // What is solid in its picture: the ends of each row, seen from the middle, in parts of its size.
    mutable engine::Sprite measured_;
    mutable std::vector<Vec2> solid_;
    mutable bool is_low_ = false;

    DESCRIBE(SoftImage, base(Image), fields(softness, bend, fallen))
};

}  // namespace engine
