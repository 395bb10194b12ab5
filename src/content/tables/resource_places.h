#pragma once
// The places on the map where a certain resource can be won, for example the tokens of a creature. The content builder
// calculates this table from the battles.

#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

// A node whose battle gives the resource.
struct ResourceNodeData {
    int NodePID = 0;
    std::string NodeDisplayName;
    int BattlePID = 0;
    DESCRIBE(ResourceNodeData, after_read(OnAfterRead), fields(NodePID, NodeDisplayName, BattlePID))

private:
    // Replaces the text id in NodeDisplayName with its text. If it is empty, nodes after the tutorial get their number.
    void OnAfterRead();
};

struct ResourceToNodeData {
    unsigned ResourcePID = 0;
    engine::OrderedMap<BattleTier, std::vector<ResourceNodeData>> NodeIDsByBattleTier;
    DESCRIBE(ResourceToNodeData, fields(ResourcePID, NodeIDsByBattleTier))
};

}  // namespace game
