/*
 * Starts the game from records prepared in `player` and reads them back through the data layer and
 * the controllers. The records must be complete before StartGame; after it, the tests run frames
 * until the monsters have arrived.
 */
#include "data/monsters/monster_collection.h"
#include "data/rules/feature_controller.h"
#include "game_test.h"
#include "start/user_selection.h"

namespace game {

using TestPlayerTest = GameTest;

TEST_F(TestPlayerTest, GameStartsWithTheGivenRecords) {
    player.user->lvl = 5;
    player.purse->SoftCurrency = 70;
    player.AddMonster(3, 4, MonsterGrade::C);
    StartGame();
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 5);
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->SoftCurrency, 70);
    // GetMonsterData gives null until the monsters have arrived, so frames must run before the
    // added one can be read under UID 0.
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->GetMonsterData(0) != nullptr; }));
    EXPECT_EQ(MonsterCollection::Instance()->GetMonsterData(0)->TID, 3u);

    // The reply must be in place before Confirm sends the request. `choice` collects the requests,
    // which shows that just one was sent.
    auto& choice = ReplyWith(MFactionSelection::SMsg{.FactionPID = 1126841000});
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Faction;
    Open<State::UserSelect>();
    TakePicture("user_select");
    Press("Wintermoth");
    Press("Confirm");
    EXPECT_EQ(choice.Requests.size(), 1u);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->faction, 1126841000u);
}

TEST_F(TestPlayerTest, ExperiencedPlayerHasEveryFeature) {
    player = TestPlayer::Experienced();
    StartGame();
    for (const Feature feature : engine::EnumValues<Feature>())
        EXPECT_TRUE(FeatureController::IsFeatureUnlocked(feature)) << engine::EnumName(feature);
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->DataLoadFinished<MonsterInitData>(); }));
    EXPECT_GE(MonsterCollection::Instance()->GetMonstersList().size(), 20u);
    EXPECT_GT(DataLayer::Instance()->UserCurrencyData->SubData.Size(), 20u);
}

}  // namespace game
