#pragma once
// Turns the signs of the nodes near the camera towards it, about the vertical axis. Belongs on the object of a path.

#include "map/path/path_controller.h"

namespace game {

class NodeUIBillboarder final : public engine::Component {
public:
    std::string UIRootObjectName = "UI";  // name of the sign, which is a child of the node
    int LookAheadCount = 4, LookBehindCount = 2;
    bool DisableBillboarding = false;

    void Awake() override;
    void LateUpdate() override;
    int UpdateOrder() const override { return -5; }  // after the camera

    DESCRIBE(NodeUIBillboarder, base(engine::Component),
             fields(UIRootObjectName, LookAheadCount, LookBehindCount, DisableBillboarding))

private:
    // One for each point of the path, so that CurrentSplineIndex finds its sign; null if the point has none.
    std::vector<engine::Ref<engine::Object>> signs_;
    engine::Ref<engine::Object> camera_;
    engine::Ref<PathController> path_;
};

}  // namespace game
