/*
 * Checks the player's collection of creatures: adding, replacing and removing them, receiving them
 * as rewards, and working out the mana stones they lack for a level-up. Creatures start as records
 * made by Stored, which go into the collection directly or as JSON inside a reward. The collection
 * and the player's records are shared objects, so the tests also read what a change leaves behind
 * there, such as the creature count and the species owned.
 */
#include "data/monsters/monster_collection.h"

#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "core/record/serialisable_data_list.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/rules/rules_test.h"
#include "engine/base/text.h"

using namespace game;

namespace {

class MonsterCollectionTest : public RulesTest {
protected:
    MonsterCollectionTest() {
        MakeUpgrades();
        // Stored uses species 3 unless told otherwise. Species 99 isn't added, so it serves as the
        // unknown one below.
        for (const unsigned pid : {3u, 4u}) AddSpecies(pid);
        Global::GConfig->MonsterStorageLimit = 3;
    }
    static std::shared_ptr<MonsterInitData> Stored(int mid, unsigned species = 3) {
        auto stored = std::make_shared<MonsterInitData>();
        stored->mid = mid;
        stored->tid = species;
        stored->lvl = 1;
        return stored;
    }
    static RewardData Reward(std::initializer_list<int> mids) {
        SerialisableDataList<MonsterInitData> list;
        for (const int mid : mids) list.Add(Stored(mid));
        // Quantity stays 1 however many creatures the list holds, so the number added depends on
        // the JSON.
        return {.RewardType = ZXObjectType::Monster, .Quantity = 1, .RewardMetaData = engine::ToJson(list)};
    }
    std::string Ids() const {
        std::string ids;
        for (const auto& monster : collection.GetMonstersList()) ids += engine::ToText(*monster->MUID) + " ";
        return ids;
    }
    MonsterCollection& collection = *MonsterCollection::Instance();
};

}  // namespace

TEST_F(MonsterCollectionTest, CreaturesAreAddedReplacedAndRemoved) {
    for (const int mid : {7, 2, 5}) EXPECT_TRUE(collection.AddMonsterData(Stored(mid, mid == 5 ? 4 : 3)));
    EXPECT_FALSE(collection.AddMonsterData(Stored(5)));
    EXPECT_EQ(user().monster_count, 3);
    EXPECT_TRUE(user().encyclopediaOwned->GetBit(4) && user().encyclopediaSeen->GetBit(4));
    // The index follows the ids, not the order 7, 2, 5 in which they were added.
    EXPECT_EQ(collection.GetMonsterDataByIndex(0)->MUID, 2);
    EXPECT_EQ(collection.GetMonsterDataByIndex(2)->MUID, 7);
    EXPECT_EQ(collection.GetMonsterDataByIndex(3), nullptr);
    EXPECT_EQ(collection.GetFirstMonsterWithTID(4)->MUID, 5);

    const auto grown = Stored(5, 4);
    grown->lvl = 9;
    EXPECT_EQ(collection.ReplaceMonsterData(grown), 5);
    EXPECT_EQ(collection.GetMonsterData(5)->Level, 9);
    // The collection keeps the very object passed in, not a copy.
    EXPECT_EQ(collection.GetMonsterInitData(5), grown);

    collection.RemoveMonsterData(7);
    collection.RemoveMonsterData(99);
    EXPECT_EQ(user().monster_count, 2);
    EXPECT_FALSE(collection.MonsterInCollection(7));
}

TEST_F(MonsterCollectionTest, CreatureOfAnUnknownSpeciesIsStoredAndDoesntBlockLoading) {
    user().monster_count = 2;
    EXPECT_TRUE(collection.AddMonsterData(Stored(0)));
    EXPECT_FALSE(collection.Loaded());
    // False doesn't mean that nothing was kept: the stored data still counts towards the two
    // creatures expected, otherwise loading would not finish.
    EXPECT_FALSE(collection.AddMonsterData(Stored(1, 99)));
    EXPECT_TRUE(collection.GetMonsterInitData(1));
    EXPECT_TRUE(collection.Loaded());
}

TEST_F(MonsterCollectionTest, SingleCreatureNeedsRoomButSeveralDont) {
    // With 0, 1 and 2 the limit of 3 is reached, so the single 3 is refused. The list of 4 and 5
    // is still taken, which makes five.
    RewardReceiver::ApplyRewards({Reward({0, 1}), Reward({2}), Reward({3}), Reward({4, 5}), {.RewardType = 7}});
    EXPECT_EQ(Ids(), "0 1 2 4 5 ");
    EXPECT_TRUE(collection.GetMonsterData(4)->New);
    collection.RemoveMonsterData(0);
    collection.RemoveMonsterData(1);
    collection.RemoveMonsterData(2);
    RewardData single = Reward({});
    // A reward can also hold one creature without a list around it.
    single.RewardMetaData = engine::ToJson(*Stored(6));
    RewardReceiver::ApplyReward(single);
    EXPECT_EQ(Ids(), "4 5 6 ");
}

TEST_F(MonsterCollectionTest, CreaturesKnowHowManyManaStonesTheyLack) {
    using Cost = LevelUpCostType;
    Add<ContentManaStoneData>(10)._Type = ElementType::Fire;
    Add<ContentManaStoneData>(11)._Type = ElementType::All;
    MonsterLevelUPCostData& costs =
        MonsterUpgradeDataTable::Instance()->ConfigData.MonsterLevelUPCosts[ContentRarity::Common];
    costs.StartManaStones = 5;
    costs.CostsByLevel = {{1, Cost::Elemental, 0, 2}, {3, Cost::Wild, 0, 7}, {4, Cost::Elemental, 0, 2}};
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // Each call builds a fresh creature outside the collection, so the results differ only by
    // level, battle progress and purse.
    const auto needed = [&](int level) {
        const auto stored = Stored(0);
        stored->grd = int(MonsterGrade::D);
        stored->lvl = level;
        return MonsterFactory::Instance()->GenerateMonsterData(stored)->NeededToLevelUp();
    };
    constexpr int kUnreachable = std::numeric_limits<int>::max();
    EXPECT_EQ(needed(2), kUnreachable) << "level-ups are still locked";
    user().SetBattleProgressBit(4, BattleTier::Normal, true, MedalQuality::Gold);
    // The starting 5 plus 2 for each of the levels 1 and 2 makes 9.
    EXPECT_EQ(needed(2), 9);
    purse.AddSubCurrency<ContentManaStoneData>(10, 11);
    // With 11 stones for a cost of 9, the result is 0 and not -2.
    EXPECT_EQ(needed(2), 0);
    EXPECT_EQ(needed(3), 7) << "this level takes wild stones";
    purse.AddSubCurrency<ContentManaStoneData>(11, 4);
    // 7 - 4 = 3, as the 11 elemental stones don't count here.
    EXPECT_EQ(needed(3), 3);
    EXPECT_EQ(needed(10), kUnreachable) << "the creature has reached the highest level of its grade";
}
