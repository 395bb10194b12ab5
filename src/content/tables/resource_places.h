#pragma once
// Where on the map something special can be won, tokens of a creature for example: the rows of a table that the content
// builder works out from the battles.

#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

// A node whose battle gives it.
struct ResourceNodeData {
    int NodePID = 0;
    std::string NodeDisplayName;
    int BattlePID = 0;
    DESCRIBE(ResourceNodeData, after_read(OnAfterRead), fields(NodePID, NodeDisplayName, BattlePID))

private:
    void OnAfterRead();  // the name is a text's id at first; nodes without one are called by their number
};

struct ResourceToNodeData {
    unsigned ResourcePID = 0;
    engine::OrderedMap<BattleTier, std::vector<ResourceNodeData>> NodeIDsByBattleTier;
    DESCRIBE(ResourceToNodeData, fields(ResourcePID, NodeIDsByBattleTier))
};

}  // namespace game
