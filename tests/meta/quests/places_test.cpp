// The screens that quests lead to, while the story opens one place after the other.
#include "content/types/states.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "game_test.h"
#include "meta/quests/quest.h"
#include "shop/shop_user_interface.h"

namespace game {

// Opens the story step by step with WinUpTo() and checks which screen a quest leads to at each
// point. FeatureController decides whether a place is open, and GetScreenOf() must agree with it:
// a closed place gives an empty State::Type. Battles are won by setting progress bits directly, so
// no battle is played.
class PlacesTest : public GameTest {
protected:
    static void WinUpTo(int battle) {
        // Includes the given battle: WinUpTo(4) sets the bits 0 to 4. It takes nothing back, so a
        // test must go upwards.
        for (int won = 0; won <= battle; ++won)
            DataLayer::Instance()->UserGameData->SetBattleProgressBit(won, BattleTier::Normal, true,
                                                                      MedalQuality::Bronze);
    }
};

TEST_F(PlacesTest, QuestLeadsNowhereUntilItsPlaceIsOpen) {
    StartGame();
    struct Case {
        QuestType type;
        State::Type place;
        int opens_with;
    };
    const Case cases[] = {
        {QuestType::DailySpin, State::DailyLogin(), 3},
        {QuestType::LevelUpMonsters, State::MonsterCollection(), 0},
        {QuestType::HatcheryHatch, State::Incubation(), 5},
        {QuestType::BuyDailyItem, State::Shop(), 5},
        {QuestType::UpgradeMonsters, State::Upgrade(), 5},
        {QuestType::FactionDonate, State::Conversion(), 5},
        {QuestType::DailyHatch, State::Gacha(), 8},
        {QuestType::CompleteDraftChallenge, State::TeamBuildingDrafts(), 27},
        {QuestType::CraftRunes, State::Crafting(), 30},
        {QuestType::DefeatMonsters, State::Map(), 0},
    };
    // Holds the values of opens_with, and 4 as the last step before several places open at 5. The
    // order must rise, because WinUpTo() only adds wins.
    for (const int won : {0, 3, 4, 5, 8, 27, 30}) {
        WinUpTo(won);
        for (const Case& quest : cases) {
            const bool is_open = won >= quest.opens_with;
            EXPECT_EQ(FeatureController::IsPlaceOpen(quest.place), is_open)
                << quest.place.Name() << " after battle " << won;
            // The wheel's quest moves to the market as soon as that is open: nowhere after battle
            // 0, DailyLogin after 3 and 4, Shop from 5 on.
            const bool at_shop = quest.type == QuestType::DailySpin && won >= 5;
            EXPECT_EQ(GetScreenOf(quest.type), !is_open  ? State::Type()
                                               : at_shop ? State::Type(State::Shop())
                                                         : quest.place)
                << quest.place.Name() << " after battle " << won;
        }
    }
}

// The daily wheel opens before the market does. A section queued now would open on the first visit to the market.
TEST_F(PlacesTest, QuestForTheWheelQueuesNoSectionOfAClosedMarket) {
    StartGame();
    WinUpTo(4);
    OpenScreenOf(QuestType::DailySpin, BattleTier::Normal);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::DailyLogin>(); }));
    EXPECT_EQ(ShopUserInterface::Instance()->QueuedShopSection, ShopSection::None);
}

// An update can raise the level that the arena requires, after players have fought there.
TEST_F(PlacesTest, ArenaStaysOpenForPlayersWhoHaveFoughtThere) {
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Level and tutorials are both put below what the arena asks for, so the trophies alone open
    // it below.
    user.lvl = FeatureController::ArenaUnlockLevel - 1;
    for (const int tutorial : {45, 46, 50}) user.SetTutorialIncomplete(tutorial);
    EXPECT_FALSE(FeatureController::IsPlaceOpen(State::PvPArena()));
    DataLayer::Instance()->PvPData->Trophies = 30;
    EXPECT_TRUE(FeatureController::IsPlaceOpen(State::PvPArena()));
}

TEST_F(PlacesTest, QuestForADifficultyChoosesIt) {
    StartGame();
    // Sets Normal wins only, so the Hard tier at the end must come from OpenScreenOf().
    WinUpTo(84);
    Open<State::Hub>();
    OpenScreenOf(QuestType::Battle, BattleTier::Hard);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->CurrentBattleTier(), BattleTier::Hard);
}

}  // namespace game
