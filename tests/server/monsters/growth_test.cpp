/*
 * Checks how creatures grow on the server: levels bought with stones and coins, upgrades that use
 * up other creatures, boosts at the highest grade, and automatic upgrades of several creatures at
 * once. GrowthTest writes its creatures straight into the stored records, sends a request and
 * compares the reply with what is stored afterwards. Its refusal check compares currencies and
 * creatures before and after, so a request that fails halfway shows up. The last two tests run the
 * game with its shipped content instead and wait for the server's replies to arrive.
 */
#include <set>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/messages/monsters.h"
#include "data/monsters/auto_upgrade.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/stats.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/monsters/creature_test.h"
#include "server/monsters/dev_server_monsters.h"

namespace game {

constexpr int kCoins = ZXObjectType::SoftCurrency, kStones = ZXObjectType::ManaStone;

// There are foxes, hens and phoenixes of fire, and snails of earth. No grade allows more than level 5. The step from
// level 3 to 4 also costs odd stones, which are a second kind of mana stones.
class GrowthTest : public CreatureTest {
protected:
    static constexpr unsigned kFox = 3, kHen = 4, kSnail = 5, kPhoenix = 6, kEmber = 31, kOdd = 32, kRune = 41;

    void SetUp() override {
        CreatureTest::SetUp();
        auto& kinds = ContentLayer::Instance()->AddTable<ContentMonsterData>();
        for (const unsigned pid : {kFox, kHen, kSnail, kPhoenix}) {
            auto& kind = kinds.Add(pid);
            kind.Rarity = pid == kPhoenix ? ContentRarity::Mythical : ContentRarity::Common;
            kind.Element = pid == kSnail ? ElementType::Earth : ElementType::Fire;
        }
        ContentLayer::Instance()->AddTable<ContentRuneData>().Add(kRune);
        auto& stones = ContentLayer::Instance()->AddTable<ContentManaStoneData>();
        stones.Add(kEmber)._Type = ElementType::Fire;
        stones.Add(kOdd)._Type = ElementType::All;
        MonsterUpgradeConfig& rules = MonsterUpgradeDataTable::Instance()->ConfigData;
        // A boost chance of 0 keeps upgrades free of luck. The test of boosts sets a chance of its
        // own.
        for (auto& [grade, step] : rules.UpgradeDataByGrade) step.MaxLevel = 5, step.BoostChance = 0;
        rules.UpgradeDataByGrade[MonsterGrade::D].CostAmount = 2;
        rules.UpgradeDataByGrade[MonsterGrade::D].CostType = UpgradeCostType::SameElement;
        rules.MonsterUpgradeData[ContentRarity::Common].MaxGrade = MonsterGrade::D_Plus;
        // An entry adds its amounts once for each level from its first one up to the current
        // level. From level 1 a step costs 20 + 10 = 30 coins and 2 + 1 = 3 stones, from level 2
        // it costs 40 and 4. From level 3 the second entry joins in: 20 + 3 * 10 + 15 = 65 coins,
        // 5 stones of the creature's element and 7 odd ones.
        rules.MonsterLevelUPCosts[ContentRarity::Common] = {
            .StartSoftCurrency = 20,
            .StartManaStones = 2,
            .CostsByLevel = {{1, LevelUpCostType::Elemental, 10, 1}, {3, LevelUpCostType::Wild, 15, 7}}};
    }

    int AddFox(int level) { return Add({.kind = kFox, .level = level}); }
    struct New {
        unsigned kind = kFox;
        int level = 1;
        MonsterGrade grade = MonsterGrade::D;
        unsigned rune = 0;
        int id = -1;  // -1: the next free id
    };
    // Bypasses the server's rules, so even levels above the limit of a grade are possible. The
    // next free id is one more than that of the last creature in the list, or 1 for an empty list.
    // A creature with a chosen low id therefore has to be added last, or the next id could exist
    // already.
    int Add(New wanted) {
        const PlayerRecords player(user);
        const auto list = Wait(player.LoadData<MonsterInitData>());
        const auto added = std::make_shared<MonsterInitData>();
        added->mid = wanted.id;
        if (wanted.id < 0) added->mid = list->DataList.empty() ? 1 : list->DataList.back()->mid + 1;
        added->tid = wanted.kind, added->lvl = wanted.level, added->grd = int(wanted.grade),
        added->rune_1 = wanted.rune;
        list->Add(added);
        Wait(player.PushData());
        return added->mid;
    }
    // The member keeps the loaded creatures alive for the returned reference, so don't use the
    // reference after the next call. The id has to exist, because the search result is
    // dereferenced unchecked.
    MonsterInitData& Monster(int id) {
        monsters_ = Monsters();
        return **std::ranges::find_if(monsters_, [id](const auto& monster) { return *monster->mid == id; });
    }

    // Returns the player's currencies and creatures as a text.
    std::string Belongings() {
        const PlayerRecords player(user);
        std::string all = engine::ToJson(*Wait(player.LoadData<UserCurrencyData>()));
        for (const auto& monster : Wait(player.LoadData<MonsterInitData>())->DataList) all += engine::ToJson(*monster);
        return all;
    }
    // A refusal means exactly one error message of the given type, no reply and unchanged
    // belongings. The listeners have to be in place before the request is sent.
    template <class M>
    void ExpectRefused(typename M::CMsg request, ErrorType error) {
        const std::string before = Belongings();
        auto& errors = Listen<MDBAccessError>();
        auto& replies = Listen<M>();
        Tell<M>(std::move(request));
        ASSERT_EQ(errors.Messages.size(), 1u);
        EXPECT_EQ(errors.Messages[0].Error, error);
        EXPECT_TRUE(replies.Messages.empty());
        EXPECT_EQ(Belongings(), before);
    }

private:
    std::vector<std::shared_ptr<MonsterInitData>> monsters_;
};

TEST_F(GrowthTest, ALevelCostsStonesAndCoins) {
    const int fox = AddFox(1);
    Give({{.RewardType = kStones, .Quantity = 10, .ObjectId = kEmber}, {.RewardType = kCoins, .Quantity = 100}});
    const auto reply = Ask<MLevelUp>({.MonsterID = fox, .CurrentLevel = 1, .DesiredLevel = 2});
    EXPECT_EQ(*Monster(fox).lvl, 2);
    EXPECT_EQ(Has(kStones, kEmber), 7);
    EXPECT_EQ(Has(kCoins), 70);
    // The reply contains what the client shows.
    EXPECT_EQ(reply.NewInitData, engine::ToJson(Monster(fox)));
    ASSERT_EQ(reply.Results.size(), 2u);
    EXPECT_EQ(reply.Results[0].Quantity, -3);
    EXPECT_EQ(reply.Results[1].Quantity, -30);

    // The fox gets as many levels as its grade allows, for the price of one.
    Ask<MLevelUp>({.MonsterID = fox, .CurrentLevel = 2, .DesiredLevel = 50});
    // The request asks for level 50, but MaxLevel is 5. The price is that of the step from level
    // 2: 20 + 2 * 10 = 40 of the 70 coins.
    EXPECT_EQ(*Monster(fox).lvl, 5);
    EXPECT_EQ(Has(kCoins), 30);
    ExpectRefused<MLevelUp>({.MonsterID = fox, .CurrentLevel = 5, .DesiredLevel = 6}, ErrorType::LevelUpInvalidLevel);
}

TEST_F(GrowthTest, ALevelThatThePlayerCannotPayForIsRefused) {
    const int fox = AddFox(3);
    const MLevelUp::CMsg wish = {.MonsterID = fox, .CurrentLevel = 3, .DesiredLevel = 4};
    const RewardData missing[] = {{.RewardType = kStones, .Quantity = 5, .ObjectId = kEmber},
                                  {.RewardType = kStones, .Quantity = 7, .ObjectId = kOdd},
                                  {.RewardType = kCoins, .Quantity = 65}};
    // Each round asks before it gives the next part of the price, so the request is refused with
    // nothing, then without odd stones and coins, then without coins alone. After the loop the
    // whole price is there.
    for (const RewardData& price : missing) {
        ExpectRefused<MLevelUp>(wish, ErrorType::LevelUpInsufficientCurrency);
        Give({price});
    }
    // The price doesn't depend on the current level in the request.
    Give({{.RewardType = kStones, .Quantity = -1, .ObjectId = kOdd}});
    // One odd stone is missing now. A step from level 1 would cost 3 embers and 30 coins, which
    // the player has, so the server would accept this request if it believed the level in it.
    ExpectRefused<MLevelUp>({.MonsterID = fox, .CurrentLevel = 1, .DesiredLevel = 4},
                            ErrorType::LevelUpInsufficientCurrency);
    ExpectRefused<MLevelUp>({.MonsterID = fox + 1, .DesiredLevel = 4}, ErrorType::LevelUpInvalidMonster);

    Give({{.RewardType = kStones, .Quantity = 1, .ObjectId = kOdd}});
    EXPECT_EQ(Ask<MLevelUp>(wish).Results.size(), 3u);
    EXPECT_EQ(Has(kStones, kEmber) + Has(kStones, kOdd) + Has(kCoins), 0);
}

TEST_F(GrowthTest, AnUpgradeUsesUpCreaturesAndReturnsTheirStonesAndRunes) {
    const int fox = AddFox(5), hen = Add({.kind = kHen, .rune = kRune}), grown = AddFox(2), other = AddFox(1);
    const auto reply = Ask<MUpgrade>({.MonsterID = fox, .MaterialMIDs = {grown, hen}});
    EXPECT_EQ(*Monster(fox).grd, int(MonsterGrade::D_Plus));
    EXPECT_EQ(engine::ToJson(*reply.NewInitData), engine::ToJson(Monster(fox)));
    // Max means that no attribute was boosted.
    EXPECT_EQ(reply.AttributeBoosted, MonsterAttribute::Max);
    // The removed creatures come in the order of the stored list, not in that of the request.
    EXPECT_EQ(reply.RemovedMonsterIDs, (std::vector{hen, grown}));
    EXPECT_EQ(Monsters().size(), 2u);
    EXPECT_EQ(*Monster(other).grd, int(MonsterGrade::D));
    // The returned stones match the price of a step from level 1 (2 + 1) and one from level 2 (2 +
    // 2), which are the levels of the hen and the used fox.
    EXPECT_EQ(Has(kStones, kEmber), 3 + 4);
    EXPECT_EQ(Has(ZXObjectType::Rune, kRune), 1);
    const PlayerRecords player(user);
    const auto record = Wait(player.LoadData<UserData>());
    EXPECT_EQ(record->monster_count, 2);
    ASSERT_TRUE(record->GenericDataValues.Find("Away")) << "creatures that leave can write letters later";
    // There is an entry for each creature used up, beginning with its kind: 4 for the hen, 3 for
    // the fox.
    EXPECT_EQ(*record->GenericDataValues.Find("Away"), "4 Lake,3 Lake");
}

TEST_F(GrowthTest, AnInvalidUpgradeChangesNothing) {
    const int fox = AddFox(5), hen = Add({.kind = kHen}), other = AddFox(1), snail = Add({.kind = kSnail});
    const int phoenix = Add({.kind = kPhoenix}), best = Add({.grade = MonsterGrade::D_Plus});
    using enum ErrorType;
    // Most cases pair the hen, a valid material, with something that spoils the request. Two
    // materials are needed, so the hen alone or named twice is not enough. The last case has no
    // materials and still gets the error for the highest grade, so that error takes precedence.
    const struct {
        int monster;
        std::vector<int> materials;
        ErrorType error;
    } cases[] = {{99, {hen, other}, UpgradeInvalidMonster},
                 {fox, {hen, 99}, UpgradeInvalidMaterialMonster},
                 {fox, {hen}, UpgradeInvalidMaterialMonster},
                 {fox, {hen, hen}, UpgradeInvalidMaterialMonster},
                 {fox, {hen, fox}, UpgradeInvalidMaterialMonster},
                 {fox, {hen, snail}, UpgradeInvalidMaterialMonster},    // of another element
                 {fox, {hen, phoenix}, UpgradeInvalidMaterialMonster},  // too rare
                 {best, {}, UpgradeAlreadyMax}};
    for (const auto& [monster, materials, error] : cases)
        ExpectRefused<MUpgrade>({.MonsterID = monster, .MaterialMIDs = materials}, error);
}

TEST_F(GrowthTest, CreaturesThatThePlayerWantsToKeepAreNotUsedUp) {
    const int fox = AddFox(5), hen = AddFox(1), other = AddFox(1), in_team = AddFox(1), in_arena = AddFox(1),
              locked = AddFox(1);
    // Id 0 goes last, because Add would derive the next id from it and give out 1 again, which the
    // fox has.
    const int grown = Add({.grade = MonsterGrade::D_Plus}), first = Add({.id = 0});
    Tell<MLockMonster>({.MonsterID = locked, .LockedState = true});
    const PlayerRecords player(user);
    // Teams are separated by a bar and have three places, with -1 for an empty one. The fox is in
    // the first team and in_team in the second.
    Wait(player.LoadData<UserData>())->teams = std::to_string(fox) + ",-1,-1|-1," + std::to_string(in_team) + ",-1";
    Wait(player.LoadData<UserPvPData>())->Teams = std::to_string(in_arena) + ",-1,-1";
    Wait(player.PushData());
    const AutoUpgradeMonsterID any = {ContentRarity::All, MonsterGrade::D};
    // Without a stage an automatic upgrade is refused with UpgradeInvalidMaterialMonster, which
    // would hide the reason that a case below is about.
    MonsterUpgradeDataTable::Instance()->ConfigData.AutoUpgradeStages = {{.Target = any, .ValidMaterial = {any}}};
    using enum ErrorType;
    for (const auto& [helper, error] : {std::pair(locked, UpgradeLockedMonster),
                                        {in_team, UpgradeInvalidMaterialMonster},
                                        {in_arena, UpgradeInvalidMaterialMonster},
                                        {first, UpgradeInvalidMaterialMonster},
                                        {grown, UpgradeInvalidMaterialMonster}}) {
        ExpectRefused<MUpgrade>({.MonsterID = fox, .MaterialMIDs = {hen, helper}}, error);
        ExpectRefused<MAutoUpgrade>({.MonstersToUpgrade = {{fox, {hen, helper}}}}, error);
    }
    // The upgraded creature itself may be in a team.
    EXPECT_EQ(*Ask<MUpgrade>({.MonsterID = fox, .MaterialMIDs = {hen, other}}).NewInitData->mid, fox);
}

TEST_F(GrowthTest, ACreatureOfTheHighestGradeCanOnlyBeBoosted) {
    MonsterUpgradeConfig& rules = MonsterUpgradeDataTable::Instance()->ConfigData;
    // Two Common helpers at 0.5 each make the boost certain. With no helper the chance stays at
    // the 0 from SetUp.
    rules.MonsterRarityLuckyBoostChanceData[ContentRarity::Common].BaseChance = 0.5f;
    rules.UpgradeDataByGrade[MonsterGrade::S_Plus].CostType = UpgradeCostType::Any;
    rules.UpgradeDataByGrade[MonsterGrade::S_Plus].BoostAmount = 0.2f;
    // Only attack has room for a boost, so the choice of the attribute isn't left to luck.
    rules.MaxBoostData = {.Attack = 0.1f, .Health = 0, .Ability = 0};
    const int phoenix = Add({.kind = kPhoenix, .grade = MonsterGrade::S_Plus});

    const auto vain = Ask<MUpgrade>({.MonsterID = phoenix});
    EXPECT_TRUE(vain.WasBoostAttempt);
    EXPECT_EQ(vain.AttributeBoosted, MonsterAttribute::Max);

    // With two other creatures the boost is certain, but it doesn't exceed the maximum.
    const auto lucky = Ask<MUpgrade>({.MonsterID = phoenix, .MaterialMIDs = {AddFox(1), Add({.kind = kSnail})}});
    EXPECT_EQ(lucky.AttributeBoosted, MonsterAttribute::Attack);
    // The boost of 0.2 is cut to the maximum of 0.1. The stored value is that maximum itself, so
    // an exact comparison works.
    EXPECT_EQ(*Monster(phoenix).BoostAttack, 0.1f);
    EXPECT_EQ(*Monster(phoenix).grd, int(MonsterGrade::S_Plus));
    ExpectRefused<MUpgrade>({.MonsterID = phoenix}, ErrorType::UpgradeAlreadyMax);
}

TEST_F(GrowthTest, AnAutoUpgradeRaisesAllCreaturesOrNone) {
    const int fox = AddFox(5), hen = Add({.kind = kHen}), snail = Add({.kind = kSnail}), grown = AddFox(2);
    const int other_snail = Add({.kind = kSnail}), better = Add({.grade = MonsterGrade::D_Plus});
    const int third_snail = Add({.kind = kSnail}), phoenix = Add({.kind = kPhoenix}), locked = AddFox(1);
    Tell<MLockMonster>({.MonsterID = locked, .LockedState = true});
    MonsterUpgradeConfig& rules = MonsterUpgradeDataTable::Instance()->ConfigData;
    const AutoUpgradeMonsterID any = {ContentRarity::All, MonsterGrade::D};
    // The map keeps its order, so the fox is upgraded before the snail. The cases below rely on
    // that when they name a creature that the first upgrade has used up.
    const engine::OrderedMap<int, std::vector<int>> wish = {{fox, {hen, grown}}, {snail, {other_snail, third_snail}}};
    using enum ErrorType;
    ExpectRefused<MAutoUpgrade>({.MonstersToUpgrade = wish}, UpgradeInvalidMaterialMonster);  // no stages yet
    rules.AutoUpgradeStages = {{.Target = any, .ValidMaterial = {any}}};

    // In each case, the first of the two upgrades would be valid. A refused request doesn't count for quests either.
    int counted = 0;
    const engine::SubscriptionOwner guard;
    Stats::Instance()->StatLoggedEvent.Add(
        &guard, [&](const Stats::StatArgs& stat) { counted += stat.Type == StatType::UpgradeMonster; });
    const struct {
        int monster;
        std::vector<int> materials;
        ErrorType error;
    } cases[] = {{99, {}, UpgradeInvalidMonster},
                 {hen, {}, UpgradeInvalidMonster},  // already used up
                 {locked, {snail, other_snail}, UpgradeLockedMonster},
                 {snail, {other_snail, locked}, UpgradeLockedMonster},
                 {snail, {other_snail, 99}, UpgradeInvalidMaterialMonster},
                 {snail, {other_snail, grown}, UpgradeInvalidMaterialMonster},    // already used up
                 {snail, {other_snail, snail}, UpgradeInvalidMaterialMonster},    // the snail itself
                 {snail, {other_snail, better}, UpgradeInvalidMaterialMonster},   // of another grade
                 {snail, {other_snail, phoenix}, UpgradeInvalidMaterialMonster},  // too rare
                 {better, {snail, other_snail}, UpgradeInvalidMaterialMonster}};  // no stage for grade D+
    // The fox's upgrade comes first and is valid on its own. As the belongings must not change,
    // its result has to be dropped too when the second one fails.
    for (const auto& [monster, materials, error] : cases)
        ExpectRefused<MAutoUpgrade>({.MonstersToUpgrade = {{fox, {hen, grown}}, {monster, materials}}}, error);
    // The creature of the first upgrade can't be used up for the second one.
    rules.UpgradeDataByGrade[MonsterGrade::D].CostType = UpgradeCostType::Any;
    // Together with the cost type above, this allows the fox as material despite its element and
    // its new grade D+. Only the rule that an upgraded creature can't be used up in the same
    // request is left to refuse it.
    rules.AutoUpgradeStages[0].ValidMaterial.push_back({ContentRarity::All, MonsterGrade::D_Plus});
    ExpectRefused<MAutoUpgrade>({.MonstersToUpgrade = {{fox, {hen, grown}}, {snail, {other_snail, fox}}}},
                                UpgradeInvalidMaterialMonster);
    EXPECT_EQ(counted, 0);

    const auto reply = Ask<MAutoUpgrade>({.MonstersToUpgrade = wish});
    EXPECT_EQ(reply.RemovedMonsterIDs, (std::vector{hen, grown, other_snail, third_snail}));
    ASSERT_EQ(reply.NewMonsters.size(), 2u);
    EXPECT_EQ(engine::ToJson(*reply.NewMonsters[1].NewInitData), engine::ToJson(Monster(snail)));
    EXPECT_EQ(*Monster(fox).grd, int(MonsterGrade::D_Plus));
    EXPECT_EQ(*Monster(snail).grd, int(MonsterGrade::D_Plus));
    EXPECT_EQ(Monsters().size(), 5u);
    EXPECT_EQ(Stored("user_data")["_monster_count"], 5);
    // The hen gives 3 and the level 2 fox 4. The snails are of earth, for which this content has
    // no stones.
    EXPECT_EQ(Has(kStones, kEmber), 7);
    EXPECT_EQ(counted, 2);
}

TEST_F(GrowthTest, LevelsOfNewCreaturesAreCloseToThePlayersThirdHighest) {
    const auto level = [this] {
        const PlayerRecords player(user);
        return Wait(DevServerMonsters::GetLevelForMonsterDrop(player));
    };
    AddFox(40), AddFox(30);
    // Two creatures have no third highest level, so the level is 1.
    EXPECT_EQ(level(), 1);
    AddFox(20), AddFox(2);
    std::set<int> levels;
    // The third highest level is now 20. If the three expected levels are about equally likely, a
    // hundred draws make it practically certain that each of them turns up.
    for (int i = 0; i < 100; ++i) levels.insert(level());
    EXPECT_EQ(levels, (std::set{18, 19, 20}));
}

// ---- With the shipped content ----

class GrowthInGameTest : public GameTest {};

TEST_F(GrowthInGameTest, TheFirstPresentsPayForALevelOfEachStarter) {
    constexpr unsigned kFirstOnes[] = {0, 1, 2};
    std::vector<int> ids;
    for (const unsigned kind : kFirstOnes) ids.push_back(player.AddMonster(kind).mid);
    StartGame();
    // The records are passed by value, so the coroutine owns them while it waits. A reference to
    // the temporary in the call below would dangle after the first suspension.
    auto give = [](PlayerRecords records) -> engine::Async<void> {
        co_await DevServerRewards::ApplyRewards(
            records, UtilityMethods::GetRewardsFromBattleRollableTable("presents", {}).Rewards);
        co_await records.PushData();
    };
    const engine::Async<void> given = give(PlayerRecords(OrvaneAccounts::UserID()));
    ASSERT_TRUE(RunUntil([&] { return given.IsDone(); }));

    // Listens before the requests go out. A refused level brings no reply, so a reply for each
    // starter means that the presents paid for all of them.
    auto& replies = *engine::Object::Create("Client")->Add<Received<MLevelUp>>();
    for (const int id : ids)
        Dispatcher::Send(
            MLevelUp::CMsg{.UserID = OrvaneAccounts::UserID(), .MonsterID = id, .CurrentLevel = 1, .DesiredLevel = 2});
    EXPECT_TRUE(RunUntil([&] { return replies.Messages.size() == ids.size(); }));
}

TEST_F(GrowthInGameTest, TheServerAcceptsTheAutoUpgradesThatTheClientProposes) {
    for (const unsigned kind : {0, 1, 2, 3, 4, 8, 13, 13}) player.AddMonster(kind);
    StartGame();
    const AutoUpgradePlan plan = UtilityMethods::GetAutoUpgradeMonsters();
    // With a single upgrade the test couldn't show whether the client plans to use a creature
    // twice.
    ASSERT_GT(plan.Materials.Size(), 1u);
    auto& replies = *engine::Object::Create("Client")->Add<Received<MAutoUpgrade>>();
    Dispatcher::Send(MAutoUpgrade::CMsg{.UserID = OrvaneAccounts::UserID(), .MonstersToUpgrade = plan.Materials});
    ASSERT_TRUE(RunUntil([&] { return !replies.Messages.empty(); }));
    EXPECT_EQ(replies.Messages[0].NewMonsters.size(), plan.Materials.Size());
}

}  // namespace game
