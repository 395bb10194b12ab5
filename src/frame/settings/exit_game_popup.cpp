/*
 * Shows and hides the object in PopupRoot, and ties it to the battle that may be running.
 * TogglePopup() chooses: in a battle it switches the pause, elsewhere it switches the pop-up.
 * ClosePopup() also resumes a battle, so closing never leaves one paused.
 */
#include "frame/settings/exit_game_popup.h"

#include "combat/system/combat_system_base.h"
#include "content/types/states.h"
#include "content/util/scene_helpers.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "online/message_popup.h"

namespace game {

REGISTER(ExitGamePopup)

namespace {

// Returns null outside the two battle states, and also in them while there is no combat system, so
// callers need just one test.
CombatSystemBase* RunningBattle() {
    const State::Type state = StateManager::CurrentMajorState();
    const bool is_battle = state == State::Battle() || state == State::BattlePvP();
    return is_battle && !CombatSystemBase::IsNull() ? CombatSystemBase::Instance() : nullptr;
}

}  // namespace

void ExitGamePopup::OpenPopup() {
    ShowMessage(PopupRoot);
}

void ExitGamePopup::ClosePopup() {
    if (CombatSystemBase* battle = RunningBattle()) battle->Unpause();
    ShowMessage(PopupRoot, false);
}

void ExitGamePopup::TogglePopup() {
    if (StateManager::IsState<State::Hatch>()) return;
    CombatSystemBase* battle = RunningBattle();
    if (!battle) return ShowMessage(PopupRoot, !IsShown(PopupRoot));
    if (battle->Paused)
        battle->Unpause();
    else
        battle->Pause();
    // During a battle the pause takes the place of the pop-up, so the pop-up is hidden whichever
    // way the pause went.
    ShowMessage(PopupRoot, false);
}

void ExitGamePopup::ExitGame() {
    UtilityMethods::QuitGame();
}

// Closes when a conversation starts. Otherwise, this pop-up would cover the button that continues the conversation, and
// its own buttons wouldn't work.
void ExitGamePopup::Update() {
    if (IsShown(PopupRoot) && IsDialogueRunning()) ClosePopup();
}

}  // namespace game
