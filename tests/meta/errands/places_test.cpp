// Where errands lead while the story opens one place after the other.
#include "battle/select/battle_select_view.h"
#include "content/catalogue/events.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/states.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "engine/platform/preferences.h"
#include "game_test.h"
#include "map/farming.h"
#include "map/map_manager.h"
#include "meta/errands/errand.h"
#include "shop/shop_user_interface.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

class PlacesTest : public GameTest {
protected:
    static void WinUpTo(int battle) {
        for (int won = 0; won <= battle; ++won)
            DataLayer::Instance()->UserGameData->SetBattleProgressBit(won, BattleTier::Normal, true,
                                                                      MedalQuality::Bronze);
    }
};

TEST_F(PlacesTest, AnErrandLeadsNowhereBeforeItsPlaceOpens) {
    StartGame();
    struct Case {
        QuestType errand;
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
    for (const int won : {0, 3, 4, 5, 8, 27, 30}) {
        WinUpTo(won);
        for (const Case& one : cases) {
            const bool is_open = won >= one.opens_with;
            EXPECT_EQ(FeatureController::IsPlaceOpen(one.place), is_open)
                << one.place.Name() << " after battle " << won;
            const bool at_market = one.errand == QuestType::DailySpin && won >= 5;
            EXPECT_EQ(GetScreenOf(one.errand), !is_open    ? State::Type()
                                               : at_market ? State::Type(State::Shop())
                                                           : one.place)
                << one.place.Name() << " after battle " << won;
        }
    }
}

// It turned before the market opened. Mrs Tuck begins with today's things all the same.
TEST_F(PlacesTest, AnErrandAtTheWheelAsksNothingOfTheMarket) {
    StartGame();
    WinUpTo(4);
    GoToErrand(QuestType::DailySpin, BattleTier::Normal);
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::DailyLogin>(); }));
    EXPECT_EQ(ShopUserInterface::Instance()->QueuedShopSection, ShopSection::None);
}

// Its level can be raised after he has been there.
TEST_F(PlacesTest, WhoHasFoughtInTheArenaFindsItOpen) {
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    user.lvl = FeatureController::ArenaUnlockLevel - 1;
    for (const int lesson : {45, 46, 50}) user.SetTutorialIncomplete(lesson);
    EXPECT_FALSE(FeatureController::IsPlaceOpen(State::PvPArena()));
    DataLayer::Instance()->PvPData->Trophies = 30;
    EXPECT_TRUE(FeatureController::IsPlaceOpen(State::PvPArena()));
}

// Three young ones of earth in a barn full of strong ones, far along the story.
TEST_F(PlacesTest, AnErrandForOneElementLeadsToABattleThatItCanWin) {
    constexpr unsigned kTindersnap = 0, kThistlewig = 2;
    for (int i = 0; i < 3; ++i) {
        player.AddCreature(kTindersnap, 40, MonsterGrade::A);
        player.AddCreature(kThistlewig, 10);
    }
    for (int won = 0; won <= 40; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    Open<State::Hub>();
    const auto young = MonsterCollection::Instance()->GetFirstMonsterWithTID(kThistlewig);
    GoToErrand(QuestType::DefeatBattle, BattleTier::Normal, ElementType::Earth);
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Map>(); }));
    const NodeDataTableEntry* place = NodesDataTable::Instance()->GetValue(MapManager::Instance()->GetTargetNode());
    ASSERT_TRUE(place);
    const auto battle = BattlesDataTable::Instance()->GetEntry(place->BattlePID);
    ASSERT_TRUE(battle);
    EXPECT_GT(battle->PID, 4) << "but none of the easiest";
    EXPECT_LE(battle->GetStrength(BattleTier::Normal), young->Rating);
}

TEST_F(PlacesTest, AnErrandForAnyCreaturesLeavesNobodysRoad) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 10);  // too weak for each battle of the hard one
    player.user->teams = "0,1,2";
    StartGame();
    WinUpTo(84);
    UtilityMethods::ChooseTier(BattleTier::Hard);
    Open<State::Hub>();
    GoToErrand(QuestType::DefeatMonsters, BattleTier::Normal);
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->CurrentBattleTier(), BattleTier::Hard);
}

// Not back to one that he has won long ago, also when he was there last.
TEST_F(PlacesTest, AnErrandForAnyCreaturesGoesOnWithTheStory) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 10);  // weaker than who comes next
    player.user->teams = "0,1,2";
    for (int won = 0; won <= 30; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    const auto rests_on_map = [] { return StateManager::IsState<State::Map>() && MapManager::Instance()->IsCalm(); };
    MapManager::Instance()->TravelToNode(5);
    ASSERT_TRUE(Run(rests_on_map));
    Open<State::Hub>();
    GoToErrand(QuestType::DestroyBlocks, BattleTier::Normal, ElementType::Fire);
    EXPECT_TRUE(Run(rests_on_map));
    EXPECT_EQ(MapManager::Instance()->CurrentNodeIndex, 31);
}

// A guest's step for which anybody counts names no element, and light is the first of them.
TEST_F(PlacesTest, AStepForAnybodyLeadsToTheBossWhoComesNext) {
    constexpr int kBoss = 14;
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 40, MonsterGrade::A);
    player.user->teams = "0,1,2";
    for (int won = 0; won < kBoss; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    Open<State::Hub>();
    GoToErrand(QuestType::Battle, BattleTier::Normal, ContentChallengeEventData::Challenge::Task().ElementType);
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(BattleSelectView::Instance()->PendingBattle->PID, kBoss);
}

// The game was ended on the boss's chest. The next battle lies in another chapter.
TEST_F(PlacesTest, AnErrandDoesntLeadPastTheTalkBehindABoss) {
    constexpr int kBoss = 28;
    for (int won = 0; won <= kBoss; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    engine::Preferences::SetInt("LastNodeOpened", kBoss);
    engine::Preferences::SetInt("LastNodePassed", kBoss - 1);
    StartGame();
    Open<State::Hub>();
    GoToErrand(QuestType::DestroyBlocks, BattleTier::Normal);
    EXPECT_TRUE(Run([] {
        const DialogueSystem* talks = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return talks && talks->IsRunning() && talks->CurrentDialogue()->ID == "one_pen";
    }));
}

// There is no next one any more.
TEST_F(PlacesTest, AnErrandForAnyCreaturesLeadsToABattleAlsoAfterTheStory) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 40, MonsterGrade::A);
    player.user->teams = "0,1,2";
    StartGame();
    WinUpTo(84);
    Open<State::Hub>();
    GoToErrand(QuestType::DefeatMonsters, BattleTier::Normal);
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
}

}  // namespace game
