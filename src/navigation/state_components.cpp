/*
 * Switches objects on and off as screens change, and lets buttons start such a change.
 * StateManager sets the current state before it tells the enter listeners, so CurrentState() in
 * them is already the new screen.
 */
#include "navigation/state_components.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(StateChanger, StateComponentActivator, StatesComponentActivator, ObjectStateListener, StateObjectManager)

namespace {

void SetActive(const std::vector<engine::Ref<engine::Object>>& objects, bool active) {
    for (const engine::Ref<engine::Object>& object : objects)
        if (object) object->SetActive(active);
}

}  // namespace

void StateChanger::ChangeState() {
    if (const auto back = AlternativeBackAction) return back();  // a copy: the action may clear the member
    StateManager::ChangeState(StateQualifiedName);
}

void StateComponentActivator::OnEnterState(State::All, State::Type previousState) {
    // An empty State leaves the object alone. With Inverse, entering State itself gives true !=
    // true, so the object hides.
    if (State) GetObject()->SetActive((StateManager::CurrentState() == State) != Inverse);
}

void StatesComponentActivator::OnEnterState(State::All, State::Type previousState) {
    if (!States.empty()) GetObject()->SetActive(engine::Contains(States, StateManager::CurrentState()));
}

void ObjectStateListener::OnEnterState() {
    SetActive(Objects, true);
}
void ObjectStateListener::OnExitState() {
    SetActive(Objects, false);
}

// If a state is listed twice, only its first entry counts.
const std::vector<engine::Ref<engine::Object>>* StateObjectManager::GetUIObject(State::Type state) const {
    const auto entry = std::ranges::find(Objects, state, &StateObjectData::StateName);
    return entry == Objects.end() ? nullptr : &entry->Objects;
}

void StateObjectManager::OnEnterState(State::All, State::Type previousState) {
    const auto* shown = GetUIObject(StateManager::CurrentState());
    // Objects that the new screen shares with the old one are skipped, so they aren't switched off
    // and on again.
    for (const StateObjectData& entry : Objects)
        for (const engine::Ref<engine::Object>& object : entry.Objects)
            if (object && (!shown || !engine::Contains(*shown, object))) object->SetActive(false);
    // On a screen without an entry, all listed objects stay hidden.
    if (!shown) return;
    SetActive(*shown, true);
    if (engine::Contains(*shown, nullptr))
        engine::LogError("null object in state object data: " + std::string(StateManager::CurrentState().Name()));
}

}  // namespace game
