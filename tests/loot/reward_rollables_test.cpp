// The rewards that rolled objects become.

#include "loot/battle_rollables.h"

#include <set>

#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/tables/battles_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/reward_strings.h"
#include "data/rules/rules_test.h"
#include "loot/rollable_table.h"
#include "online/clock/standing_clock.h"

using namespace game;

namespace {

// A battle against three creatures of fire and one of water.
class RewardRollables : public RulesTest {
protected:
    void SetUp() override {
        MakeUpgrades();
        MonsterUpgradeDataTable::Instance()->IsLoaded = true;
        AddSpecies(1);
        AddSpecies(2, ContentRarity::Common, ElementType::Water);
        battle->PID = 5;
        // Amounts after a battle come from this rating, whereas the preview of stones reads
        // Ratings.
        battle->UserDisplayedRating = 1000;
        battle->MonsterTokens = {1, 2};
        battle->Rounds.resize(1);
        // Species 1 is of fire and species 2 of water. Water stands first but fire appears three
        // times, so only a count gives fire as the most common element.
        for (auto& tier : battle->Rounds[0].MonstersInternal) tier = {{2, 1}, {1, 1}, {1, 1}, {1, 1}};
        BattlesDataTable::Instance()->Entries["pond"] = battle;
        // Stone 33 matches none of the enemies, and 34 is for all elements.
        for (const auto& [pid, type] : {std::pair(31u, ElementType::Water),
                                        {32u, ElementType::Fire},
                                        {33u, ElementType::Light},
                                        {34u, ElementType::All}})
            Add<ContentManaStoneData>(pid)._Type = type;
        // Rolled objects take their amounts and tokens from this battle. The group shares it with
        // the fixture, so a test can still change it afterwards.
        group->SetValueData(battle);
    }

    template <class T>
    std::shared_ptr<T> Rolled() {
        auto object = std::make_shared<T>();
        // Objects reach the battle only through their group, so one that is made outside a table
        // needs it set by hand.
        object->OwningGroup = group;
        return object;
    }
    const std::shared_ptr<BattleTableEntry> battle = std::make_shared<BattleTableEntry>();
    const std::shared_ptr<RollableTableGroup> group = std::make_shared<RollableTableGroup>();
};

// Objects as they are written in the files, and the kind, id and quantity of the reward that each becomes.
TEST_F(RewardRollables, EachKindOfObjectBecomesItsReward) {
    // The battle is worth 1000 / 10 = 100 stones, which the last case multiplies by 1.5.
    Global::GConfig->ManaStoneRatingDivider.Base = 10;
    // The team token of rarity 0 goes to the species of this common creature, so its TID 2 becomes
    // the reward's id.
    const auto member = std::make_shared<MonsterData>();
    member->MUID = 4;
    member->TID = 2;
    member->Rarity = ContentRarity::Common;
    data.PlayerMonsters.Add(4, member);
    user().UserTeamData.AddTeams("4");

    using Kind = ZXObjectType;
    struct Case {
        const char* object;
        int kind;
        unsigned pid;
        int quantity;
    };
    // Fractions are rounded: 5 * 1.5 = 7.5 gives 8, and 3 * 0.5 = 1.5 gives 2. QuantityMax caps 5
    // at 3. Tokens ignore the multiplier, so 4 stays 4 in spite of the 9. Objects without a
    // Quantity give one piece. Several kinds share a reward: the season objects become boosters,
    // and a freemium pack becomes soft currency that keeps the pack's id. A wildcard token has no
    // species; its id is a negative number in an unsigned field, -1 for rarity 0.
    constexpr Case kCases[] = {
        {R"("SoftCurrencyRollableObject","Quantity":5,"QuantityMultiplier":1.5)", Kind::SoftCurrency, 0, 8},
        {R"("HardCurrencyRollableObject","Quantity":5,"QuantityMax":3)", Kind::HardCurrency, 0, 3},
        {R"("KeyRollableObject","Quantity":2)", Kind::Key, 0, 2},
        {R"("RaidTicketRollableObject","Quantity":2)", Kind::RaidTicket, 0, 2},
        {R"("FactionTokenRollableObject","Quantity":2)", Kind::FactionToken, 0, 2},
        {R"("SeasonalSummonCurrencyRollableObject","Quantity":2)", Kind::SeasonalSummon, 0, 2},
        {R"("SeasonalBoostCurrencyRollableObject","Quantity":2)", Kind::SeasonalBoost, 0, 2},
        {R"("EggRollableObject","EggPID":6,"Quantity":1)", Kind::Egg, 6, 1},
        {R"("GachaTicketRollableObject","GachaTicketPID":6,"Quantity":1)", Kind::NewGachaTicket, 6, 1},
        {R"("ConsumableRollableObject","_PID":"7")", Kind::Consumable, 7, 1},
        {R"("ManaStoneRollableObject","_PID":"31","Quantity":3,"QuantityMultiplier":0.5)", Kind::ManaStone, 31, 2},
        {R"("RuneRollableObject","_PID":"7")", Kind::Rune, 7, 1},
        {R"("IncubatorRollableObject","_PID":"7")", Kind::Incubator, 7, 1},
        {R"("BoosterRollableObject","_PID":"7")", Kind::Booster, 7, 1},
        {R"("ArenaSeasonRollableObject","_PID":"7")", Kind::Booster, 7, 1},
        {R"("SeasonLeaderboardRollableObject","_PID":"7")", Kind::Booster, 7, 1},
        {R"("FreemiumPackRollableObject","_PID":"7","Quantity":4)", Kind::SoftCurrency, 7, 4},
        {R"("ConsumableRangeRollableObject","_PID":"7","QuantityMin":4,"QuantityMax":4)", Kind::Consumable, 7, 4},
        {R"("ManaStoneRangeRollableObject","_PID":"7","QuantityMin":4,"QuantityMax":4)", Kind::ManaStone, 7, 4},
        {R"("RuneRangeRollableObject","_PID":"7","QuantityMin":4,"QuantityMax":4)", Kind::Rune, 7, 4},
        {R"("MonsterTokenRollableObject","PID":2,"Quantity":4,"QuantityMultiplier":9)", Kind::MonsterToken, 2, 4},
        {R"("WildcardMonsterTokenRollableObject","Rarity":0,"Quantity":4)", Kind::MonsterToken, 4294967295u, 4},
        {R"("RandomByRarityMonsterTokenRollableObject","Rarity":3,"Quantity":4)", Kind::MonsterToken, 3, 4},
        {R"("BattleDataMonsterTokenRollableObject","Quantity":4)", Kind::MonsterToken, 1, 4},
        {R"("BattleDataTeamMonsterTokenRollableObject","TokenRarity":0,"Quantity":4)", Kind::MonsterToken, 2, 4},
        {R"("BattleRatingManaStoneRollableObject","_PID":"31","QuantityMultiplier":1.5)", Kind::ManaStone, 31, 150},
    };
    const StandingClock clock(engine::DateTime::From(2026, 5, 1).TotalSeconds());
    // The only species of rarity 3, so the token that is drawn at random by rarity can only be
    // this one.
    AddSpecies(3, ContentRarity::Legendary);
    for (const Case& expected : kCases) {
        // AlwaysDrop is added to each object, so that the result doesn't depend on a draw.
        const auto table = engine::FromJson<RollableTable>(R"({"Rollables":[{"$type":)" + std::string(expected.object) +
                                                           R"(,"AlwaysDrop":true}]})");
        ASSERT_TRUE(table && table->Rollables.size() == 1) << expected.object;
        table->OwningGroup = group;
        const RolledRewards rolled =
            UtilityMethods::GetRewardsFromRollableTable(table.get(), {.rewardSource = RewardSourceType::Battle});
        ASSERT_EQ(rolled.Rewards.size(), 1u) << expected.object;
        const RewardData& reward = rolled.Rewards[0];
        EXPECT_EQ(std::tuple(reward.RewardType, reward.ObjectId, reward.Quantity),
                  std::tuple(expected.kind, expected.pid, expected.quantity))
            << expected.object;
    }
}

// Plain values are for callers that read them directly, such as the index of the prize on the daily wheel.
TEST_F(RewardRollables, PlainValuesDoNotBecomeRewards) {
    const auto table = engine::FromJson<RollableTable>(
        R"({"Rollables":[{"$type":"IntegerRollableObject","Value":3,"AlwaysDrop":true},
                         {"$type":"StringRollableObject","Value":"three","AlwaysDrop":true},
                         {"$type":"IntegerRangeRollableObject","MinValue":3,"MaxValue":5,"AlwaysDrop":true},
                         {"$type":"NullRollableObject"}]})");
    ASSERT_TRUE(table);
    std::set<int> drawn;
    // Each seed gives one value of the range from 3 to 5. Both ends can be drawn, and 40 seeds are
    // enough to meet all three values.
    for (int seed = 0; seed < 40; ++seed) {
        engine::Random chance(seed);
        const Rollables rolled = table->Roll(1, &chance);
        ASSERT_EQ(rolled.size(), 3u) << "the draw gives a blank";
        EXPECT_EQ(dynamic_cast<const IntegerRollableObject&>(*rolled[0]).Value, 3);
        EXPECT_EQ(dynamic_cast<const StringRollableObject&>(*rolled[1]).Value, "three");
        drawn.insert(dynamic_cast<const IntegerRangeRollableObject&>(*rolled[2]).GetValueInRange());
    }
    EXPECT_EQ(drawn, (std::set{3, 4, 5}));
    // The same table that just gave three objects gives no reward, since none of them can be
    // turned into one.
    EXPECT_TRUE(UtilityMethods::GetRewardsFromRollableTable(table.get(), {}).Rewards.empty());
}

TEST_F(RewardRollables, PreviewOnlyPromisesStonesThatAreSureToDrop) {
    const auto stones = std::make_shared<BattleRatingManaStonesRollableObject>();
    stones->ContentPIDs = {{31}, {32}, {33}, {34}};
    stones->MinPercentage = 40;
    stones->MaxPercentage = 70;
    Global::GConfig->ManaStoneRatingDivider.Base = 10;
    // With the divider of 10, this makes 100 stones to share out, enough for each kind to get
    // some.
    battle->Ratings = {1000};
    RollableTable table;
    table.OwningGroup = group;
    table.AddRollable(stones);
    // The table holds the same object as the test, so new limits take effect without building the
    // table again.
    const auto promised = [&](int least, int most) {
        stones->MinDrop = least;
        stones->MaxDrop = most;
        std::vector<unsigned> pids;
        for (const auto& stone : ForPreview(table, battle))
            pids.push_back(dynamic_cast<const ManaStoneRollableObject&>(*stone).PID);
        return pids;
    };
    EXPECT_EQ(promised(1, 4), std::vector{32u}) << "the preview must show the stone of the most common element";
    // At least two kinds drop, and the enemies have two elements, so both stones are certain, the
    // more common element first.
    EXPECT_EQ(promised(2, 3), (std::vector{32u, 31u}));
    EXPECT_EQ(promised(3, 4), (std::vector{32u, 31u})) << "the third kind is drawn at random";

    // 40 / 10 = 4 stones. The first kind takes 40 to 70 percent, 1.6 to 2.8, cut down to 1 or 2.
    // If 2 are left, 40 percent of them is 0.8, which gives the second kind none.
    battle->Ratings = {40};
    EXPECT_EQ(promised(2, 3), std::vector{32u})
        << "the first kind gets one or two of four stones, and the second one may get none";
    // 10 / 10 = 1 stone, and 70 percent of it is still less than a whole one. So the first kind
    // gets nothing and the rest goes to the last kind, which isn't known in advance. With exactly
    // one kind, the first is also the last and gets the stone.
    battle->Ratings = {10};
    EXPECT_EQ(promised(2, 3), std::vector<unsigned>()) << "a single stone is always of the last kind";
    EXPECT_EQ(promised(1, 1), std::vector{32u});
}

TEST_F(RewardRollables, CreatureRewardsContainTheRecord) {
    MonsterRollableObject object;
    object.PID = 1;
    object.PlusVersion = true;
    object.BoostAttackPercentage = 0.2f;
    const RewardData reward = object.ToReward(RewardSourceType::Gacha, "17");
    EXPECT_EQ(reward.RewardType, ZXObjectType::Monster);
    EXPECT_EQ(reward.ObjectId, 1u);
    EXPECT_EQ(reward.TrackingSourceData, "17");
    // The creature itself travels as JSON in the reward's metadata. Its boosts are 0.1 higher than
    // those of the object: 0.2 + 0.1 for attack, and 0.1 for health, which wasn't set.
    const auto monster = RecordFromJson<MonsterInitData>(reward.RewardMetaData);
    EXPECT_TRUE(monster->IsShiny);
    EXPECT_FLOAT_EQ(monster->BoostAttack, 0.3f);
    EXPECT_FLOAT_EQ(monster->BoostHealth, 0.1f);
    // There is no species 99. The result is a reward of the type Ignore, not an error, so callers
    // have to expect that type.
    object.PID = 99;
    EXPECT_EQ(object.ToReward(RewardSourceType::Gacha, "").RewardType, ZXObjectType::Ignore);
}

TEST_F(RewardRollables, TokensAreChosenByTheBattleOrByRarity) {
    const auto token = Rolled<BattleDataMonsterTokenRollableObject>();
    token->SetQuantity(3);
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").ObjectId, 1u);
    battle->SetUserSelectedTier(BattleTier::Extreme);
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").ObjectId, 2u)
        << "the last entry also counts for all further difficulties";
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").Quantity, 3);
    // A negative entry means that the battle has no token.
    battle->MonsterTokens = {-1};
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").RewardType, ZXObjectType::Ignore);

    WildcardMonsterTokenRollableObject wild;
    wild.Rarity = ContentRarity::Rare;
    // The id is -1 minus the rarity, stored as unsigned: Rare is 2, so -3 becomes 4294967296 - 3 =
    // 4294967293.
    EXPECT_EQ(wild.ToReward(RewardSourceType::Battle, "").ObjectId, 4294967293u);

    const auto seeded = Rolled<SeededRarityMonsterTokenRollableObject>();
    const auto seed = std::make_shared<SeededRarityData>();
    group->SetValueData(seed);
    seed->Seed = 12;
    const unsigned today = seeded->ToReward(RewardSourceType::TeamBuilding, "").ObjectId;
    // Species 1 and 2 are both common, and the seed picks one of them. Asking again with the same
    // seed must give the same one.
    EXPECT_TRUE(today == 1 || today == 2);
    EXPECT_EQ(seeded->ToReward(RewardSourceType::TeamBuilding, "").ObjectId, today);
    // No species has this rarity, so there is nothing to choose from.
    seeded->Rarity = ContentRarity::Mythical;
    EXPECT_EQ(seeded->ToReward(RewardSourceType::TeamBuilding, "").RewardType, ZXObjectType::Ignore);
}

TEST_F(RewardRollables, AmountsFollowTheBattlesRating) {
    GlobalConfig& config = *Global::GConfig;
    config.HardCurrencyRatingFactor = 10;
    config.HardCurrencyRatingDivider = 5;
    const auto gems = Rolled<BattleRatingHardCurrencyRollableObject>();
    const auto worth = [&](float multiplier, int most) {
        gems->ValueMultiplier = multiplier;
        gems->MaxValue = most;
        return gems->Value();
    };
    // The battle is worth 100 before the multiplier. A MaxValue of 0 means no limit, 120 cuts the
    // 150 down, and a multiplier below 1 doesn't lower the amount.
    EXPECT_EQ(worth(1.5f, 0), 150);
    EXPECT_EQ(worth(1.5f, 120), 120);
    EXPECT_EQ(worth(0.5f, 0), 100);

    const auto coins = Rolled<BattleRatingSoftCurrencyRollableObject>();
    config.SoftCurrencyRatingDivider.Base = 2;
    config.SoftCurrencyRatingDifference = 80;
    config.SoftCurrencyRatingFactor = 4;
    EXPECT_EQ(coins->CalculateQuantity(), 460);
    // The rating is now lower than the difference of 80 that is set above, which must not lead to
    // a negative amount.
    battle->UserDisplayedRating = 10;
    EXPECT_EQ(coins->CalculateQuantity(), 0) << "an easy battle must not cost anything";
    // A divider of 0 must give no coins instead of a division by zero.
    config.SoftCurrencyRatingDivider.Base = 0;
    EXPECT_EQ(coins->CalculateQuantity(), 0);
}

TEST_F(RewardRollables, ManaStonesMatchTheEnemies) {
    Global::GConfig->ManaStoneRatingDivider.Base = 10;
    const auto stones = Rolled<BattleRatingManaStonesRollableObject>();
    stones->ContentPIDs = {{31}, {32}, {33}, {34}};
    // Equal limits take chance out of the number of kinds and, below, out of their shares.
    stones->MinDrop = stones->MaxDrop = 2;
    stones->MinPercentage = stones->MaxPercentage = 40;
    const auto kinds = [&] {
        std::vector<std::pair<unsigned, int>> kinds;
        for (const RewardData& reward : stones->ToRewardList(RewardSourceType::Battle, ""))
            kinds.emplace_back(reward.ObjectId, reward.Quantity);
        return kinds;
    };
    using Kinds = std::vector<std::pair<unsigned, int>>;
    // Fire, the most common element, gets 40 percent of the 100 stones, and the last kind gets all
    // the rest.
    EXPECT_EQ(kinds(), (Kinds{{32, 40}, {31, 60}}));
    stones->MinDrop = stones->MaxDrop = 3;
    // Each share is taken from what is left: 40 of 100, then 40 percent of 60 = 24, then the
    // remaining 36. The third kind matches no enemy and is drawn from the other stones, where only
    // 33 qualifies.
    EXPECT_EQ(kinds(), (Kinds{{32, 40}, {31, 24}, {33, 36}})) << "the stone for all elements is never drawn";
}

TEST_F(RewardRollables, SameSeedGivesTheSameStones) {
    Global::GConfig->ManaStoneRatingDivider.Base = 1;
    const auto stones = Rolled<BattleRatingManaStonesRollableObject>();
    // Many kinds and wide limits give different seeds room for different results.
    for (unsigned pid = 40; pid < 60; ++pid) stones->ContentPIDs.push_back({pid});
    stones->MinDrop = 1;
    stones->MaxDrop = 9;
    stones->MaxPercentage = 80;
    const auto drawn = [&](int seed) {
        engine::Random rng(seed);
        // The object keeps only a pointer to this local generator, so it must be set again before
        // each draw.
        stones->RNG = &rng;
        return engine::ToJson(stones->ToRewardList(RewardSourceType::Battle, ""));
    };
    const std::string first = drawn(3);
    // Changes the shared generator between two draws with the same seed. If the stones took even
    // one number from it, the results could differ.
    engine::SeedSharedRandom(77);
    EXPECT_EQ(drawn(3), first);
    // Without this, the test would also pass if the seed had no influence at all.
    EXPECT_NE(drawn(4), first);
}

}  // namespace
