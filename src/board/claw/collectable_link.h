#pragma once
// Links a collectable to another one by a joint that can break. Until it breaks, both are processed together.

#include "board/core/collectable.h"
#include "engine/physics/joint.h"

namespace game {

class CollectableLink final : public engine::Component, public engine::IJointBreakHandler2D {
public:
    engine::Ref<ICollectable> ConnectedCollectable;
    engine::Ref<engine::HingeJoint2D> ConnectingJoint;  // on one of the two; the links of both refer to it

    void OnJointBreak(engine::Joint2D& joint) override;

    DESCRIBE(CollectableLink, base(Component), fields(ConnectedCollectable, ConnectingJoint))
};

}  // namespace game
