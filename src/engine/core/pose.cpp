#include "engine/core/pose.h"

#include <algorithm>

namespace engine {

void Poses::Set(const void* by, const Pose& pose) {
    const auto known = std::ranges::find(all_, by, &std::pair<const void*, Pose>::first);
    const bool has_no_effect = pose == Pose{.pivot = pose.pivot};
    if (known == all_.end()) {
        if (has_no_effect) return;
        all_.emplace_back(by, pose);
    } else if (has_no_effect) {
        all_.erase(known);
    } else {
        known->second = pose;
    }
    Combine();
}

const Pose* Poses::Of(const void* by) const {
    const auto known = std::ranges::find(all_, by, &std::pair<const void*, Pose>::first);
    return known == all_.end() ? nullptr : &known->second;
}

// Offsets are added up separately, so that no pose turns or scales them: a creature that is squashed while it hops
// still hops to its full height.
void Poses::Combine() {
    sum_ = Matrix();
    alpha_ = 1;
    Vec3 offset;
    for (const auto& [by, pose] : all_) {
        const Vec3 pivot = pose.pivot, scale{pose.scale.x, pose.scale.y, 1};
        const Quaternion turn = Quaternion::AxisAngle({0, 0, 1}, pose.angle);
        sum_ = sum_ * Matrix::Placed(pivot - turn * (scale * pivot), turn, scale);
        offset += pose.offset;
        alpha_ *= pose.alpha;
    }
    sum_.origin += offset;
}

}  // namespace engine
