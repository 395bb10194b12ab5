// What rolled objects become.

#include "loot/battle_rollables.h"

#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/tables/battles_data_table.h"
#include "data/records/user_currency_data.h"
#include "data/rules/reward_strings.h"
#include "data/rules/rules_test.h"

using namespace game;

namespace {

// A battle against three fiery creatures and a wet one.
class RewardRollables : public RulesTest {
protected:
    void SetUp() override {
        MakeUpgrades();
        MonsterUpgradeDataTable::Instance()->IsLoaded = true;
        AddSpecies(1);
        AddSpecies(2, ContentRarity::Common, ElementType::Water);
        battle->PID = 5;
        battle->UserDisplayedRating = 1000;
        battle->MonsterTokens = {1, 2};
        battle->Rounds.resize(1);
        for (auto& tier : battle->Rounds[0].MonstersInternal) tier = {{2, 1}, {1, 1}, {1, 1}, {1, 1}};
        BattlesDataTable::Instance()->Entries["pond"] = battle;
        for (const auto& [pid, type] : {std::pair(31u, ElementType::Water),
                                        {32u, ElementType::Fire},
                                        {33u, ElementType::Light},
                                        {34u, ElementType::All}})
            Add<ContentManaStoneData>(pid)._Type = type;
        group->SetValueData(battle);
    }

    template <class T>
    std::shared_ptr<T> Rolled() {
        auto object = std::make_shared<T>();
        object->OwningGroup = group;
        return object;
    }
    const std::shared_ptr<BattleTableEntry> battle = std::make_shared<BattleTableEntry>();
    const std::shared_ptr<RollableTableGroup> group = std::make_shared<RollableTableGroup>();
};

TEST_F(RewardRollables, CreaturesBringTheirRecord) {
    MonsterRollableObject object;
    object.PID = 1;
    object.PlusVersion = true;
    object.BoostAttackPercentage = 0.2f;
    const RewardData reward = object.ToReward(RewardSourceType::Gacha, "17");
    EXPECT_EQ(reward.RewardType, ZXObjectType::Monster);
    EXPECT_EQ(reward.ObjectId, 1u);
    EXPECT_EQ(reward.TrackingSourceData, "17");
    const auto monster = RecordFromJson<MonsterInitData>(reward.RewardMetaData);
    EXPECT_TRUE(monster->IsShiny);
    EXPECT_FLOAT_EQ(monster->BoostAttack, 0.3f);
    EXPECT_FLOAT_EQ(monster->BoostHealth, 0.1f);
    object.PID = 99;
    EXPECT_EQ(object.ToReward(RewardSourceType::Gacha, "").RewardType, ZXObjectType::Ignore);
}

TEST_F(RewardRollables, TokensAreThoseOfTheBattleOrOfARarity) {
    const auto token = Rolled<BattleDataMonsterTokenRollableObject>();
    token->SetQuantity(3);
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").ObjectId, 1u);
    battle->SetUserSelectedTier(BattleTier::Extreme);
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").ObjectId, 2u) << "the last one holds for the rest";
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").Quantity, 3);
    battle->MonsterTokens = {-1};
    EXPECT_EQ(token->ToReward(RewardSourceType::Battle, "").RewardType, ZXObjectType::Ignore);

    WildcardMonsterTokenRollableObject wild;
    wild.Rarity = ContentRarity::Rare;
    EXPECT_EQ(wild.ToReward(RewardSourceType::Battle, "").ObjectId, 4294967293u);

    const auto seeded = Rolled<SeededRarityMonsterTokenRollableObject>();
    const auto seed = std::make_shared<SeededRarityData>();
    group->SetValueData(seed);
    seed->Seed = 12;
    const unsigned today = seeded->ToReward(RewardSourceType::TeamBuilding, "").ObjectId;
    EXPECT_TRUE(today == 1 || today == 2);
    EXPECT_EQ(seeded->ToReward(RewardSourceType::TeamBuilding, "").ObjectId, today);
    seeded->Rarity = ContentRarity::Mythical;
    EXPECT_EQ(seeded->ToReward(RewardSourceType::TeamBuilding, "").RewardType, ZXObjectType::Ignore);
}

TEST_F(RewardRollables, AStrongBattleIsWorthMore) {
    GlobalConfig& config = *Global::GConfig;
    config.HardCurrencyRatingFactor = 10;
    config.HardCurrencyRatingDivider = 5;
    const auto gems = Rolled<BattleRatingHardCurrencyRollableObject>();
    const auto worth = [&](float multiplier, int most) {
        gems->ValueMultiplier = multiplier;
        gems->MaxValue = most;
        return gems->Value();
    };
    EXPECT_EQ(worth(1.5f, 0), 150);
    EXPECT_EQ(worth(1.5f, 120), 120);
    EXPECT_EQ(worth(0.5f, 0), 100);

    const auto coins = Rolled<BattleRatingSoftCurrencyRollableObject>();
    config.SoftCurrencyRatingDivider.Base = 2;
    config.SoftCurrencyRatingDifference = 80;
    config.SoftCurrencyRatingFactor = 4;
    EXPECT_EQ(coins->CalculateQuantity(), 460);
    battle->UserDisplayedRating = 10;
    EXPECT_EQ(coins->CalculateQuantity(), 0) << "nobody pays for an easy win";
    config.SoftCurrencyRatingDivider.Base = 0;
    EXPECT_EQ(coins->CalculateQuantity(), 0);
}

TEST_F(RewardRollables, ManaStonesAreThoseOfTheEnemies) {
    Global::GConfig->ManaStoneRatingDivider.Base = 10;
    const auto stones = Rolled<BattleRatingManaStonesRollableObject>();
    stones->ContentPIDs = {{31}, {32}, {33}, {34}};
    stones->MinDrop = stones->MaxDrop = 2;
    stones->MinPercentage = stones->MaxPercentage = 40;
    const auto kinds = [&] {
        std::vector<std::pair<unsigned, int>> kinds;
        for (const RewardData& reward : stones->ToRewardList(RewardSourceType::Battle, ""))
            kinds.emplace_back(reward.ObjectId, reward.Quantity);
        return kinds;
    };
    using Kinds = std::vector<std::pair<unsigned, int>>;
    EXPECT_EQ(kinds(), (Kinds{{32, 40}, {31, 60}}));
    stones->MinDrop = stones->MaxDrop = 3;
    EXPECT_EQ(kinds(), (Kinds{{32, 40}, {31, 24}, {33, 36}})) << "none that suits them all";
}

TEST_F(RewardRollables, WithASeedAllIsDrawnFromIt) {
    Global::GConfig->ManaStoneRatingDivider.Base = 1;
    const auto stones = Rolled<BattleRatingManaStonesRollableObject>();
    for (unsigned pid = 40; pid < 60; ++pid) stones->ContentPIDs.push_back({pid});
    stones->MinDrop = 1;
    stones->MaxDrop = 9;
    stones->MaxPercentage = 80;
    const auto drawn = [&](int seed) {
        engine::Random rng(seed);
        stones->RNG = &rng;
        return engine::ToJson(stones->ToRewardList(RewardSourceType::Battle, ""));
    };
    const std::string first = drawn(3);
    engine::SeedSharedRandom(77);
    EXPECT_EQ(drawn(3), first);
    EXPECT_NE(drawn(4), first);
}

}  // namespace
