/*
 * Checks how a loot table is flattened into a list of drop chances, inner tables included, and how
 * rolled objects are turned into rewards. The tables and objects are built by hand. ToRewards()
 * also reports a chest's name through its second argument, which it overwrites even if the list is
 * empty.
 */
#include "loot/loot_extensions.h"

#include <gtest/gtest.h>

#include "loot/rollable_kinds.h"

using namespace game;
using namespace game::ExtensionMethods;

namespace {

std::shared_ptr<RollTableObjectBase> Item(const std::string& id, float weight, int type = 6) {
    auto item = std::make_shared<RollTableObjectBase>();
    item->ObjectID = id;
    item->DropWeight = weight;
    item->AlwaysDrop = weight == 0;
    item->Type = type;
    return item;
}

class Coins : public RollableKind<Coins>, public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& data) override {
        return {.RewardType = 3, .Quantity = 5, .TrackingSource = source, .TrackingSourceData = data};
    }
};

std::shared_ptr<ChestReferenceRollableObject> Chest(const std::string& name) {
    auto chest = std::make_shared<ChestReferenceRollableObject>();
    chest->Value = name;
    return chest;
}

}  // namespace

TEST(LootExtensions, ChancesOfInnerTablesAreMultiplied) {
    auto inner = std::make_shared<RollTableBase>();
    inner->TotalWeight = 2;
    inner->Contents = {Item("x", 1), Item("y", 1, 9)};
    auto reference = std::make_shared<RollTableReferenceObject>();
    reference->DropWeight = 2;
    reference->LootTable = inner;

    RollTableBase table;
    table.TotalWeight = 8;
    // The weights 1 + 3 + 2 + 2 make up the total of 8. Both entries of "a" are added up: (1 + 2)
    // / 8 = 0.375. The reference has 2 / 8 = 0.25, which its table splits evenly between x and y.
    table.Contents = {Item("a", 1), Item("b", 3), Item("always", 0), reference, Item("a", 2)};
    using Chances = std::vector<RollTableItemChanceData>;
    EXPECT_EQ(GetDropChancesFromTable(table),
              (Chances{{"a", 0.375f}, {"b", 0.375f}, {"always", 1}, {"x", 0.125f}, {"y", 0.125f}}));
    // Only y has type 9. Its chance still refers to the whole table and isn't scaled up when other
    // types are left out.
    EXPECT_EQ(GetDropChancesFromTable(table, 1, 9), (Chances{{"y", 0.125f}}));
}

TEST(LootExtensions, LastNamedChestIsUsed) {
    std::string chest = "old";
    const auto rewards =
        ToRewards({Chest("wood"), std::make_shared<Coins>(), Chest("gold"), std::make_shared<IntegerRollableObject>()},
                  chest, RewardSourceType::Quest, "17");
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_EQ(rewards[0].TrackingSource, RewardSourceType::Quest);
    EXPECT_EQ(rewards[0].TrackingSourceData, "17");
    EXPECT_EQ(chest, "gold");
    EXPECT_TRUE(ToRewards({}, chest, RewardSourceType::Quest).empty());
    EXPECT_EQ(chest, "");
}
