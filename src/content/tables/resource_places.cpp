/*
 * Turns the stored name of a resource's node into display text as soon as the record is read.
 */
#include "content/tables/resource_places.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/stored_text.h"
#include "engine/base/text.h"

namespace game {

void ResourceNodeData::OnAfterRead() {
    if (!NodeDisplayName.empty())
        NodeDisplayName = LocaliseStored(NodeDisplayName);
    else if (NodePID >= Global::CConfig->LastTutorialNodeID)
        NodeDisplayName = engine::ToText(NodePID - Global::CConfig->NumTutorialNodesRemoved + 1);
}

}  // namespace game
