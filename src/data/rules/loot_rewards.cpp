/*
 * Rolls a loot table, found by name in a manager or passed in directly, and turns what drops into
 * rewards with a chest to show them in. The named functions share one template and end in
 * GetRewardsFromRollableTable, which first hands the roll's data to the table's group. Older
 * tables take a separate path, where each drop is converted here by its type. The remaining
 * functions inspect a table without rolling it.
 */
#include "data/rules/loot_rewards.h"

#include <algorithm>

#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/text.h"
#include "loot/loot_extensions.h"
#include "loot/reward_rollables.h"
#include "loot/roll_table.h"
#include "loot/rollable_managers.h"

namespace game::UtilityMethods {
namespace {

void TellGroup(RollableTableGroup& group, const RollArguments& roll) {
    for (const auto& data : roll.valueData) group.SetValueData(data);
    for (const auto& data : roll.conditionData) group.SetConditionalData(data);
    // The caller's condition data replaces the player's records instead of adding to them. Without
    // a data layer there are no records to offer, so the group gets none.
    if (!roll.conditionData.empty() || DataLayer::IsNull()) return;
    group.SetConditionalData(DataLayer::Instance()->UserGameData);
    group.SetConditionalData(DataLayer::Instance()->UserCurrencyData);
}

template <class Manager>
RolledRewards RollTableOf(const std::string& table, const RollArguments& roll) {
    // A name that the manager doesn't know may give a null table, which the callee answers with an
    // empty result.
    return GetRewardsFromRollableTable(Manager::Instance()->GetTable(table).get(), roll);
}

template <class Manager>
std::string ChestOf(const std::string& name) {
    const auto table = Manager::Instance()->GetTable(name);
    return table ? GetChestNameFromRollableTable(*table) : "";
}

// ---- The older tables ----

using Roll = ZXRollType;

// Returns nullopt if the drop doesn't name a creature.
std::optional<RewardData> MonsterReward(const IntegerValueObject& drop, int level, MonsterGrade grade, bool shiny) {
    const auto monster = GenerateMonsterFromDrop(drop, level, int(grade));
    if (!monster) return {};
    monster->IsShiny = shiny;
    return RewardData{.Quantity = 1, .RewardMetaData = engine::ToJson(*monster)};
}

// Fills in only what depends on the kind of drop; GetRewardsFromTable adds the type and the
// source. Returns nullopt for a drop that gives no reward of its own.
std::optional<RewardData> ToReward(const RollTableObjectBase& rolled, engine::Random* rng) {
    const auto* value = dynamic_cast<const IntegerValueObject*>(&rolled);
    if (!value) return {};
    switch (rolled.Type) {
        case Roll::Monster:
            // A plain creature entry carries no details, so it starts at level 1 without a grade
            // and is never shiny. MonsterDrop entries bring their own values.
            return MonsterReward(*value, 1, MonsterGrade::Unset, false);
        case Roll::MonsterDrop: {
            const auto* drop = dynamic_cast<const MonsterRewardTableObject*>(value);
            return drop ? MonsterReward(*drop, drop->Level, drop->Grade, drop->IsPlus) : std::nullopt;
        }
        case Roll::SoftCurrency:
        case Roll::HardCurrency:
        case Roll::SP:
        case Roll::FactionRep:
        case Roll::Trophy:
            // These kinds need no ObjectId, because the reward type alone tells what the player
            // gets.
            return RewardData{.Quantity = value->GetRandomValueInRange(rng)};
        case Roll::Consumable:
        case Roll::ManaStone:
        case Roll::Rune:
        case Roll::Incubator:
        case Roll::MonsterToken: {
            // The ID is stored as text. If it isn't a number, the drop is left out, since a reward
            // without its ID wouldn't say which item is meant.
            const auto id = engine::ParseNumber<unsigned>(value->ObjectID);
            if (!id) return {};
            return RewardData{.Quantity = value->GetRandomValueInRange(rng), .ObjectId = *id};
        }
        default:
            return {};
    }
}

}  // namespace

RolledRewards GetRewardsFromRollableTable(RollableTable* rollTable, const RollArguments& roll) {
    RolledRewards result;
    if (!rollTable) return result;
    // Must come before Roll, because entries and their conditions read this data while the table
    // is rolled.
    if (rollTable->OwningGroup) TellGroup(*rollTable->OwningGroup, roll);
    std::string chest;
    result.Rewards = ExtensionMethods::ToRewards(rollTable->Roll(roll.rollCount, roll.rng), chest, roll.rewardSource,
                                                 roll.rewardSourceData);
    // If the roll names no chest, the default one from RolledRewards stays.
    if (!chest.empty()) result.Chest = chest;
    return result;
}

RolledRewards GetRewardsFromTable(RollTableBase* rollTable, const RollArguments& roll) {
    RolledRewards result;
    if (!rollTable) return result;
    for (const auto& rolled : rollTable->Roll(roll.rollCount, roll.rng)) {
        // A chest only decides how the rewards are shown: ToReward returns nullopt for it, so it
        // has to be noted before the loop skips it. If several chests drop, the last one counts.
        if (rolled->Type == Roll::Chest) result.Chest = rolled->ObjectID;
        // Amounts come from the same generator as the roll. Two sides with equal seeds therefore
        // draw equal amounts, as long as the order of the draws stays the same.
        auto reward = ToReward(*rolled, roll.rng);
        if (!reward) continue;
        reward->RewardType = ZXObjectType::FromRollType(rolled->Type);
        reward->TrackingSource = roll.rewardSource;
        reward->TrackingSourceData = roll.rewardSourceData;
        result.Rewards.push_back(std::move(*reward));
    }
    return result;
}

RolledRewards GetRewardsFromBattleRollableTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<BattleRewardsRollableManager>(table, roll);
}
RolledRewards GetRewardsFromTeamBuildingRollableTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<TeamBuildingRollableManager>(table, roll);
}
RolledRewards GetRewardsFromTokenMonsterSummonTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<TokenMonsterSummonRollableManager>(table, roll);
}
RolledRewards GetRewardsFromSeasonalEventTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<SeasonalEventRollableManager>(table, roll);
}
RolledRewards GetRewardsFromGachaTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<GachaRewardsRollableManager>(table, roll);
}
RolledRewards GetRewardsFromQuestObjectiveTable(const std::string& table, const RollArguments& roll) {
    return RollTableOf<ObjectivesRollableManager>(table, roll);
}

// Nullopt means that the manager isn't supported, while a result without rewards means that the
// table was missing or dropped nothing.
std::optional<RolledRewards> GetRewardsFromTableManager(std::string_view manager, const std::string& table,
                                                        const RollArguments& roll) {
    if (manager == "BattleRewardsRollableManager") return GetRewardsFromBattleRollableTable(table, roll);
    if (manager == "TeamBuildingRollableManager") return GetRewardsFromTeamBuildingRollableTable(table, roll);
    if (manager == "TokenMonsterSummonRollableManager") return GetRewardsFromTokenMonsterSummonTable(table, roll);
    return {};
}

std::string GetChestNameFromRollableTable(const RollableTable& table) {
    // Looks through everything the table can drop, so the answer doesn't depend on luck. The first
    // chest wins.
    for (const auto& rollable : table.DropAll())
        if (const auto* chest = dynamic_cast<const ChestReferenceRollableObject*>(rollable.get())) return chest->Value;
    return {};
}
std::string GetChestNameFromBattleRollableTable(const std::string& table) {
    return ChestOf<BattleRewardsRollableManager>(table);
}
std::string GetChestNameFromTBRollableTable(const std::string& table) {
    return ChestOf<TeamBuildingRollableManager>(table);
}

bool OpensWithoutKey(const std::string& table) {
    const auto chest = BattleRewardsRollableManager::Instance()->GetTable(table);
    // One entry must meet both conditions: a creature that only may drop doesn't open the chest,
    // nor does a certain drop of another kind. An unknown table gives false.
    return chest && std::ranges::any_of(chest->Rollables, [](const auto& rollable) {
               return rollable->AlwaysDrop && dynamic_cast<const MonsterRollableObject*>(rollable.get());
           });
}

}  // namespace game::UtilityMethods
