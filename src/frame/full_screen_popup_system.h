#pragma once
// Announcements that cover the whole screen, and open by themselves on the map or in the hub. They are defined in
// assets/content/events/popups.json: a template in a bundle, a condition, and actions for opening and closing. An
// announcement comes again and again while its condition holds. If it should come only once, one of its actions must
// store something that the condition checks.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "frame/auto_open_screen.h"
#include "navigation/state_components.h"

namespace game {

class ContentFullScreenPopupData;

// The screen that shows the announcements.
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
    bool IsInitialised() const { return is_initialised_; }  // the feature is open, and its content has been loaded
    bool IsUnlocked() const;

    bool CheckForPopup();  // returns whether there is something to announce now
    bool ShowPopup();      // shows what CheckForPopup() has found, but only once; returns false if nothing is left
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
    unsigned PendingPopup = 0;  // PID; 0: none
    const ContentFullScreenPopupData* ActivePopupData = nullptr;
    engine::Ref<FullScreenPopupBaseUI> fullScreenBaseUI;
    engine::Ref<engine::Object> LoadedPopup;
    int visits_ = 0;  // changes when the screen is entered or left, so that a pop-up that loads too late is recognised
};

}  // namespace game
