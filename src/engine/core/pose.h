#pragma once
// A pose moves an object temporarily, for an animation, a hop or a shaking stage. Each of these sets a pose of its own,
// and all poses of an object are combined. They don't change its LocalPosition, LocalRotation and LocalScale.
//
//   object->SetPose(this, {.scale = {1.1f, 0.9f}, .pivot = {0, -64}});      // squashed, the feet stay on the ground
//   object->SetPose(this, {});                                              // removes the pose
//
// Ready-made movements are in anim/motion.h.

#include <vector>

#include "engine/base/transform.h"

namespace engine {

struct Pose {
    Vec3 offset;      // in the object's local space
    float angle = 0;  // degrees
    Vec2 scale{1, 1};
    Vec2 pivot;       // the point that stays fixed while the object turns or scales
    float alpha = 1;  // opacity of the object and its children

    bool operator==(const Pose&) const = default;
};

// All poses of one object. `by` is the address of whatever has set a pose.
class Poses {
public:
    void Set(const void* by, const Pose& pose);  // a pose without effect is removed
    const Pose* Of(const void* by) const;        // null: no pose set by it
    bool Empty() const { return all_.empty(); }
    const Matrix& Sum() const { return sum_; }
    float Alpha() const { return alpha_; }

private:
    void Combine();

    std::vector<std::pair<const void*, Pose>> all_;
    Matrix sum_;
    float alpha_ = 1;
};

}  // namespace engine
