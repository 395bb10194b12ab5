#pragma once
// Rewards as text, the way content files have them:
//
//   "SoftCurrency,100|Consumable,2,4711|Monster,12,5:2"
//
// Each reward has its type (see ZXObjectType), the quantity, and if necessary the object's id. A creature has its
// species, then level and grade, and optionally ":0:true:0.25": whether it is shiny, and its boost. An incubator has
// only its id. Bars or line breaks separate rewards; spaces are ignored.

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

// Skips rewards that this player can't get now. Throws std::invalid_argument if a quantity, an item's id or a species
// is missing, or if a quantity or species isn't a whole number (tokens of creatures then count as 0). Other entries
// that can't be read are skipped.
std::vector<RewardData> GetRewardsFromString(std::string_view str, RewardSourceType source,
                                             const std::string& sourceData = {});
// `canCache` becomes false if the result depends on the player's house or seasonal event, because these change.
std::vector<RewardData> GetRewardsFromString(std::string_view str, bool& canCache, RewardSourceType source,
                                             const std::string& sourceData = {});
std::string GetRewardStringFromRewards(const std::vector<RewardData>& rewards);

// ---- Creatures ----

// Creates a creature; null if there is no such species. Its grade is `grade`, or GetGradeForRarityLevel() of the
// MonsterUpgradeDataTable if that is higher. Unless `forceLevel` is set, its level is clamped to the range of its
// grade.
std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(unsigned pid, int level, int grade, bool forceLevel);
std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(const ContentMonsterData& baseData, int level,
                                                                  int grade, bool forceLevel);
std::shared_ptr<MonsterInitData> GenerateMonsterFromDrop(const IntegerValueObject& drop, int level, int grade);
ContentRarity GetMonsterRarity(unsigned pid);  // Invalid if there is no such species

// ---- The stash ----

RecordList<PendingRewardsData> GetPendingRewards(const std::vector<RewardData>& rewards, const std::string& message);
// If the collection is full with `monsterCount` creatures, returns an entry for the stash, else null.
std::shared_ptr<PendingRewardsData> GetPendingRewardFromMonster(int monsterCount, const RewardData& reward);

// Returns the rarity of an item, or of a kind of currency; always Common for creatures and their tokens. Throws
// std::out_of_range for an item that doesn't exist.
ContentRarity GetRarity(int objectType, unsigned objectId);

}  // namespace UtilityMethods
}  // namespace game
