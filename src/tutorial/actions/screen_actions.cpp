/*
 * These dialogue actions change screens and adjust what is visible on them. Those that change or
 * await a screen, move the curtain or check additional content suspend the dialogue until that
 * step is over. The rest make one call or change and finish at once. An object or loader that
 * can't be found is skipped, so the dialogue goes on.
 */
#include "tutorial/actions/screen_actions.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "start/game_base_loader.h"
#include "tutorial/actions/patience.h"

namespace game {

STATEMENT_ACTIONS(ChangeStateAction, WaitForStateAction, TransitionAction, ShowNavBarViewAction,
                  SetNavBarActiveForPostDialogueAction, HideObjectAction, SetScrollPositionAction,
                  ShowAdditionalContentAction, ShowNotificationPopupAction)

engine::Routine ChangeStateAction::PerformAction() {
    // A change that is already running must finish before this one is requested.
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    const State::Type target = State::Type::Find(State);
    // All and Loading are known to State but are refused as targets, and are logged like an
    // unknown name. An empty name is passed over without a log entry.
    if (target && target != State::All() && target != State::Loading())
        StateManager::ChangeState(target);
    else if (!State.empty())
        engine::LogError("A conversation leads to the screen " + State + ", which doesn't exist");
    // Runs in every case, so the following action starts no earlier than the next frame.
    co_await engine::NextFrame();
}

engine::Routine WaitForStateAction::PerformAction() {
    // The result isn't used: after a timeout the dialogue goes on from whatever screen is showing.
    co_await UntilOrWarn([this] { return StateManager::CurrentState().Name() == State; }, "the screen " + State);
}

engine::Routine TransitionAction::PerformAction() {
    ScreenTransition& curtain = *ScreenTransition::Instance();
    co_await (In ? curtain.StartIntro() : curtain.StartOutro());
}

engine::Routine ShowNavBarViewAction::PerformAction() {
    NavBarView::Instance()->ShowBarsInDialogue(Show);
    co_return;
}

engine::Routine SetNavBarActiveForPostDialogueAction::PerformAction() {
    NavBarView::Instance()->SetBarsAfterDialogue(Active);
    co_return;
}

engine::Routine HideObjectAction::PerformAction() {
    if (engine::Object* object = engine::Object::Find(ObjectName)) object->SetActive(false);
    co_return;
}

SetScrollPositionAction::SetScrollPositionAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    // "List|340" gives the object List and position 340. If the number is left out or can't be
    // parsed, Position is 0.
    const std::vector<std::string> parts = ActionUtilities::ActionStringToList(tag);
    if (!parts.empty()) ObjectName = parts[0];
    if (parts.size() > 1) Position = engine::ParseNumber<int>(parts[1]).value_or(0);
}

engine::Routine SetScrollPositionAction::PerformAction() {
    if (engine::Object* object = engine::Object::Find(ObjectName)) {
        // The whole position is read first so that x and z keep their values when y is replaced.
        engine::Vec3 place = object->LocalPosition();
        place.y = float(Position);
        object->SetLocalPosition(place);
    }
    co_return;
}

engine::Routine ShowAdditionalContentAction::PerformAction() {
    if (GameBaseLoader* loader = engine::Object::FindFirst<GameBaseLoader>())
        co_await loader->CheckAdditionalContentAccepted();
}

engine::Routine ShowNotificationPopupAction::PerformAction() {
    PopUpHandler::Instance()->ShowNotificationPopUp();
    co_return;
}

}  // namespace game
