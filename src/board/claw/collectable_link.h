#pragma once
// Ties a collectable to another one by a joint that can break. As long as it holds, both are processed together.

#include "board/core/collectable.h"
#include "engine/physics/joint.h"

namespace game {

class CollectableLink final : public engine::Component, public engine::IJointBreakHandler2D {
public:
    engine::Ref<ICollectable> ConnectedCollectable;
    engine::Ref<engine::HingeJoint2D> ConnectingJoint;  // stands on one of the two; both links name it

    void OnJointBreak(engine::Joint2D& joint) override;

    DESCRIBE(CollectableLink, base(Component), fields(ConnectedCollectable, ConnectingJoint))
};

}  // namespace game
