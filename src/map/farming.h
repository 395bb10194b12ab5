#pragma once
// Where on the map the player can win tokens of a creature, and the way there. Each battle gives only so many.

#include <functional>
#include <optional>
#include <string>

#include "content/tables/resource_places.h"
#include "content/types/vocabulary.h"

namespace game {
class UserData;
}

namespace game::UtilityMethods {

// A node to go to, or none: then the player has to open or play that difficulty first.
struct FarmingNode {
    BattleTier Tier;
    std::optional<ResourceNodeData> Node = {};
};

// The best node from the difficulty in which the player is; none when there is nowhere to go.
std::optional<FarmingNode> NodeAvailableForResource(unsigned resourceID, BattleTier currentTier);
std::optional<FarmingNode> GetNodeWhenInNormalMode(unsigned resourceID);
std::optional<FarmingNode> GetNodeWhenInHardMode(unsigned resourceID);
std::optional<FarmingNode> GetNodeWhenInExtremeMode(unsigned resourceID);
// The first one of a difficulty that still has tokens.
std::optional<FarmingNode> GetAvailableNodeWithMonsterToken(const ResourceToNodeData& resourceData, BattleTier tier,
                                                            unsigned resourceID);
// All that a battle ever gives. Throws std::out_of_range for a rarity without tokens.
int GetMaxMonsterTokenOnNode(BattleTier battleTier, const std::string& monsterRarity);
// Whether the player hasn't won them all yet. Tokens that are good for any creature of a rarity have no limit.
bool HasTokensLeft(const UserData& user, BattleTier tier, int battle, unsigned token);

// Whether the player has reached a node for it in his difficulty. Adds the last node that he has reached of each
// difficulty, unless the map has one, and if there is none in his own, the next that he can reach.
bool IsNodeAvailableForResource(unsigned resourceID, BattleTier currentTier,
                                engine::OrderedMap<BattleTier, ResourceNodeData>& tierToNode);
bool IsNodeUnlockedInChapter(int chapterIndex, int nodePID);

// On the map he goes on in that difficulty, also when he comes back another day.
void ChooseTier(BattleTier tier);
// Goes to the node, in that difficulty. If the player hasn't come so far, calls back instead.
void SetTier(BattleTier tier, const ResourceNodeData& node, const std::function<void()>& callback = {});

}  // namespace game::UtilityMethods
