#pragma once
// How StateManager treats each screen: with which major states it is loaded, what it needs, and what stays in memory.
// The definitions are in assets/states.json. StateInfoSingleton holds them, and StateManager makes a table of them.

#include <string>
#include <vector>

#include "content/types/state_type.h"
#include "core/base/singleton.h"
#include "core/memory_level.h"
#include "data/rules/feature_controller.h"

namespace game {

struct StateInfoCommon {
    State::Type State;
    bool PreventUnload = false;  // its content stays loaded; for major states KeepInMemory decides
    std::vector<std::string> AtlasesToLoad;
    // Devices of at least this memory level load its content after the start, and keep it. Invalid: none do.
    DeviceMemoryLevel PreloadContent = DeviceMemoryLevel::Invalid;
    // Whether a message about new content or a new version of the game stops the player when they enter this state (if
    // a curtain covers the change), or leave it.
    bool CheckNewDataOnEnter = false, CheckNewDataOnExit = false;

    DESCRIBE(StateInfoCommon,
             fields(State, PreventUnload, AtlasesToLoad, PreloadContent, CheckNewDataOnEnter, CheckNewDataOnExit))
};

// The definition of a minor state. At run time major states have one as well.
struct StateInfo : StateInfoCommon {
    using States = std::vector<State::Type>;

    // The major states that this state is loaded with. If it is opened over any other major state, it is loaded then,
    // behind the curtain. Each memory level can have a list of its own.
    States ParentStates;
    std::optional<States> ParentStatesVeryLow, ParentStatesLow, ParentStatesMedium, ParentStatesHigh,
        ParentStatesVeryHigh;

    States DependentOnStatesWhenIndependent;  // must be loaded before this one
    bool BlockingLoad = false;                // loaded before its siblings, which wait for it
    bool DisableSceneCamera = false;          // the screen covers the scene, which isn't drawn
    bool IndependentUntilFirstOpen = false;   // not loaded with its major state, but when it is first entered
    Feature RequiredFeatureForLoad = Feature::None;

    // ---- Computed at the start ----
    States IndependentDataHandlingStates;  // the major states that aren't its parents
    States ChildStates;                    // of a major state: all minor states; unused at present

    // ---- Whether its content is loaded ----
    bool Loading = false, Unloading = false, Loaded = false;
    engine::OrderedMap<std::string, engine::Async<void>> HeldAtlases;  // atlases in use, each with its loading task

    bool HasParent(State::Type major) const;
    bool IsIndependentOf(State::Type major) const;

    DESCRIBE(StateInfo, base(StateInfoCommon),
             fields(ParentStates, ParentStatesVeryLow, ParentStatesLow, ParentStatesMedium, ParentStatesHigh,
                    ParentStatesVeryHigh, DependentOnStatesWhenIndependent, BlockingLoad, DisableSceneCamera,
                    IndependentUntilFirstOpen, RequiredFeatureForLoad))
};

struct MajorStateInfo : StateInfoCommon {
    // Devices of at least this memory level keep its content until the game is reloaded. Invalid: none do.
    DeviceMemoryLevel KeepInMemory = DeviceMemoryLevel::Invalid;

    DESCRIBE(MajorStateInfo, base(StateInfoCommon), fields(KeepInMemory))
};

struct StateDefinitions {
    std::vector<MajorStateInfo> MajorStateInfoList;
    std::vector<StateInfo> StateInfoList;

    static StateDefinitions Load();  // from assets/states.json

    DESCRIBE(StateDefinitions, fields(MajorStateInfoList, StateInfoList))
};

// Holds the definitions. If the scene doesn't set any, they are read from assets/states.json.
class StateInfoSingleton final : public MonoSingleton<StateInfoSingleton>, public IPersistent, public StateDefinitions {
public:
    void Awake() override;

    DESCRIBE(StateInfoSingleton, base(engine::Component), base(StateDefinitions))
};

// The defined states, major ones first, with the values for a device of one memory level.
using StateTable = engine::OrderedMap<State::Type, StateInfo>;

// Fills the table. Returns what is wrong with the definitions, or an empty string if the table is complete.
std::string BuildStateTable(const StateDefinitions& definitions, DeviceMemoryLevel level, StateTable& table);

}  // namespace game
