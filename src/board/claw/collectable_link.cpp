/*
 * Cuts a link on both sides when its joint breaks; the partner goes first, because it is found
 * through ConnectedCollectable.
 */
#include "board/claw/collectable_link.h"

namespace game {

REGISTER(CollectableLink)

void CollectableLink::OnJointBreak(engine::Joint2D& joint) {
    if (ConnectingJoint.Get() != &joint) return;
    if (ConnectedCollectable)
        for (CollectableLink* link : ConnectedCollectable->GetObject()->GetAll<CollectableLink>())
            if (link->ConnectingJoint.Get() == &joint) link->ConnectedCollectable = nullptr;
    ConnectedCollectable = nullptr;
}

}  // namespace game
