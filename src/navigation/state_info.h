#pragma once
// How the state machine treats each screen: with which major states it loads, what it needs, what it keeps. The
// definitions are data, assets/states.json; a StateInfoSingleton holds them, and the StateManager completes them.

#include <string>
#include <vector>

#include "content/types/state_type.h"
#include "core/base/singleton.h"
#include "core/memory_level.h"
#include "data/rules/feature_controller.h"

namespace game {

struct StateInfoCommon {
    State::Type State;
    bool PreventUnload = false;  // its content is never unloaded
    std::vector<std::string> AtlasesToLoad;
    // From which memory level on its content is loaded after the start, and kept; Invalid: never.
    DeviceMemoryLevel PreloadContent = DeviceMemoryLevel::Invalid;
    // Whether new data or a new version of the game is acted on when the state is entered, or left.
    bool CheckNewDataOnEnter = false, CheckNewDataOnExit = false;

    DESCRIBE(StateInfoCommon,
             fields(State, PreventUnload, AtlasesToLoad, PreloadContent, CheckNewDataOnEnter, CheckNewDataOnExit))
};

// A minor state; or, at run time, any state.
struct StateInfo : StateInfoCommon {
    using States = std::vector<State::Type>;

    // The major states that it is loaded with. Over any other one it is loaded on its own, under a transition. A
    // memory level can have a list of its own.
    States ParentStates;
    std::optional<States> ParentStatesVeryLow, ParentStatesLow, ParentStatesMedium, ParentStatesHigh,
        ParentStatesVeryHigh;

    States DependentOnStatesWhenIndependent;  // must be loaded before it
    bool BlockingLoad = false;                // of the children of a major state, these come first, one by one
    bool DisableSceneCamera = false;          // the screen covers the scene
    bool IndependentUntilFirstOpen = false;   // not loaded with its major state, but when it is first entered
    Feature RequiredFeatureForLoad = Feature::None;

    // ---- Found at the start ----
    States IndependentDataHandlingStates;  // the major states that aren't its parents
    States ChildStates;                    // of a major state: all minor ones

    // ---- How it stands with its content ----
    bool Loading = false, Unloading = false, Loaded = false;
    engine::OrderedMap<std::string, engine::Async<void>> HeldAtlases;  // those that it uses, each with its loading

    bool HasParent(State::Type major) const;
    bool IsIndependentOf(State::Type major) const;

    DESCRIBE(StateInfo, base(StateInfoCommon),
             fields(ParentStates, ParentStatesVeryLow, ParentStatesLow, ParentStatesMedium, ParentStatesHigh,
                    ParentStatesVeryHigh, DependentOnStatesWhenIndependent, BlockingLoad, DisableSceneCamera,
                    IndependentUntilFirstOpen, RequiredFeatureForLoad))
};

struct MajorStateInfo : StateInfoCommon {
    // From which memory level on its content is never unloaded; Invalid: it always is.
    DeviceMemoryLevel KeepInMemory = DeviceMemoryLevel::Invalid;

    DESCRIBE(MajorStateInfo, base(StateInfoCommon), fields(KeepInMemory))
};

struct StateDefinitions {
    std::vector<MajorStateInfo> MajorStateInfoList;
    std::vector<StateInfo> StateInfoList;

    static StateDefinitions Load();  // from assets/states.json

    DESCRIBE(StateDefinitions, fields(MajorStateInfoList, StateInfoList))
};

// Brings the definitions into the scene. Without any of its own it reads the game's.
class StateInfoSingleton final : public MonoSingleton<StateInfoSingleton>, public IPersistent, public StateDefinitions {
public:
    void Awake() override;

    DESCRIBE(StateInfoSingleton, base(engine::Component), base(StateDefinitions))
};

// All states, major ones first, with what follows from the definitions on a device of that memory level.
using StateTable = engine::OrderedMap<State::Type, StateInfo>;

// Tells what is wrong with the definitions; empty when the table is complete.
std::string BuildStateTable(const StateDefinitions& definitions, DeviceMemoryLevel level, StateTable& table);

// States that would wait for another one that never loads, one line each.
std::vector<std::string> FindDeadlocks(const StateTable& table);

}  // namespace game
