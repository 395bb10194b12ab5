#pragma once
// Turns the signs of the nodes near the camera towards it, about the vertical axis. It sits beside a path.

#include "map/path/path_controller.h"

namespace game {

class NodeUIBillboarder final : public engine::Component {
public:
    std::string UIRootObjectName = "UI";  // of the sign below each node
    int LookAheadCount = 4, LookBehindCount = 2;
    bool DisableBillboarding = false;

    void Awake() override;
    void LateUpdate() override;
    int UpdateOrder() const override { return -5; }  // after the camera

    DESCRIBE(NodeUIBillboarder, base(engine::Component),
             fields(UIRootObjectName, LookAheadCount, LookBehindCount, DisableBillboarding))

private:
    // One for each point of the path, so that they are found by its segments; null where no node stands.
    std::vector<engine::Ref<engine::Object>> signs_;
    engine::Ref<engine::Object> camera_;
    engine::Ref<PathController> path_;
};

}  // namespace game
