// The screen on which a creature grows, with the content that ships.
#include "content/catalogue/items.h"
#include "data/messages/monsters.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/monster_collection.h"
#include "monsters/monster_data.h"
#include "monsters/progression/enhance_content.h"
#include "monsters/progression/enhance_system.h"
#include "rewards/reward_data.h"

using namespace game;
using engine::Object;

class EnhanceTest : public GameTest {
protected:
    static constexpr unsigned kFox = 0;

    void SetUp() override {
        GameTest::SetUp();
        player.purse->SoftCurrency = 500;
        for (int battle = 0; battle <= 4; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    }
    void Enter(int level, MonsterGrade grade = MonsterGrade::D_Plus, unsigned species = kFox) {
        player.AddCreature(species, level, grade);
        player.AddCreature(9, 2);
        player.user->teams = "0,1,-1|-1,-1,-1|-1,-1,-1";
        StartGame();
        ASSERT_TRUE(Run([] { return MonsterCollection::Instance()->GetMonsterData(0) != nullptr; }));
        element_ = Creature()->Element;
    }
    void Give(int stones, int odd_stones = 0) {
        purse().AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(element_), stones);
        purse().AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(ElementType::All),
                                                     odd_stones);
    }
    static UserCurrencyData& purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static std::shared_ptr<MonsterData> Creature(int muid = 0) {
        return MonsterCollection::Instance()->GetMonsterData(muid);
    }
    static bool IsSeen(std::string_view name) {
        const Object* object = Object::Find(name);
        return object && object->ActiveInHierarchy();
    }
    static EnhanceSystem& Screen() { return *EnhanceSystem::Instance(); }
    // The server's part: one level, for its price.
    Answer<MLevelUp>& LevelsCost(int stones, int coins) {
        return Answers<MLevelUp>([=, this](const MLevelUp::CMsg& request) {
            const auto grown = Creature(request.MonsterID)->InitData->Copy();
            grown->lvl = request.DesiredLevel;
            return MLevelUp::SMsg{.NewInitData = engine::ToJson(*grown),
                                  .Results = {{.RewardType = ZXObjectType::ManaStone,
                                               .Quantity = -stones,
                                               .ObjectId = ContentManaStoneData::GetManaStonePID(element_)},
                                              {.RewardType = ZXObjectType::SoftCurrency,
                                               .Quantity = -coins,
                                               .TrackingSource = RewardSourceType::MonsterLevelUp}}};
        });
    }
    ElementType element_{};
};

TEST_F(EnhanceTest, ACreatureOfTheCollectionEatsStonesAndGrows) {
    Enter(1);
    Give(7);
    Open<State::MonsterCollection>();
    engine::Loop::RunFrames(60);
    Press("Monster0Button");
    engine::Loop::RunFrames(30);
    Press("Raise");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    engine::Loop::RunFrames(60);
    TakePicture("growth");
    auto& server = LevelsCost(4, 45);
    const int attack = Creature()->Attack;
    int grown = 0;
    Screen().LevelUpEnd.Add(&Screen(), [&] { ++grown; });
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    for (int i = 0; i < 14; ++i) {
        engine::Loop::RunFrames(8);
        TakePicture("growing_" + std::to_string(i));
    }
    ASSERT_TRUE(Run([&] { return grown == 1; }));
    ASSERT_EQ(server.Requests.size(), 1u);
    EXPECT_EQ(server.Requests[0].CurrentLevel, 1);
    EXPECT_EQ(server.Requests[0].DesiredLevel, 2);
    EXPECT_EQ(Creature()->Level, 2);
    EXPECT_GT(Creature()->Attack, attack);
    EXPECT_EQ(purse().SoftCurrency, 455);
    engine::Loop::RunFrames(60);
    EXPECT_EQ(TextOf("Held"), "3");
    TakePicture("grown");
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
}
