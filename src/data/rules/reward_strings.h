#pragma once
// Rewards as content files write them, many in one text:
//
//   "SoftCurrency,100|Consumable,2,4711|Monster,12,5:2"
//
// Each is a kind (see ZXObjectType), how many, and which one. Of a creature it is the species, then level and grade,
// and if there is more to say ":0:true:0.25": whether it is shiny, and its boost. Bars or line breaks stand between
// rewards; blanks don't count.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/records/monster_init_data.h"
#include "data/records/pending_rewards_data.h"

namespace game {

class ContentMonsterData;
struct IntegerValueObject;

namespace UtilityMethods {

// What is no reward, or is not for this player now, is left out. A quantity or a species that is missing or no whole
// number throws std::invalid_argument: half of what was promised would be wrong.
std::vector<RewardData> GetRewardsFromString(std::string_view str, RewardSourceType source,
                                             const std::string& sourceData = {});
// `canCache`: whether the next reading will give the same. What is for members of a house or a seasonal event may not.
std::vector<RewardData> GetRewardsFromString(std::string_view str, bool& canCache, RewardSourceType source,
                                             const std::string& sourceData = {});
std::string GetRewardStringFromRewards(const std::vector<RewardData>& rewards);

// ---- Creatures ----

// Of at least the grade that its level takes. Unless forced, the level stays within what its grade allows.
// Null when there is no such species.
std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(unsigned pid, int level, int grade, bool forceLevel);
std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(const ContentMonsterData& baseData, int level,
                                                                  int grade, bool forceLevel);
std::shared_ptr<MonsterInitData> GenerateMonsterFromDrop(const IntegerValueObject& drop, int level, int grade);
ContentRarity GetMonsterRarity(unsigned pid);  // Invalid when there is no such species

// ---- The stash ----

RecordList<PendingRewardsData> GetPendingRewards(const std::vector<RewardData>& rewards, const std::string& message);
// For a creature that finds the collection full, with so many in it; else null.
std::shared_ptr<PendingRewardsData> GetPendingRewardFromMonster(int monsterCount, const RewardData& reward);

// How grand a reward looks on its card. Throws std::out_of_range for an item that doesn't exist.
ContentRarity GetRarity(int objectType, unsigned objectId);

}  // namespace UtilityMethods
}  // namespace game
