// The notice board by taps alone: from a notice with several tasks to a chosen creature.
#include "engine/ui/finger.h"
#include "game_test.h"
#include "monsters/view/monster_collection_item.h"
#include "teams/drafts/draft_panel.h"
#include "teams/drafts/drafts_view.h"
#include "teams/team_building_system_select.h"

using namespace game;

// Plays the way from the board to a chosen creature with simulated taps and presses, and checks
// that the creature's tile then shows its mark. The tile's name is built from the MUID of the
// first ready creature. Between the steps the game runs until it is calm, because each step
// touches objects that the one before has brought up.
TEST_F(GameTest, TapsLeadFromANoticeToATaskAndAChosenCreature) {
    player = TestPlayer::Experienced();
    for (const unsigned of_water : {8u, 8u, 9u, 9u}) player.AddMonster(of_water);
    StartGame();
    AdvanceTo(engine::DateTime::From(2027, 1, 4, 12));
    Open<State::TeamBuildingDrafts>();
    RunUntilCalm();
    const auto& drafts = TeamBuildingSystemDrafts::Instance()->ContentComponent->Drafts;
    const auto draft = std::ranges::find_if(drafts, [](const auto& panel) { return panel->Challenges.size() > 1; });
    ASSERT_NE(draft, drafts.end());
    ASSERT_TRUE(engine::Finger::Tap((*draft)->GetObject()));  // unfolds its tasks
    RunUntilCalm();
    ASSERT_TRUE(engine::Finger::Tap((*draft)->Challenges[0]->GetObject()));
    // The new state can be set while the change to it is still running, so both conditions are
    // needed.
    ASSERT_TRUE(RunUntil(
        [] { return StateManager::IsState<State::TeamBuildingSelect>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    Press("Choose");
    RunUntilCalm();
    ASSERT_FALSE(TeamBuildingSystemSelect::Instance()->ReadyMonsters.empty());
    const int muid = TeamBuildingSystemSelect::Instance()->ReadyMonsters[0]->MUID;
    const std::string tile = "Monster" + std::to_string(muid) + "Button";
    Press(tile);
    RunUntilCalm();
    TakePicture("who_goes_is_marked");
    EXPECT_TRUE(engine::Object::Find(tile)->Child("Chosen")->ActiveInHierarchy());
}
