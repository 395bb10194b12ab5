/*
 * Checks how rolled loot becomes a list of rewards and the name of the chest they come in. Tables
 * with a fixed result stand in for random ones, so each test decides exactly what is rolled. Newer
 * tables yield rollable objects that convert themselves through IRewardConverter; older ones yield
 * entries whose type and id are translated. The shared roll arguments carry the source that the
 * rewards must report.
 */
#include "data/rules/loot_rewards.h"

#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/rules_test.h"
#include "loot/roll_table.h"
#include "loot/rollable_managers.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

// Tables that return the same for every roll.
class FixedTable final : public RollableTable {
public:
    explicit FixedTable(game::Rollables rolled) : rolled_(std::move(rolled)) {}
    game::Rollables Roll(int rollCount, engine::Random*, bool) override {
        asked = rollCount;
        return rolled_;
    }
    game::Rollables DropAll() const override { return rolled_; }
    // Keeps the roll count of the latest call, so that a test can see that the count in the
    // arguments reaches the table.
    int asked = 0;

private:
    game::Rollables rolled_;
};
// The counterpart for GetRewardsFromTable. It ignores the roll count and returns its entries once
// per call.
class FixedOldTable final : public RollTableBase {
public:
    explicit FixedOldTable(Objects rolled) : rolled_(std::move(rolled)) {}
    Objects Roll(int, engine::Random*, bool) override { return rolled_; }

private:
    Objects rolled_;
};

// A rollable that can become a reward. It passes on the source and its data unchanged, which lets
// the tests check that both arrive from the roll arguments.
class Coins final : public RollableKind<Coins>, public IRewardConverter {
    RewardData ToReward(RewardSourceType source, const std::string& data) override {
        return {.RewardType = ZXObjectType::SoftCurrency,
                .Quantity = 5,
                .TrackingSource = source,
                .TrackingSourceData = data};
    }
};
std::shared_ptr<RollableObjectBase> Chest(const std::string& name) {
    auto chest = std::make_shared<ChestReferenceRollableObject>();
    chest->Value = name;
    return chest;
}

// Minimum and maximum are equal, so the amount doesn't depend on chance.
std::shared_ptr<MonsterRewardTableObject> Entry(int type, const std::string& id, int quantity = 0) {
    auto entry = std::make_shared<MonsterRewardTableObject>();
    entry->Type = type;
    entry->ObjectID = id;
    entry->ValueMin = entry->ValueMax = quantity;
    return entry;
}

using LootRewards = RulesTest;
const RollArguments kGacha{.rewardSource = RewardSourceType::Gacha, .rewardSourceData = "17", .rollCount = 3};

}  // namespace

TEST_F(LootRewards, RewardsComeInTheLastChestThatWasRolled) {
    // Two chests surround one convertible object, and the integer at the end has no conversion.
    // One reward must remain, and the later chest, "gold", must replace "wood".
    FixedTable table(
        {Chest("wood"), std::make_shared<Coins>(), Chest("gold"), std::make_shared<IntegerRollableObject>()});
    const RolledRewards rolled = GetRewardsFromRollableTable(&table, kGacha);
    EXPECT_EQ(table.asked, 3);
    EXPECT_EQ(rolled.Chest, "gold");
    ASSERT_EQ(rolled.Rewards.size(), 1u);
    EXPECT_EQ(rolled.Rewards[0].TrackingSource, RewardSourceType::Gacha);
    EXPECT_EQ(rolled.Rewards[0].TrackingSourceData, "17");
    // Asking only for the chest's name gives the first chest in the table, not the last as a roll
    // does.
    EXPECT_EQ(GetChestNameFromRollableTable(table), "wood");

    // Without a table there are no rewards, but the chest still gets a default name.
    const RolledRewards nothing = GetRewardsFromRollableTable(nullptr, kGacha);
    EXPECT_TRUE(nothing.Rewards.empty());
    EXPECT_EQ(nothing.Chest, "ChestBaseCommon");
}

TEST_F(LootRewards, TablesGetThePlayersRecords) {
    data.UserCurrencyData = std::make_shared<UserCurrencyData>();
    FixedTable table({});
    // Conditions are looked up in the owning group, so the table needs one to receive the records.
    table.OwningGroup = std::make_shared<RollableTableGroup>();
    GetRewardsFromRollableTable(&table, kGacha);
    // Shared pointers compare by address: the group must hold the player's own record, not an
    // equal one.
    EXPECT_EQ(table.OwningGroup->GetConditionalData<UserData>(), data.UserGameData);
    EXPECT_EQ(table.OwningGroup->GetConditionalData<UserCurrencyData>(), data.UserCurrencyData);

    const auto somebody = std::make_shared<UserData>();
    RollArguments roll = kGacha;
    // A record given in the arguments takes precedence over that of the signed-in player.
    roll.conditionData = {somebody};
    GetRewardsFromRollableTable(&table, roll);
    EXPECT_EQ(table.OwningGroup->GetConditionalData<UserData>(), somebody);
}

TEST_F(LootRewards, TablesAreFoundByManagerAndName) {
    BattleRewardsRollableManager::Instance()->RollableTables["first_win"] =
        std::make_shared<FixedTable>(game::Rollables{Chest("gold"), std::make_shared<Coins>()});
    EXPECT_EQ(GetRewardsFromBattleRollableTable("first_win", kGacha).Rewards.size(), 1u);
    EXPECT_EQ(GetRewardsFromTableManager("BattleRewardsRollableManager", "first_win", kGacha)->Chest, "gold");
    // This manager is known but has no such table, which gives an empty result. The manager name
    // on the next line gives no result at all, so callers must tell the two apart.
    EXPECT_TRUE(GetRewardsFromTableManager("TeamBuildingRollableManager", "first_win", kGacha)->Rewards.empty());
    EXPECT_FALSE(GetRewardsFromTableManager("GachaRewardsRollableManager", "first_win", kGacha));
    EXPECT_EQ(GetChestNameFromBattleRollableTable("first_win"), "gold");
    // Unlike a roll without a table, the lookup of a name has no default chest.
    EXPECT_EQ(GetChestNameFromBattleRollableTable("second_win"), "");
}

TEST_F(LootRewards, OlderTablesConvertTheirEntriesToRewards) {
    MakeUpgrades();
    AddSpecies(12);
    const auto drop = Entry(ZXRollType::MonsterDrop, "12");
    drop->Level = 7;
    drop->IsPlus = true;
    // Eight entries give four rewards. The chest entry only names the chest, and the drop of
    // species 13, which isn't in the catalogue, the consumable and the egg are left out. The
    // indices below therefore don't match those of the entries.
    FixedOldTable table({Entry(ZXRollType::Monster, "12"), drop, Entry(ZXRollType::MonsterDrop, "13"),
                         Entry(ZXRollType::Consumable, "soup", 2), Entry(ZXRollType::Egg, "5", 1),
                         Entry(ZXRollType::Rune, "40", 2), Entry(ZXRollType::SP, "", 7),
                         Entry(ZXRollType::Chest, "gold")});
    const auto [rewards, chest] = GetRewardsFromTable(&table, kGacha);
    EXPECT_EQ(chest, "gold");
    ASSERT_EQ(rewards.size(), 4u);

    EXPECT_EQ(rewards[0].RewardType, ZXObjectType::Monster);
    EXPECT_EQ(rewards[0].ObjectId, 0u);
    // The details of a dropped creature travel as JSON in the metadata, so they must be parsed
    // before level and shininess can be compared.
    const auto monster = RecordFromJson<MonsterInitData>(rewards[1].RewardMetaData);
    EXPECT_EQ(monster->tid, 12u);
    EXPECT_EQ(monster->lvl, 7);
    EXPECT_TRUE(monster->IsShiny);
    EXPECT_EQ(rewards[2].RewardType, ZXObjectType::Rune);
    EXPECT_EQ(rewards[2].ObjectId, 40u);
    EXPECT_EQ(rewards[2].Quantity, 2);
    EXPECT_EQ(rewards[3].RewardType, ZXObjectType::PlayerSP);
    EXPECT_EQ(rewards[3].TrackingSource, RewardSourceType::Gacha);
    EXPECT_TRUE(GetRewardsFromTable(nullptr, kGacha).Rewards.empty());
}
