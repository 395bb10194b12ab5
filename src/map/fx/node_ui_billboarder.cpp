/*
 * Looks up the sign of each path point once, in path order, then each frame turns the signs around
 * the current point towards the camera.
 */
#include "map/fx/node_ui_billboarder.h"

#include "map/node.h"

namespace game {

REGISTER(NodeUIBillboarder)

void NodeUIBillboarder::Awake() {
    camera_ = engine::Object::FindWithTag("map_camera");
    path_ = Get<PathController>();
    auto* spline = Get<Spline>();
    if (!spline) return;
    for (const SplinePoint* point : spline->Points()) {
        const Node* node = NodeAt(*point);
        signs_.emplace_back(node ? node->GetObject()->Child(UIRootObjectName) : nullptr);
    }
}

// A sign faces the camera when the sign's z axis points away from the camera.
void NodeUIBillboarder::LateUpdate() {
    if (DisableBillboarding || !camera_ || !path_) return;
    const int here = path_->CurrentSplineIndex;
    // At index 1 of 20 with the default counts, this covers signs 0 to 5.
    const int first = std::max(here - LookBehindCount, 0),
              last = std::min(here + LookAheadCount, int(signs_.size()) - 1);
    for (int i = first; i <= last; ++i) {
        engine::Object* sign = signs_[size_t(i)];
        if (!sign) continue;
        const engine::Vec3 away = sign->Position() - camera_->Position();
        // Leaves out the height difference, so signs stay upright: x 1 and z 1 give 45 degrees.
        sign->SetRotation(engine::Quaternion::Euler({0, std::atan2(away.x, away.z) * engine::kToDegrees, 0}));
    }
}

}  // namespace game
