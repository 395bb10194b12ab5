#pragma once
// Rules about battles that other parts of the game share: blocks and their elements, and the strength of teams.

#include <vector>

#include "content/types/vocabulary.h"
#include "content/util/extension_methods.h"
#include "data/records/team.h"

namespace game {

struct BattleTableEntry;

// How a team's rating compares with the range that a battle is made for. Published loot tables store these by number.
DESCRIBED_ENUM(BattleRatingLevel, Above, Within, Below, WithinLower)

namespace UtilityMethods {

// Chromatic blocks belong to all elements at once, so their element is All. Blocks without an element have None.
ElementType GetElementFromBlockType(BlockType blockType);
BlockType GetBlockTypeFromElement(ElementType element);  // Inactive for elements without blocks
bool IsElementalBlockType(BlockType blockType);
bool IsObstacleBlockType(BlockType blockType);

constexpr bool IsCampaignBattle(BattleType battleType) {  // on the main path of the story
    return ExtensionMethods::IsMainNode(battleType);
}

// The mean over all creatures that the catalogue knows; 0 if there are none.
int GetTeamRating(const std::vector<Team>& teams);
BattleRatingLevel CompareTeamRatingToBattleRating(int teamRating, const BattleTableEntry& battleEntry);
// Also distinguishes teams in the lower part of the range: WithinLower.
BattleRatingLevel CompareTeamRatingToBattleRatingExtended(int teamRating, const BattleTableEntry& battleEntry);

}  // namespace UtilityMethods
}  // namespace game
