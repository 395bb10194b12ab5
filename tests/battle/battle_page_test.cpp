// Pages of the battle selection are reused, but each must show the enemies and the stars of its own battle.
#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_content_scroller.h"
#include "battle/select/battle_select_view.h"
#include "bodies/figure.h"
#include "content/tables/battle_table_entry.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/node.h"

using namespace game;

TEST_F(GameTest, BattlePageShowsTheEnemiesAndStarsOfItsBattle) {
    // Battle n gets medal 1 + n % 3, so neighbouring pages must differ in their stars: battle 3
    // has one, battle 4 two and battle 5 three. Stars left over from another battle on a reused
    // page therefore show up as a mismatch.
    for (int battle = 0; battle < 8; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality(1 + battle % 3));
    for (const unsigned species : {1u, 2u, 3u}) player.AddMonster(species, 5);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(
        RunUntil([] { return MapManager::Instance()->Initialised && MapManager::Instance()->LoadedChapter(); }));
    MapManager::Instance()->LoadedChapter()->FindNode(3)->TryShowBattleSelect(true);
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    const BattleSelectView& view = *BattleSelectView::Instance();
    // Turning four pages on and then four back shows battles again after their pages may have
    // served for others.
    for (const char* turn : {"After", "After", "After", "After", "Before", "Before", "Before", "Before"}) {
        Press(turn);
        RunUntilCalm();
        // A kind that occurs in several rounds counts once: rounds with the kinds 1, 1 and 2 call
        // for two figures.
        std::set<int> kinds;
        for (const auto& round : view.PendingBattle->Rounds)
            for (const auto& enemy : round.Monsters()) kinds.insert(enemy.PID);
        const auto& pages = *view.ContentScroller;
        const engine::Object* page = pages.PlaceholderList[size_t(pages.CurrentIndex)]->Children().front();
        // The figures of all places are added up, so one left over from another battle is noticed
        // as well as a missing one.
        size_t shown = 0;
        for (const auto& place : page->Get<BattleSelectContent>()->Enemies)
            shown += place->GetObject()->GetAllInChildren<bodies::Figure>().size();
        EXPECT_EQ(shown, kinds.size()) << "there must be one figure for each kind of enemy in battle "
                                       << view.PendingBattle->PID;
        std::string stars;
        for (const char* star : {"Medals/1", "Medals/2", "Medals/3"}) {
            const engine::Bitmap& picture = page->Part<engine::Image>(star).Sprite().Content()->Pixels();
            // One pixel in the middle of the picture is enough to tell the stars apart: a golden
            // one has more red than blue there.
            const engine::Color middle = picture.At(picture.width / 2, picture.height / 2);
            stars += middle.r > middle.b ? "golden " : "dark ";
        }
        // The index matches the medals given at the start: for battle 5, 5 % 3 is 2, which stands
        // for medal 3 and three golden stars. The space at the end of each text is needed because
        // the loop adds one after each star.
        constexpr const char* kWon[] = {"golden dark dark ", "golden golden dark ", "golden golden golden "};
        EXPECT_EQ(stars, kWon[view.PendingBattle->PID % 3]) << "in battle " << view.PendingBattle->PID;
    }
}
