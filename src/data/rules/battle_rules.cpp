/*
 * Sorts blocks by element and rates teams against the range of a battle. The switch from block to
 * element is the one source for the first part: the reverse lookup and the test for elemental
 * blocks are both derived from it, so they follow when a case is added. For the second part, the
 * mean rating from GetTeamRating() is meant to be compared with the limits and the strength in a
 * BattleTableEntry.
 */
#include "data/rules/battle_rules.h"

#include "content/catalogue/monsters.h"
#include "content/tables/battle_table_entry.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/number.h"

namespace game::UtilityMethods {

ElementType GetElementFromBlockType(BlockType blockType) {
    switch (blockType) {
        case BlockType::Fire:
            return ElementType::Fire;
        case BlockType::Earth:
            return ElementType::Earth;
        case BlockType::Water:
            return ElementType::Water;
        case BlockType::Light:
            return ElementType::Light;
        case BlockType::Dark:
            return ElementType::Dark;
        case BlockType::Chromatic:
            return ElementType::All;
        default:
            return ElementType::None;
    }
}

BlockType GetBlockTypeFromElement(ElementType element) {
    // The elemental test matters for None: without it, the first block that has no element would
    // match, whichever that is, instead of the search ending at Inactive.
    for (BlockType block : engine::EnumValues<BlockType>())
        if (IsElementalBlockType(block) && GetElementFromBlockType(block) == element) return block;
    return BlockType::Inactive;
}

bool IsElementalBlockType(BlockType blockType) {
    return GetElementFromBlockType(blockType) != ElementType::None;
}

bool IsObstacleBlockType(BlockType blockType) {
    return blockType == BlockType::Rock || blockType == BlockType::Ice;
}

int GetTeamRating(const std::vector<Team>& teams) {
    // Both totals run across all teams, so this is a mean per creature, not a mean of team means:
    // 100 and 200 in one team and 600 in another give 300, not 375.
    int sum = 0, count = 0;
    for (const Team& team : teams) {
        for (const auto& monster : team.MonsterDataList) {
            if (!monster->Content()) continue;
            sum += MonsterFactory::CalculateBoostedRating(*monster);
            ++count;
        }
    }
    return count > 0 ? engine::RoundToInt(float(sum) / float(count)) : 0;
}

BattleRatingLevel CompareTeamRatingToBattleRating(int teamRating, const BattleTableEntry& battleEntry) {
    // Both limits belong to the range: for 100 to 200, ratings of 100 and 200 are Within.
    if (teamRating > battleEntry.MaxRating()) return BattleRatingLevel::Above;
    if (teamRating < battleEntry.MinRating()) return BattleRatingLevel::Below;
    return BattleRatingLevel::Within;
}

BattleRatingLevel CompareTeamRatingToBattleRatingExtended(int teamRating, const BattleTableEntry& battleEntry) {
    const BattleRatingLevel level = CompareTeamRatingToBattleRating(teamRating, battleEntry);
    // With a range of 100 to 200 and a strength of 150, 149 becomes WithinLower and 150 stays
    // Within.
    const bool lower = level == BattleRatingLevel::Within && teamRating < battleEntry.Strength();
    return lower ? BattleRatingLevel::WithinLower : level;
}

}  // namespace game::UtilityMethods
