#pragma once
// Changes from one screen to another. This is the only way to open a screen:
//
//   StateManager::ChangeState<State::Shop>();
//   StateManager::ChangeState<State::Previous>();                    // back
//   if (StateManager::IsState<State::Map>()) ...
//
// A change leaves the old screen, unloads what is no longer needed, loads what the new screen needs, and enters it. If
// that takes time, a curtain covers it, except at the start of the game. Systems take part through the interfaces in
// state_handlers.h. What belongs to which screen is data: see state_info.h.

#include "engine/core/event.h"
#include "engine/ui/camera.h"
#include "navigation/state_handlers.h"
#include "navigation/state_info.h"

namespace game {

class Curtain;
class StateRootComponent;

enum class ScreenTransitionType { Default, Arena };

class StateManager final : public MonoSingleton<StateManager> {
public:
    // ---- Where the player is (empty while there is no StateManager, but PreviousState() is the map) ----
    static State::Type CurrentState();
    static State::Type CurrentMajorState();
    static State::Type NextState();  // the target of the running change, or of the last one
    static State::Type NextMajorState();
    static State::Type PreviousState();  // where "back" leads; the map instead of a state like a battle
    template <class S>
    static bool IsState() {
        return CurrentState() == S();
    }
    template <class S>
    static bool IsNextState() {
        return NextState() == S();
    }
    static bool IsChangingState() { return is_changing_state_; }
    static bool IsChangingMajorState() { return is_changing_major_state_; }  // stays true until the next change

    // ---- Opening a screen ----
    // A no-op while another change runs. For the current state, only raises CurrentStateRequested. If nothing has to be
    // covered or loaded, the new state has been entered when this returns. The major state follows from the
    // definitions. To leave a battle for a minor state, pass the major state that it should be shown over.
    template <class S>
    static void ChangeState(State::Type majorOverride = {}) {
        ChangeState(S(), majorOverride);
    }
    static void ChangeState(State::Type state, State::Type majorOverride = {});
    // Like ChangeState, but doesn't add the screen that is left to the way back. For screens that are closed, or that
    // the player only passes through.
    static void ReplaceState(State::Type state);
    // Remembers which page the current screen shows, such as a battle or a creature, so that "back" leads to it again.
    static void SetPage(int page);
    static int Page();  // set with SetPage, or restored when "back" leads to the screen again; -1: none
    ScreenTransitionType TransitionType = ScreenTransitionType::Default;  // of the next change only
    // Raised when the current state is requested again: whatever covers its screen should close.
    static inline engine::Event<> CurrentStateRequested;

    // ---- Definitions and content ----
    bool IsLoaded() const { return is_loaded_; }  // false if BuildStateTable has found a fault
    StateTable StateInfoCache;
    engine::OrderedMap<State::Type, engine::Ref<StateRootComponent>> StateRootComponents;
    StateRootComponent* GetRoot(State::Type state) const;  // null if the state has none
    // Returns false if the state has nothing to show: the content of its root isn't loaded, or it has neither a root
    // nor a system that loads data.
    bool HasScreen(State::Type state) const;

    // Returns `state` if it is a major one. For a minor state, returns the current major state if that is one of its
    // parents, else its first parent; Invalid if it has no parents.
    State::Type GetMajorState(State::Type state) const;
    template <class S>
    bool IsStateIndependant() const {
        return IsStateIndependant(S());
    }
    bool IsStateIndependant(State::Type state) const;  // the current major state isn't one of its parents

    // Called after the start: loads content in advance if the device has enough memory to keep it. A reload of the game
    // releases it first.
    engine::Async<void> PreloadStateContent();
    void ReleasePreloadedContent();

    // ---- Cameras ----
    engine::Ref<engine::Camera> CurrentUICamera, CurrentSceneCamera;
    std::vector<engine::Ref<engine::Camera>> AllUICameras() const;
    std::vector<engine::Ref<engine::Camera>> AllSceneCameras() const;

    void Awake() override;

    DESCRIBE(StateManager, base(engine::Component))

private:
    template <class Handler>
    using Lists = engine::OrderedMap<State::Type, std::vector<Handler*>>;

    StateInfo* Find(State::Type state) { return StateInfoCache.Find(state); }  // null for tags like State::All

    // ---- Called by the interfaces in state_handlers.h ----
    friend IHandlerBaseStates;
    friend IBaseStateDataHandler;
    friend IBaseMajorStateTransitionHandler;
    friend IBaseStateReloadHandler;
    friend DynamicListenerBase;
    void RegisterStateListener(State::Type state, IHandlerBaseStates* handler);
    void RemoveStateListener(State::Type state, IHandlerBaseStates* handler);
    void RegisterStateDataHandler(State::Type state, IBaseStateDataHandler* handler);
    void RemoveStateDataHandler(State::Type state, IBaseStateDataHandler* handler);
    void RegisterMajorStateTransitionListener(State::Type state, IBaseMajorStateTransitionHandler* handler);
    void RemoveMajorStateTransitionListener(State::Type state, IBaseMajorStateTransitionHandler* handler);
    void RegisterStateReloadHandler(State::Type state, IBaseStateReloadHandler* handler);
    // Removes the state's current handler, even if that has replaced `handler`.
    void RemoveStateReloadHandler(State::Type state, IBaseStateReloadHandler* handler);
    void RegisterDynamicListener(State::Type state, DynamicListenerBase* listener);
    void RemoveDynamicListener(State::Type state, DynamicListenerBase* listener);

    // ---- The change, step by step: state_change.cpp ----
    // for_good: the state that is left isn't added to the way back.
    static void Begin(State::Type state, State::Type majorOverride, bool for_good);
    engine::Routine Change(State::Type majorOverride, bool for_good);
    Curtain& FindCurtain() const;
    static Curtain& ArenaCurtain();  // src/arena/arena_screen_transition.cpp
    engine::Routine CoverScreen();
    engine::Routine UncoverScreen();
    engine::Routine UnloadIndependent(State::Type state);
    engine::Routine UnloadMajorState();
    engine::Routine LoadMajorState();
    engine::Routine LoadIndependent(State::Type state);
    engine::Routine StopForUpdates(State::Type state, bool StateInfoCommon::* check);
    bool ShouldStateReload(State::Type state);
    void ExitOldState();
    void EnterNewState(bool for_good);
    void Remember(bool for_good);     // updates the way back and page_
    State::Type FindWayBack() const;  // where to go if the current state has no screen; empty: stay there
    void UpdateCameras();

    // ---- Content: state_content.cpp ----
    engine::Routine LoadStateData(State::Type state);
    engine::Routine UnloadStateData(State::Type state);
    engine::Routine ReloadStateData(State::Type state);
    engine::All LoadStateAtlases(StateInfo& info);
    engine::Routine UnloadStateAtlases(StateInfo& info);
    void ReleaseKeptAtlases();
    engine::Routine OnMajorStateTransitionLoadListeners(State::Type state);
    engine::Routine OnMajorStateTransitionUnloadListeners(State::Type state);
    template <class Handler>
    engine::Routine RunAll(const Lists<Handler>& lists, State::Type state, engine::Routine (Handler::*step)());
    template <class Handler>
    engine::Routine Run(Handler* handler, engine::Routine (Handler::*step)());

    // Each list holds its handlers in the order in which they are called.
    Lists<IHandlerBaseStates> Listeners;
    Lists<IBaseStateDataHandler> StateDataListeners;
    Lists<IBaseMajorStateTransitionHandler> MajorStateTransitionListeners;
    Lists<DynamicListenerBase> DynamicListeners;
    engine::OrderedMap<State::Type, IBaseStateReloadHandler*> StateReloadListeners;

    State::Type current_state_ = State::Loading(), next_state_ = State::Loading();
    State::Type current_major_state_ = State::Invalid(), next_major_state_ = State::Loading();
    struct Place {
        State::Type state;
        int page = -1;
        bool operator==(const Place&) const = default;
    };
    int page_ = -1;                          // of the current state
    std::vector<Place> previous_states_;     // the way back: last place at the end, without duplicates
    std::vector<std::string> kept_atlases_;  // of the old state, until the new one holds them
    bool is_loaded_ = false;
    bool is_covered_ = false;  // the last change has left the curtain closed

    static inline bool is_changing_state_ = false, is_changing_major_state_ = false;
    static inline const bool reset_ = engine::Loop::OnReload([] { is_changing_state_ = false; });
};

}  // namespace game
