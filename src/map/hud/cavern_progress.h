#pragma once
// The interface around the map: the name of the place, the player's medals, the difficulty, a button to their next
// battle, and arrows to the previous and the next chapter. Camera flights hide it, and so does the first conversation
// after a start.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

class InitialSignInMenu;
class UserData;
struct DialogueCompleteArgs;

class CavernProgress final
    : public ListenerHandlerSingleton<CavernProgress, IStateHandler<State::Map>, IStateHandler<State::BattleSelect>,
                                      IDataObserver<UserData>> {
public:
    engine::Ref<engine::Image> FullScreenBlocker;  // darkens the map and its buttons during camera cuts
    engine::Ref<engine::Object> MapProgressPanel;  // name, medals and difficulty
    engine::Ref<engine::Text> Name, MedalCount;
    engine::Ref<engine::Object> DiffucultyHard, DiffucultyExtreme;
    engine::Ref<engine::Object> NodeNavigationContainer, NodeNavigationButton;  // the button leads to the next battle
    engine::Ref<InitialSignInMenu> SignInMenu;
    engine::Ref<engine::Animator> PreviousChapter, NextChapter;
    bool IsCodexOpen = false, IsDialogueOpen = false;

    void SetInterfaceVisible(bool visible);  // only shows the interface while the map is open

    // ---- Called by buttons ----
    void GoToCurrentNode();
    void GoToNextChapter();
    void GoToPreviousChapter();
    void GoToGacha();
    void ShowSignInMenu();

    using IStateHandler<State::BattleSelect>::OnExitState;
    using IStateHandler<State::BattleSelect>::StateListenerPriority;
    int StateListenerPriority(State::Map) const override { return -1; }
    void OnEnterState(State::Map, State::Type previousState) override;
    void OnExitState(State::Map, State::Type nextState) override;
    void OnEnterState(State::BattleSelect, State::Type previousState) override { ClearArrows(); }
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(CavernProgress, base(engine::Component),
             fields(FullScreenBlocker, MapProgressPanel, Name, MedalCount, DiffucultyHard, DiffucultyExtreme,
                    NodeNavigationContainer, NodeNavigationButton, PreviousChapter, NextChapter),
             optional(SignInMenu),
             method(GoToCurrentNode, GoToNextChapter, GoToPreviousChapter, GoToGacha, ShowSignInMenu))

private:
    void OnAwake() override;
    engine::Routine ShowWhenReady();
    engine::Routine WaitForPlayer();
    engine::Routine WaitForDialogue();
    void ShowMedals();
    void ShowName();
    void ShowDifficulty();
    void HandleNodeReached();
    void UpdateChapterNavControlls();
    void ClearArrows();
    void HandleDialogueStarted(const DialogueCompleteArgs& args);
    void HandleDialogueCompleted(const DialogueCompleteArgs& args);

    engine::TaskHandle waits_for_dialogue_;
};

}  // namespace game
