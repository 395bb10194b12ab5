// The screens that quests lead to, while the story opens one place after the other.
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

TEST_F(PlacesTest, QuestLeadsNowhereUntilItsPlaceIsOpen) {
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
        for (const Case& quest : cases) {
            const bool is_open = won >= quest.opens_with;
            EXPECT_EQ(FeatureController::IsPlaceOpen(quest.place), is_open)
                << quest.place.Name() << " after battle " << won;
            const bool at_market = quest.errand == QuestType::DailySpin && won >= 5;
            EXPECT_EQ(GetScreenOf(quest.errand), !is_open    ? State::Type()
                                                 : at_market ? State::Type(State::Shop())
                                                             : quest.place)
                << quest.place.Name() << " after battle " << won;
        }
    }
}

// The daily wheel opens before the market does. A section queued now would open on the first visit to the market.
TEST_F(PlacesTest, QuestForTheWheelQueuesNoSectionOfAClosedMarket) {
    StartGame();
    WinUpTo(4);
    GoToErrand(QuestType::DailySpin, BattleTier::Normal);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::DailyLogin>(); }));
    EXPECT_EQ(ShopUserInterface::Instance()->QueuedShopSection, ShopSection::None);
}

// An update can raise the level that the arena requires, after players have fought there.
TEST_F(PlacesTest, ArenaStaysOpenForPlayersWhoHaveFoughtThere) {
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    user.lvl = FeatureController::ArenaUnlockLevel - 1;
    for (const int lesson : {45, 46, 50}) user.SetTutorialIncomplete(lesson);
    EXPECT_FALSE(FeatureController::IsPlaceOpen(State::PvPArena()));
    DataLayer::Instance()->PvPData->Trophies = 30;
    EXPECT_TRUE(FeatureController::IsPlaceOpen(State::PvPArena()));
}

// The player is far along in the story and has strong creatures, but only three weak ones of earth.
TEST_F(PlacesTest, QuestForOneElementLeadsToABattleThatItsCreaturesCanWin) {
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
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>(); }));
    const NodeDataTableEntry* place = NodesDataTable::Instance()->GetValue(MapManager::Instance()->GetTargetNode());
    ASSERT_TRUE(place);
    const auto battle = BattlesDataTable::Instance()->GetEntry(place->BattlePID);
    ASSERT_TRUE(battle);
    EXPECT_GT(battle->PID, 4) << "the quest must not lead to one of the easiest battles";
    EXPECT_LE(battle->GetStrength(BattleTier::Normal), young->Rating);
}

TEST_F(PlacesTest, QuestForAnyCreaturesKeepsTheDifficulty) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 10);  // too weak for every hard battle
    player.user->teams = "0,1,2";
    StartGame();
    WinUpTo(84);
    UtilityMethods::ChooseTier(BattleTier::Hard);
    Open<State::Hub>();
    GoToErrand(QuestType::DefeatMonsters, BattleTier::Normal);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->CurrentBattleTier(), BattleTier::Hard);
}

// The quest must not lead back to a battle that was won long ago, even if the player was there last.
TEST_F(PlacesTest, QuestForAnyCreaturesLeadsToTheNextBattleOfTheStory) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 10);  // weaker than the next enemies
    player.user->teams = "0,1,2";
    for (int won = 0; won <= 30; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    const auto rests_on_map = [] { return StateManager::IsState<State::Map>() && MapManager::Instance()->IsCalm(); };
    MapManager::Instance()->TravelToNode(5);
    ASSERT_TRUE(RunUntil(rests_on_map));
    Open<State::Hub>();
    GoToErrand(QuestType::DestroyBlocks, BattleTier::Normal, ElementType::Fire);
    EXPECT_TRUE(RunUntil(rests_on_map));
    EXPECT_EQ(MapManager::Instance()->CurrentNodeIndex, 31);
}

// A guest's task that counts all battles names no element, so its ElementType is the first value, light. That must not
// restrict the battles.
TEST_F(PlacesTest, TaskWithoutAnElementLeadsToTheBossThatComesNext) {
    constexpr int kBoss = 14;
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 40, MonsterGrade::A);
    player.user->teams = "0,1,2";
    for (int won = 0; won < kBoss; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    Open<State::Hub>();
    GoToErrand(QuestType::Battle, BattleTier::Normal, ContentChallengeEventData::Challenge::Task().ElementType);
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(BattleSelectView::Instance()->PendingBattle->PID, kBoss);
}

// The game was closed before the map showed the victory over the boss. The next battle is in another chapter.
TEST_F(PlacesTest, QuestDoesntSkipTheConversationAfterABoss) {
    constexpr int kBoss = 28;
    for (int won = 0; won <= kBoss; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    engine::Preferences::SetInt("LastNodeOpened", kBoss);
    engine::Preferences::SetInt("LastNodePassed", kBoss - 1);
    StartGame();
    Open<State::Hub>();
    GoToErrand(QuestType::DestroyBlocks, BattleTier::Normal);
    EXPECT_TRUE(RunUntil([] {
        const DialogueSystem* talks = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return talks && talks->IsRunning() && talks->CurrentDialogue()->ID == "one_pen";
    }));
}

// All battles are won, so there is no next one.
TEST_F(PlacesTest, QuestForAnyCreaturesLeadsToABattleAfterTheStory) {
    for (int i = 0; i < kTeamSize; ++i) player.AddCreature(0, 40, MonsterGrade::A);
    player.user->teams = "0,1,2";
    StartGame();
    WinUpTo(84);
    Open<State::Hub>();
    GoToErrand(QuestType::DefeatMonsters, BattleTier::Normal);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
}

}  // namespace game
