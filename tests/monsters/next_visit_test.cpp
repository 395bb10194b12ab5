// The screens for levels and for upgrades, when the player opens them again.
#include "data/monsters/monster_collection.h"
#include "data/rules/lookup.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "map/hub/hub_controller.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_system.h"

using namespace game;

// These tests open the screens for levels and upgrades a second time within one game, and check
// that the screens follow what has changed since the first visit. Both tests call HasComeTo before
// StartGame, since it writes to the prepared player; later wins go to the running game's user
// instead.
class NextVisitTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        for (const unsigned kind : {0u, 3u, 4u, 3u}) player.AddMonster(kind, 3);
    }
    // Marks the story's battles before this one as won.
    void HasComeTo(int battle) {
        // Won battles are the bits below the given one: HasComeTo(5) sets 0 to 4, so battle 5 is
        // the next to win.
        for (int won = 0; won < battle; ++won)
            player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    }
};

TEST_F(NextVisitTest, TheButtonForStonesAppearsOnceABattleGivesThem) {
    HasComeTo(5);
    StartGame();
    Open<State::MonsterCollection>();
    EnhanceSystem& screen = *EnhanceSystem::Instance();
    const auto fox = MonsterCollection::Instance()->GetMonsterData(0);
    screen.SetTargetMonster(fox, true);
    Open<State::Enhance>();
    RunUntilCalm();
    EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("MoreStones")));
    UtilityMethods::User()->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    // The screen is still open, so it gets its creature again and is refreshed to take in the new
    // win.
    screen.SetTargetMonster(fox, true);
    screen.Refresh();
    RunUntilCalm();
    Press("MoreStones");
    EXPECT_TRUE(RunUntil([] { return !StateManager::IsState<State::Enhance>(); }));
}

TEST_F(NextVisitTest, UpgradesOpenedFromTheTownHaveNoCreatureSelected) {
    HasComeTo(6);
    StartGame();
    const auto is_open = [] { return StateManager::IsState<State::Upgrade>() && !StateManager::IsChangingState(); };
    Open<State::MonsterCollection>();
    Press("Monster1Button");
    Press("Promote");
    ASSERT_TRUE(RunUntil(is_open));
    EXPECT_TRUE(UpgradeSystem::Instance()->SelectedMonster);
    Open<State::Hub>();
    // This way in names no creature, so the one promoted before must be gone.
    HubController::Instance()->OnTapBuilding(BuildingType::Upgrade);
    ASSERT_TRUE(RunUntil(is_open));
    EXPECT_FALSE(UpgradeSystem::Instance()->SelectedMonster);
}
