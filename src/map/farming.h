#pragma once
// Finds out where on the map the player can win tokens of a creature, or mana stones, and takes the player there. A
// battle stops giving a creature's tokens once the player has won a certain number there. Those from ads don't count.

#include <functional>
#include <optional>
#include <string>

#include "content/tables/resource_places.h"
#include "content/types/vocabulary.h"

namespace game {
class UserData;
}

namespace game::UtilityMethods {

// A node to go to. Without a node, the player first has to open this difficulty.
struct FarmingNode {
    BattleTier Tier;
    std::optional<ResourceNodeData> Node = {};
};

// Returns a node with tokens left, at the current difficulty if possible. If the open difficulties have no tokens left,
// returns the next difficulty that the player has to open, without a node, or nullopt if all are open. Also returns
// nullopt for tokens that the map doesn't have. A player at hard difficulty is only sent back to normal battles while
// extreme difficulty is closed.
std::optional<FarmingNode> NodeAvailableForResource(unsigned resourceID, BattleTier currentTier);
std::optional<FarmingNode> GetNodeWhenInNormalMode(unsigned resourceID);
std::optional<FarmingNode> GetNodeWhenInHardMode(unsigned resourceID);
std::optional<FarmingNode> GetNodeWhenInExtremeMode(unsigned resourceID);
// Returns the first node of this difficulty that still has tokens, or nullopt.
std::optional<FarmingNode> GetAvailableNodeWithMonsterToken(const ResourceToNodeData& resourceData, BattleTier tier,
                                                            unsigned resourceID);
// Returns the number of tokens at which a battle stops giving them. Those from ads don't count. Throws
// std::out_of_range if the content has no tokens for this rarity.
int GetMaxMonsterTokenOnNode(BattleTier battleTier, const std::string& monsterRarity);
// Returns whether the battle can still give this token to the player. Only the tokens of creatures are limited.
bool HasTokensLeft(const UserData& user, BattleTier tier, int battle, unsigned token);

// Returns whether the player has reached a node with this resource at the current difficulty. Fills `tierToNode`, which
// must be empty, with the last node with this resource that the player has reached at each difficulty. If they haven't
// reached any at the current difficulty, adds the first one there whose battle isn't won at normal difficulty.
bool IsNodeAvailableForResource(unsigned resourceID, BattleTier currentTier,
                                engine::OrderedMap<BattleTier, ResourceNodeData>& tierToNode);
bool IsNodeUnlockedInChapter(int chapterIndex, int nodePID);

// Sets the difficulty that the player plays at on the map. It is stored on the server.
void ChooseTier(BattleTier tier);
// Takes the player to the node at this difficulty. If they haven't come that far, calls `callback` instead.
void SetTier(BattleTier tier, const ResourceNodeData& node, const std::function<void()>& callback = {});

}  // namespace game::UtilityMethods
