/*
 * Reads the definitions of the screens and turns them into the table that StateManager works with.
 * StateInfoSingleton holds the raw lists; BuildStateTable checks them and copies them into the
 * table, major states first, because each minor state is compared with the full list of majors.
 * The device's memory level is applied in that step.
 */
#include "navigation/state_info.h"

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace game {

SYSTEM(StateInfoSingleton)

namespace {

bool Contains(const StateInfo::States& states, State::Type state) {
    return engine::Contains(states, state);
}

// Returns the major states that a state is loaded with on a device of this memory level.
StateInfo::States ParentsAt(DeviceMemoryLevel level, const StateInfo& info) {
    using List = std::optional<StateInfo::States> StateInfo::*;
    // Indexed by the value of the level, so the order must be that of DeviceMemoryLevel. A level
    // without a list of its own uses ParentStates; a list that is present but empty counts as it
    // is.
    static constexpr List lists[] = {&StateInfo::ParentStatesVeryLow, &StateInfo::ParentStatesLow,
                                     &StateInfo::ParentStatesMedium, &StateInfo::ParentStatesHigh,
                                     &StateInfo::ParentStatesVeryHigh};
    if (level == DeviceMemoryLevel::Invalid) return {};
    return (info.*lists[size_t(level)]).value_or(info.ParentStates);
}

StateInfo FromMajor(const MajorStateInfo& major, DeviceMemoryLevel level) {
    StateInfo info;
    static_cast<StateInfoCommon&>(info) = major;
    // Overrides the flag that was just copied. With KeepInMemory at High, a device at VeryHigh
    // keeps the content and one at Medium doesn't.
    info.PreventUnload = major.KeepInMemory != DeviceMemoryLevel::Invalid && level >= major.KeepInMemory;
    return info;
}

}  // namespace

bool StateInfo::HasParent(State::Type major) const {
    return Contains(ParentStates, major);
}
// Not simply the opposite of HasParent: for the entry of a major state both return false, as both
// of its lists are empty.
bool StateInfo::IsIndependentOf(State::Type major) const {
    return Contains(IndependentDataHandlingStates, major);
}

StateDefinitions StateDefinitions::Load() {
    const engine::FileContent file = engine::Package().Read("states.json");
    if (!file) engine::Log(engine::LogLevel::Error, "State", file.text);
    const auto definitions = engine::FromAsset<StateDefinitions>(file.bytes, "states.json");
    return definitions ? *definitions : StateDefinitions();
}

void StateInfoSingleton::Awake() {
    if (MajorStateInfoList.empty() && StateInfoList.empty()) static_cast<StateDefinitions&>(*this) = Load();
}

std::string BuildStateTable(const StateDefinitions& definitions, DeviceMemoryLevel level, StateTable& table) {
    table.Clear();
    StateInfo::States majors;
    for (const MajorStateInfo& major : definitions.MajorStateInfoList) {
        if (!major.State.IsMajor())
            return "Minor state definitions should be in StateInfoList: " + std::string(major.State.Name());
        if (!table.TryAdd(major.State, FromMajor(major, level)))
            return "Two definitions for: " + std::string(major.State.Name());
        majors.push_back(major.State);
    }
    // Works on a copy, so the definitions keep the parent lists as they were read. With majors A
    // and B and the parent A, IndependentDataHandlingStates becomes just B.
    for (StateInfo info : definitions.StateInfoList) {
        if (info.State.IsMajor()) return "Major state definitions should be in MajorStateInfoList, not StateInfoList";
        info.ParentStates = ParentsAt(level, info);
        for (State::Type major : majors)
            if (!info.HasParent(major)) info.IndependentDataHandlingStates.push_back(major);
        if (!table.TryAdd(info.State, info)) return "Two definitions for: " + std::string(info.State.Name());
        for (State::Type major : majors) table.Find(major)->ChildStates.push_back(info.State);
    }
    for (State::Type state : State::Type::Tags())
        if (state.NeedsDefinition() && !table.Contains(state))
            return "Missing StateInfo for: " + std::string(state.Name());
    return {};
}

}  // namespace game
