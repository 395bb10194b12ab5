/*
 * Turns one roll of a loot table into the contents of a set: a chest template and a list of
 * rewards. GetSet() draws the entries and passes those with a value to ToReward(), which builds
 * creatures through Monster() and copies amounts and item ids for the rest. GetSetData() starts
 * from that result and lets the set's own chest win.
 */
#include "loot/set_tables.h"

#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/rules/reward_strings.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"

namespace game {

SYSTEM(SetTables)
namespace {

using Type = ZXRollType;

// A MonsterRewardTableObject brings its own level, grade and shininess, so `level` is ignored for
// it, unless the entry's type is Monster.
std::shared_ptr<MonsterInitData> Monster(const IntegerValueObject& entry, int level) {
    const auto* drop = dynamic_cast<const MonsterRewardTableObject*>(&entry);
    if (entry.Type == Type::Monster || !drop) return UtilityMethods::GenerateMonsterFromDrop(entry, level, -1);
    const auto monster = UtilityMethods::GenerateMonsterFromDrop(entry, drop->Level, int(drop->Grade));
    if (monster) monster->IsShiny = drop->IsPlus;
    return monster;
}

// Empty for entries that can't be part of a set.
std::optional<RewardData> ToReward(const IntegerValueObject& entry, int monster_level) {
    RewardData reward{.RewardType = ZXObjectType::FromRollType(entry.Type),
                      .Quantity = entry.ValueMin,
                      .TrackingSource = RewardSourceType::Set};
    switch (entry.Type) {
        case Type::Monster:
        case Type::MonsterDrop: {
            const auto monster = Monster(entry, monster_level);
            if (!monster) return std::nullopt;
            reward.RewardType = ZXObjectType::Monster;
            // One entry gives one creature, whatever its ValueMin. The creature itself travels as
            // JSON in the metadata.
            reward.Quantity = 1;
            reward.RewardMetaData = engine::ToJson(*monster);
            return reward;
        }
        case Type::SoftCurrency:
        case Type::HardCurrency:
        case Type::Key:
        case Type::RaidTicket:
        case Type::Trophy:
            return reward;
        case Type::Consumable:
        case Type::ManaStone:
        case Type::Rune:
        case Type::MonsterToken: {
            // An entry whose ObjectID isn't a number is left out of the set, as the reward would
            // not say which item it is.
            const auto id = engine::ParseNumber<unsigned>(entry.ObjectID);
            if (!id) return std::nullopt;
            reward.ObjectId = *id;
            return reward;
        }
        default:
            return std::nullopt;
    }
}

}  // namespace

SetData SetTables::GetSet(const std::string& rollTable, int seed, int monsterLevel) const {
    SetData set;
    const auto table = GetTable(rollTable);
    if (!table) return set;
    engine::Random generator(seed);
    for (const auto& entry : table->Roll(1, seed != 0 ? &generator : nullptr)) {
        // If several chests drop, the last one counts. ToReward() has no case for chests, so they
        // never become rewards.
        if (entry->Type == Type::Chest) set.ChestTemplate = entry->ObjectID;
        const auto* value = dynamic_cast<const IntegerValueObject*>(entry.get());
        if (auto reward = value ? ToReward(*value, monsterLevel) : std::nullopt)
            set.Rewards.push_back(std::move(*reward));
    }
    return set;
}

SetData SetTables::GetSetData(const ContentSetData& set, int seed, int monsterLevel) const {
    SetData data = GetSet(set.RollTable, seed, monsterLevel);
    if (!set.ChestPrefab.empty()) data.ChestTemplate = set.ChestPrefab;
    return data;
}

}  // namespace game
