/*
 * Picks an unfinished tutorial that suits the player and plays it as one entry in the queue of
 * screens that open by themselves. A successful start sets PendingTutorial, and the end is noticed
 * either by the completion event or by a polling routine. Whichever comes first calls Finish(),
 * which hands the turn back to the queue.
 */
#include "tutorial/auto_open_tutorial_handler.h"

#include "data/layer/data_layer.h"
#include "frame/auto_open_state_system.h"
#include "navigation/busy.h"
#include "tutorial/tutorial_system.h"

namespace game {

REGISTER(AutoOpenTutorialHandler)

const TutorialData* AutoOpenTutorialHandler::GetAutoOpenTut() const {
    const TutorialSystem& tutorials = *TutorialSystem::Instance();
    const UserData& user = *DataLayer::Instance()->UserGameData;
    for (const auto& [id, tutorial] : tutorials.Tutorials) {
        if (tutorial.TriggerType() != TutorialTriggerType::AutoOpenCheck) continue;
        if (!user.IsTutorialComplete(tutorial.Index) && tutorials.SuitsPlayer(tutorial)) return &tutorial;
    }
    return nullptr;
}

void AutoOpenTutorialHandler::RunAutoOpenTutorials() {
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    const TutorialData* tutorial = tutorials.TutorialRunning() ? nullptr : GetAutoOpenTut();
    // PendingTutorial stays unset if loading fails, so AutoOpen() can tell the queue that nothing
    // was opened.
    if (!tutorial || !tutorials.LoadTutorial(tutorial->ID, true)) return;
    PendingTutorial = tutorial;
    tutorials.TutorialCompletedEvent.Add(this, &AutoOpenTutorialHandler::OnTutorialComplete);
    Start(WaitForEnd());
}

bool AutoOpenTutorialHandler::AutoOpen() {
    RunAutoOpenTutorials();
    return PendingTutorial;
}

void AutoOpenTutorialHandler::OnTutorialComplete(const std::string& tutorialID) {
    if (PendingTutorial && PendingTutorial->ID == tutorialID) Finish();
}

// A tutorial can also end without being completed, which raises no event. The next screen in the queue must still open.
engine::Routine AutoOpenTutorialHandler::WaitForEnd() {
    // A tutorial that isn't reported as running yet would count as ended in the check below, so
    // that check starts a frame later.
    co_await engine::NextFrame();
    co_await engine::Until([this] { return !PendingTutorial || !IsTutorialRunning(); });
    if (PendingTutorial) Finish();
}

void AutoOpenTutorialHandler::Finish() {
    // Cleared before the queue is told, so that the polling routine finds nothing left to finish
    // and the queue isn't told twice.
    PendingTutorial = nullptr;
    TutorialSystem::Instance()->TutorialCompletedEvent.RemoveAll(this);
    AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, true);
}

}  // namespace game
