#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
#include "data/messages/monsters.h"
#include "data/rules/loot_rewards.h"
#include "data/util/object_type.h"
#include "game_test.h"
#include "monsters/monster_upgrade_data_table.h"
#include "persistence/orvane_accounts.h"
#include "server/monsters/creature_test.h"

namespace game {

constexpr int kCoins = ZXObjectType::SoftCurrency, kStones = ZXObjectType::ManaStone;

// Foxes of fire, which can reach level 5 at their first grade. From level 3 to 4 they want odd stones too.
class GrowthTest : public CreatureTest {
protected:
    static constexpr unsigned kFox = 3, kEmber = 31, kOdd = 32;

    void SetUp() override {
        CreatureTest::SetUp();
        auto& fox = ContentLayer::Instance()->AddTable<ContentMonsterData>().Add(kFox);
        fox.Rarity = ContentRarity::Common, fox.Element = ElementType::Fire;
        auto& stones = ContentLayer::Instance()->AddTable<ContentManaStoneData>();
        stones.Add(kEmber)._Type = ElementType::Fire;
        stones.Add(kOdd)._Type = ElementType::All;
        MonsterUpgradeConfig& rules = MonsterUpgradeDataTable::Instance()->ConfigData;
        rules.UpgradeDataByGrade[MonsterGrade::D].MaxLevel = 5;
        rules.UpgradeDataByGrade[MonsterGrade::D_Plus].MaxLevel = 9;
        rules.MonsterLevelUPCosts[ContentRarity::Common] = {
            .StartSoftCurrency = 20,
            .StartManaStones = 2,
            .CostsByLevel = {{1, LevelUpCostType::Elemental, 10, 1}, {3, LevelUpCostType::Wild, 15, 7}}};
    }

    int AddFox(int level) {
        const PlayerRecords player(user);
        const auto list = Wait(player.LoadData<MonsterInitData>());
        const auto fox = std::make_shared<MonsterInitData>();
        fox->mid = int(list->DataList.size()) + 1;
        fox->tid = kFox, fox->lvl = level, fox->grd = int(MonsterGrade::D);
        list->Add(fox);
        Wait(player.PushData());
        return fox->mid;
    }
    MonsterInitData& Creature(int id) {
        creatures_ = Creatures();
        return **std::ranges::find_if(creatures_, [id](const auto& one) { return *one->mid == id; });
    }

    // All that he has, to the last coin.
    std::string Belongings() {
        const PlayerRecords player(user);
        std::string all = engine::ToJson(*Wait(player.LoadData<UserCurrencyData>()));
        for (const auto& creature : Wait(player.LoadData<MonsterInitData>())->DataList)
            all += engine::ToJson(*creature);
        return all;
    }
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
    std::vector<std::shared_ptr<MonsterInitData>> creatures_;
};

TEST_F(GrowthTest, ALevelIsPaidWithStonesAndCoins) {
    const int fox = AddFox(1);
    Give({{.RewardType = kStones, .Quantity = 10, .ObjectId = kEmber}, {.RewardType = kCoins, .Quantity = 100}});
    const auto reply = Ask<MLevelUp>({.MonsterID = fox, .CurrentLevel = 1, .DesiredLevel = 2});
    EXPECT_EQ(*Creature(fox).lvl, 2);
    EXPECT_EQ(Has(kStones, kEmber), 7);
    EXPECT_EQ(Has(kCoins), 70);
    // The client learns what it has to show.
    EXPECT_EQ(reply.NewInitData, engine::ToJson(Creature(fox)));
    ASSERT_EQ(reply.Results.size(), 2u);
    EXPECT_EQ(reply.Results[0].Quantity, -3);
    EXPECT_EQ(reply.Results[1].Quantity, -30);

    // As far as the grade allows, for the price of one.
    Ask<MLevelUp>({.MonsterID = fox, .CurrentLevel = 2, .DesiredLevel = 50});
    EXPECT_EQ(*Creature(fox).lvl, 5);
    EXPECT_EQ(Has(kCoins), 30);
    ExpectRefused<MLevelUp>({.MonsterID = fox, .CurrentLevel = 5, .DesiredLevel = 6}, ErrorType::LevelUpInvalidLevel);
}

TEST_F(GrowthTest, WhoCannotPayForALevelKeepsWhatHeHas) {
    const int fox = AddFox(3);
    const MLevelUp::CMsg wish = {.MonsterID = fox, .CurrentLevel = 3, .DesiredLevel = 4};
    const RewardData missing[] = {{.RewardType = kStones, .Quantity = 5, .ObjectId = kEmber},
                                  {.RewardType = kStones, .Quantity = 7, .ObjectId = kOdd},
                                  {.RewardType = kCoins, .Quantity = 65}};
    for (const RewardData& price : missing) {
        ExpectRefused<MLevelUp>(wish, ErrorType::LevelUpInsufficientCurrency);
        Give({price});
    }
    // What a level costs doesn't depend on what the client says of it.
    Give({{.RewardType = kStones, .Quantity = -1, .ObjectId = kOdd}});
    ExpectRefused<MLevelUp>({.MonsterID = fox, .CurrentLevel = 1, .DesiredLevel = 4},
                            ErrorType::LevelUpInsufficientCurrency);
    ExpectRefused<MLevelUp>({.MonsterID = fox + 1, .DesiredLevel = 4}, ErrorType::LevelUpInvalidMonster);

    Give({{.RewardType = kStones, .Quantity = 1, .ObjectId = kOdd}});
    EXPECT_EQ(Ask<MLevelUp>(wish).Results.size(), 3u);
    EXPECT_EQ(Has(kStones, kEmber) + Has(kStones, kOdd) + Has(kCoins), 0);
}

// ---- With the content that ships ----

class GrowthInGameTest : public GameTest {};

TEST_F(GrowthInGameTest, ThePresentsOfTheFirstEveningFeedAnyFirstCreature) {
    constexpr unsigned kFirstOnes[] = {0, 1, 2};
    std::vector<int> ids;
    for (const unsigned kind : kFirstOnes) ids.push_back(player.AddCreature(kind).mid);
    StartGame();
    auto give = [](PlayerRecords records) -> engine::Async<void> {
        co_await DevServerRewards::ApplyRewards(
            records, UtilityMethods::GetRewardsFromBattleRollableTable("presents", {}).Rewards);
        co_await records.PushData();
    };
    const engine::Async<void> given = give(PlayerRecords(OrvaneAccounts::UserID()));
    ASSERT_TRUE(Run([&] { return given.IsDone(); }));

    auto& replies = *engine::Object::Create("Client")->Add<Received<MLevelUp>>();
    for (const int id : ids)
        Dispatcher::Send(
            MLevelUp::CMsg{.UserID = OrvaneAccounts::UserID(), .MonsterID = id, .CurrentLevel = 1, .DesiredLevel = 2});
    EXPECT_TRUE(Run([&] { return replies.Messages.size() == ids.size(); }));
}

}  // namespace game
