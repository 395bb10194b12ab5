#pragma once
// What battles and their board have in common with the rest of the game: blocks and elements, and how strong a team is
// for a battle.

#include <vector>

#include "content/types/vocabulary.h"
#include "content/util/extension_methods.h"
#include "data/records/team.h"

namespace game {

struct BattleTableEntry;

// A team beside what a battle is made for. Loot tables hold it by number.
DESCRIBED_ENUM(BattleRatingLevel, Above, Within, Below, WithinLower)

namespace UtilityMethods {

// Blocks of all elements at once are Chromatic, and their element is All. Other blocks have None.
ElementType GetElementFromBlockType(BlockType blockType);
BlockType GetBlockTypeFromElement(ElementType element);  // Inactive for elements without blocks
bool IsElementalBlockType(BlockType blockType);
bool IsObstacleBlockType(BlockType blockType);

constexpr bool IsCampaignBattle(BattleType battleType) {  // on the main path of the story
    return ExtensionMethods::IsMainNode(battleType);
}

// The average over all creatures of all teams that the catalogue knows; 0 without any.
int GetTeamRating(const std::vector<Team>& teams);
BattleRatingLevel CompareTeamRatingToBattleRating(int teamRating, const BattleTableEntry& battleEntry);
// Also tells when the team is within, but in the lower part.
BattleRatingLevel CompareTeamRatingToBattleRatingExtended(int teamRating, const BattleTableEntry& battleEntry);

}  // namespace UtilityMethods
}  // namespace game
