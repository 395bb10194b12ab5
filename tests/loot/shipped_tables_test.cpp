// The shipped loot tables, as the game loads them.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "game_test.h"
#include "loot/loot_tables.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_metas.h"
#include "loot/set_tables.h"

using namespace game;

namespace {

// Starts the whole game and checks the loot tables it ships with: that rolls repeat for a seed,
// that tables fit together, and that the named ones exist. Loading runs in the background, so the
// set-up waits for all managers and the collection tables before it takes the first battle and the
// player's data as input for rolls. Tests copy these shared arguments and add their own generator.
// Whatever the set-up doesn't wait for, such as the older tables, has to be awaited in the test
// itself.
class ShippedTables : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        ASSERT_TRUE(RunUntil([&] {
            return std::ranges::all_of(Managers(), &RollableManager::IsInitialised) &&
                   CollectionRollTables::Instance()->IsLoaded;
        }));
        // Guards the access to the first entry on the next line.
        ASSERT_FALSE(BattlesDataTable::Instance()->Entries.Empty());
        const auto battle = BattlesDataTable::Instance()->Entries.At(0).second;
        // Can only be filled in here, after loading. The battle is passed twice, once for objects
        // that take values from it and once for conditions.
        roll_.valueData = {battle, std::make_shared<SeededRarityData>()};
        roll_.conditionData = {DataLayer::Instance()->UserGameData, DataLayer::Instance()->UserCurrencyData, battle};
    }
    // Written out by hand: a manager that isn't in this list is neither awaited nor rolled by the
    // tests.
    static std::vector<RollableManager*> Managers() {
        return {BattleRewardsRollableManager::Instance(),    EggHatchingRollableManager::Instance(),
                MonthlyBundlesRollableManager::Instance(),   GeneratorRollableManager::Instance(),
                ObjectivesRollableManager::Instance(),       TokenMonsterSummonRollableManager::Instance(),
                DailySpinRewardsRollableManager::Instance(), SeasonalEventRollableManager::Instance(),
                ShopDailyItemsRollableManager::Instance(),   GachaRewardsRollableManager::Instance(),
                TeamBuildingRollableManager::Instance()};
    }
    RollArguments roll_{.rewardSource = RewardSourceType::Battle};
};

}  // namespace

TEST_F(ShippedTables, SameSeedGivesTheSameLootOnClientAndServer) {
    const engine::LogCapture log;
    for (const RollableManager* manager : Managers()) {
        EXPECT_FALSE(manager->RollableTables.Empty()) << manager->FileName();
        for (const auto& [name, table] : manager->RollableTables) {
            // Each call has its own generator and its own copy of the arguments, so two calls with
            // one seed start out equal. The copy also keeps a pointer to the local generator out
            // of the shared arguments.
            const auto rewards = [&](int seed) {
                engine::Random rng(seed);
                RollArguments roll = roll_;
                roll.rng = &rng;
                roll.rollCount = 3;
                // Comparing the JSON text covers every field that is written out, not only which
                // reward dropped.
                return engine::ToJson(UtilityMethods::GetRewardsFromRollableTable(table.get(), roll).Rewards);
            };
            std::string all;
            for (int seed = 1; seed <= 30; ++seed) {
                const std::string on_client = rewards(seed);
                // An object that drew from the shared generator instead of the one in the
                // arguments would now give different loot and be noticed.
                engine::RandomDouble();  // the server's shared generator is in another state than the client's
                EXPECT_EQ(rewards(seed), on_client) << name << ", seed " << seed;
                all += on_client;
            }
            const bool is_index = name == "DailySpinIndex";  // this table only says which slot wins
            // Looks at all 30 seeds together, because a single roll may rightly give nothing.
            EXPECT_EQ(engine::Contains(all, "RewardType"), !is_index) << name;
        }
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST_F(ShippedTables, TablesOfAChapterReplaceAllOthers) {
    BattleRewardsRollableManager& battles = *BattleRewardsRollableManager::Instance();
    const auto chapter = std::make_shared<RollableTableGroup>();
    // Borrows one file from an existing group, so the chapter has content that is known to ship.
    chapter->TableFiles = {battles.RollableTableGroups.At(0).second->TableFiles.at(0)};
    battles.RollableTableGroups["Chapter_1"] = chapter;
    // Without more than one table at the start, the wait below could succeed before anything was
    // replaced.
    ASSERT_GT(battles.RollableTables.Size(), 1u);
    battles.LoadGroupForChapterFireAndForget(0);  // chapter 0 counts as 1
    // The call above returns before the tables are loaded. Reaching exactly 1 shows that the old
    // tables were removed and not merely added to.
    EXPECT_TRUE(RunUntil([&] { return battles.RollableTables.Size() == 1; }));
}

TEST_F(ShippedTables, DailyWheelHasAPrizeForEachPosition) {
    // Begins each roll with the same seed, so the results don't depend on the order of calls.
    const auto roll = [](const char* table) {
        engine::Random rng(7);
        return DailySpinRewardsRollableManager::Instance()->GetTable(table)->Roll(1, &rng);
    };
    // A set, so a token offered twice would make it smaller than 3.
    std::set<int> tokens;
    for (const auto& token : roll("_Daily_Spin_Tokens"))
        tokens.insert(dynamic_cast<const MonsterTokenRollableObject&>(*token).PID);
    EXPECT_EQ(tokens.size(), 3u);
    const size_t prizes = roll("DailySpin").size();
    // DropAll covers every index the wheel could land on, not just one that a roll happens to
    // pick. With 8 prizes, for example, 0 to 7 are valid. The cast turns a negative index into a
    // huge number, which fails too.
    for (const auto& index : DailySpinRewardsRollableManager::Instance()->GetTable("DailySpinIndex")->DropAll())
        EXPECT_LT(size_t(dynamic_cast<const IntegerRollableObject&>(*index).Value), prizes);
}

TEST_F(ShippedTables, DailyShopItemsHavePrices) {
    // Asks for as many items as the shop shows and expects exactly that many, so a table that runs
    // out early is noticed as well.
    const auto check = [](const char* table, size_t count) {
        const auto items = ShopDailyItemsRollableManager::Instance()->GetTable(table)->Roll(int(count));
        EXPECT_EQ(items.size(), count) << table;
        for (const auto& item : items) EXPECT_TRUE(item->GetMeta<DailyStoreItemRollableMetaData>()) << table;
    };
    check("ManaStonesDailyWeekdays", 5);
    check("ManaStonesDailyWeekend", 2);
    check("DailyItemsRoot", 5);
}

TEST_F(ShippedTables, ChancesOfAHatcheryAddUpTo100) {
    for (const char* table : {"village_hatch", "good_hatch"}) {
        float sum = 0;
        const auto gacha = GachaRewardsRollableManager::Instance()->GetTable(table);
        // Takes only the objects that carry a chance for display. Their weights have to add up to
        // 100 so that each can be read as a percentage.
        for (const auto& rarity : gacha->GetRollableWithMeta<RollableObjectBase, PercentageChanceMeta>())
            sum += rarity->DropWeight;
        // An exact comparison of floats: weights with fractions such as 0.1, which a float can't
        // hold exactly, could miss 100 slightly.
        EXPECT_EQ(sum, 100) << table;
    }
}

TEST_F(ShippedTables, HigherDifficultiesHaveRicherFirstChests) {
    for (const auto& [pid, battle] : BattlesDataTable::Instance()->Entries) {
        const std::string chest = ForTier(battle->FirstTimeRewards, 0);
        // A battle without a first chest on the lowest difficulty has nothing to compare with.
        if (chest.empty()) continue;
        // Compares the names of the chests, each against the lowest difficulty. The contents
        // aren't opened.
        for (const int tier : {1, 2})
            EXPECT_NE(ForTier(battle->FirstTimeRewards, tier), chest) << "battle " << pid << ", difficulty " << tier;
    }
}

TEST_F(ShippedTables, CreaturesNameTheirHatcheries) {
    const auto of = [](unsigned pid) { return ContentLayer::GetDataObject<ContentMonsterData>(pid); };
    // The text is filled in some time after the start, so it has to be awaited before it can be
    // searched.
    ASSERT_TRUE(RunUntil([&] { return !of(3)->LocationString.empty(); }));
    EXPECT_NE(of(3)->LocationString.find("Village"), std::string::npos) << of(3)->LocationString;
}

TEST_F(ShippedTables, OlderTablesAreLoaded) {
    SetTables& sets = *SetTables::Instance();
    // These two loaders are asked explicitly. The others awaited below are expected to load
    // without a request from here.
    sets.LoadTableAsync();
    FounderRewardTables::Instance()->LoadTableAsync();
    ASSERT_TRUE(RunUntil([&] {
        return sets.IsLoaded && FounderRewardTables::Instance()->IsLoaded &&
               FactionSeasonRewardTables::Instance()->IsLoaded && TeamBuildingRewardTables::Instance()->IsLoaded;
    }));
    ASSERT_TRUE(RunUntil([] { return FriendlingRollTables::Instance()->IsLoaded; }));
    // Goes one step further than finding the table: a roll has to give an object.
    EXPECT_TRUE(FriendlingRollTables::Instance()->GetTable("reed_friends")->RollOnce());
    const SetData set = sets.GetSet("gardener_set", 5, 1);
    EXPECT_EQ(set.ChestTemplate, "ChestBaseCommon");
    // Stops the test here if the number is wrong, since the next lines access both rewards by
    // index.
    ASSERT_EQ(set.Rewards.size(), 2u);
    EXPECT_EQ(set.Rewards[0].RewardType, ZXObjectType::ManaStone);
    EXPECT_EQ(set.Rewards[1].RewardType, ZXObjectType::Monster);
    for (const char* table : {"PayingUser", "FreeUser"}) EXPECT_TRUE(FounderRewardTables::Instance()->GetTable(table));
    for (const char* table : {"SeasonRewardsDefault_Winner", "SeasonRewardsDefault_Loser"})
        EXPECT_TRUE(FactionSeasonRewardTables::Instance()->GetTable(table));
}
