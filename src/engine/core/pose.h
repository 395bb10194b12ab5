#pragma once
// What moves an object for the time being: an animation, a hop, a shaking stage. Each of them has a pose of its own,
// and those of an object add up; where it really is, and what others read and set, stays as it was.
//
//   object->SetPose(this, {.scale = {1.1f, 0.9f}, .pivot = {0, -64}});      // squashed, the feet stay on the ground
//   object->SetPose(this, {});                                              // at rest again
//
// Ready-made ones are in anim/motion.h.

#include <vector>

#include "engine/base/transform.h"

namespace engine {

struct Pose {
    Vec3 offset;      // in the object's own directions and size
    float angle = 0;  // degrees
    Vec2 scale{1, 1};
    Vec2 pivot;       // the point that stays where it is when the object turns and changes its size
    float alpha = 1;  // of the object and of everything below it

    bool operator==(const Pose&) const = default;
};

// All poses of one object, by whoever holds them.
class Poses {
public:
    void Set(const void* by, const Pose& pose);  // one at rest leaves
    const Pose* Of(const void* by) const;        // none: at rest
    bool Empty() const { return all_.empty(); }
    const Matrix& Sum() const { return sum_; }
    float Alpha() const { return alpha_; }

private:
    void Add();

    std::vector<std::pair<const void*, Pose>> all_;
    Matrix sum_;
    float alpha_ = 1;
};

}  // namespace engine
