#pragma once
// Announcements that cover the whole screen when the player comes to the map or the hub. What they show, and when, is
// content: assets/content/events/popups.json names a template in a bundle, a condition, and what happens when it opens
// and closes. One is shown whenever its condition holds; to be shown once, it notes that down when it opens.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "frame/auto_open_screen.h"
#include "navigation/state_components.h"

namespace game {

class ContentFullScreenPopupData;

// The screen that the announcements stand on.
class FullScreenPopupBaseUI final : public StateContentComponent<> {
public:
    engine::Ref<engine::Object> LoadingSpinner, PopupContainer;

    void Show() { GetObject()->SetActive(true); }
    void Hide() { GetObject()->SetActive(false); }

    DESCRIBE(FullScreenPopupBaseUI, base(engine::Component), base(StateCameras), fields(LoadingSpinner, PopupContainer))
};

class FullScreenPopupSystem final
    : public ListenerHandlerSingleton<
          FullScreenPopupSystem, IStateHandler<State::FullScreenPopup>, IStateDataHandler<State::FullScreenPopup>,
          IMajorStateTransitionHandler<State::Map>, IMajorStateTransitionHandler<State::Hub>>,
      public IAutoOpenScreen {
public:
    engine::Routine Setup() { co_return; }
    bool IsInitialised() const { return is_initialised_; }  // the pop-ups of the content are known
    bool IsUnlocked() const;

    bool CheckForPopup();  // whether there is something to announce now
    bool ShowPopup();      // what a check has found; false when that was nothing
    bool AutoOpen() override { return ShowPopup(); }

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override { co_return; }
    int StateListenerPriority(State::FullScreenPopup) const override { return 1; }
    void OnEnterState(State::FullScreenPopup, State::Type previousState) override;
    void OnExitState(State::FullScreenPopup, State::Type nextState) override;

    DESCRIBE(FullScreenPopupSystem)

private:
    engine::Routine LoadPopup(std::string name);

    bool is_initialised_ = false;
    unsigned PendingPopup = 0;  // its PID
    const ContentFullScreenPopupData* ActivePopupData = nullptr;
    engine::Ref<FullScreenPopupBaseUI> fullScreenBaseUI;
    engine::Ref<engine::Object> LoadedPopup;
    int visits_ = 0;  // to the screen: what was loaded for an earlier one comes too late
};

}  // namespace game
