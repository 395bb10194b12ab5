/*
 * Takes a new player from the finished loading steps to the open map. BeginInitialFlow() blocks
 * input and starts a coroutine that waits for the tables and the tutorial system, opens the map,
 * and tells the loading screen to close only when the change of screen has ended. The object then
 * destroys itself.
 */
#include "start/initial_save_handler.h"

#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "core/input_gate.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "start/loading_screen.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/tutorial_system.h"

using engine::Until;

namespace game {

SYSTEM(InitialSaveHandler)

void InitialSaveHandler::BeginInitialFlow() {
    AnalyticsSystem::TrackTutorialStep("Post_Accept_Terms");
    EventSystemSingleton::LimitInput({});
    Start(DoTutorial());
}

engine::Routine InitialSaveHandler::DoTutorial() {
    co_await Until([] { return DialogueDataTable::Instance()->Initialised; });
    // Lifts the limit set in BeginInitialFlow() before the remaining waits, so these run with
    // input allowed.
    EventSystemSingleton::AllowInput();
    co_await Until([] { return ChaptersDataTable::Instance()->IsLoaded && TutorialSystem::Instance()->Initialised; });
    co_await Until([] { return BattlesDataTable::Instance()->GetEntry(0) != nullptr; });
    StateManager::ChangeState<State::Map>();
    co_await Until([] { return !StateManager::IsChangingState(); });
    co_await engine::Seconds(0.5f);
    LoadingScreen::Instance()->Cleanup();
    GetObject()->SetActive(false);
    GetObject()->Destroy();
}

}  // namespace game
