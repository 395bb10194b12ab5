/*
 * Keeps the lists of listeners for each state and answers questions about where the player is and
 * what a state can show. The listener interfaces forward their registration to the one
 * StateManager, which files each handler under its state. Awake builds the table of states that
 * the queries about parents rely on. The static queries can be called at any time: without a
 * manager they return an empty state, the default way back or page -1.
 */
#include "navigation/state_manager.h"

#include <algorithm>

#include "core/game_session.h"
#include "engine/base/log.h"
#include "navigation/state_root_component.h"

namespace game {

SYSTEM(StateManager)

bool FeatureController::ScreenExists(State::Type place) {
    return !StateManager::IsNull() && StateManager::Instance()->GetRoot(place);
}

// ---- Registration, called by the listener interfaces ----

#define REGISTRATION(Handler, Enter, Leave)                                   \
    void Handler::Register(State::Type state, Handler* handler) {             \
        if (StateManager* manager = StateManager::Instance()) manager->Enter; \
    }                                                                         \
    void Handler::Remove(State::Type state, Handler* handler) {               \
        if (StateManager* manager = StateManager::Existing()) manager->Leave; \
    }
// The second and third arguments are calls on the manager; state and handler in them are the
// parameters of the functions that the macro defines. Without a manager both functions do nothing,
// so a listener may outlive it and still remove itself.
REGISTRATION(IHandlerBaseStates, RegisterStateListener(state, handler), RemoveStateListener(state, handler))
REGISTRATION(IBaseStateDataHandler, RegisterStateDataHandler(state, handler), RemoveStateDataHandler(state, handler))
REGISTRATION(IBaseMajorStateTransitionHandler, RegisterMajorStateTransitionListener(state, handler),
             RemoveMajorStateTransitionListener(state, handler))
REGISTRATION(IBaseStateReloadHandler, RegisterStateReloadHandler(state, handler),
             RemoveStateReloadHandler(state, handler))
#undef REGISTRATION

void DynamicListenerBase::OnStart() {
    if (!TypeName) return;
    if (StateManager* manager = StateManager::Instance()) manager->RegisterDynamicListener(TypeName, this);
    // Kept apart from TypeName, which is public and may change later: OnDestroy has to search the
    // list that the listener was really added to.
    registered_ = TypeName;
}

void DynamicListenerBase::OnDestroy() {
    if (!registered_) return;
    if (StateManager* manager = StateManager::Existing()) manager->RemoveDynamicListener(registered_, this);
}

// ---- Lists of listeners ----

namespace {

template <class Lists, class Handler>
void RemoveFirst(Lists& lists, State::Type state, Handler* handler) {
    auto* list = lists.Find(state);
    if (!list) return;
    const auto place = std::ranges::find(*list, handler);
    // An empty list must stay: RunAll may be reading it, and LoadStateData asks whether there ever was a handler.
    if (place != list->end()) list->erase(place);
}

}  // namespace

void StateManager::RegisterStateListener(State::Type state, IHandlerBaseStates* handler) {
    std::vector<IHandlerBaseStates*>& list = Listeners[state];
    // Finds the first handler with a lower priority and inserts before it, so handlers of equal
    // priority stay in the order of registration. With 5 and 0 in the list, a new 3 goes between
    // them and a new 0 goes to the end. Priorities are compared only here; a later change of a
    // handler's priority doesn't move it.
    const auto place = std::ranges::find_if(
        list, [&](const IHandlerBaseStates* other) { return other->Priority() < handler->Priority(); });
    list.insert(place, handler);
}
void StateManager::RemoveStateListener(State::Type state, IHandlerBaseStates* handler) {
    RemoveFirst(Listeners, state, handler);
}

void StateManager::RegisterStateDataHandler(State::Type state, IBaseStateDataHandler* handler) {
    StateDataListeners[state].push_back(handler);
}
void StateManager::RemoveStateDataHandler(State::Type state, IBaseStateDataHandler* handler) {
    RemoveFirst(StateDataListeners, state, handler);
}

void StateManager::RegisterMajorStateTransitionListener(State::Type state, IBaseMajorStateTransitionHandler* handler) {
    MajorStateTransitionListeners[state].push_back(handler);
}
void StateManager::RemoveMajorStateTransitionListener(State::Type state, IBaseMajorStateTransitionHandler* handler) {
    RemoveFirst(MajorStateTransitionListeners, state, handler);
}

void StateManager::RegisterStateReloadHandler(State::Type state, IBaseStateReloadHandler* handler) {
    StateReloadListeners[state] = handler;
}
void StateManager::RemoveStateReloadHandler(State::Type state, IBaseStateReloadHandler* handler) {
    StateReloadListeners.Remove(state);
}

void StateManager::RegisterDynamicListener(State::Type state, DynamicListenerBase* listener) {
    DynamicListeners[state].push_back(listener);
}
void StateManager::RemoveDynamicListener(State::Type state, DynamicListenerBase* listener) {
    RemoveFirst(DynamicListeners, state, listener);
}

// ---- Set-up ----

void StateManager::Awake() {
    const std::string fault =
        BuildStateTable(*StateInfoSingleton::Instance(), GameSession::MemoryLevel, StateInfoCache);
    // On a fault the table may be partly filled and is_loaded_ stays false, so IsLoaded() has to
    // be asked before the table is relied on.
    if (!fault.empty()) return engine::Log(engine::LogLevel::Error, "State", fault);
    is_loaded_ = true;
}

// ---- Queries ----

State::Type StateManager::CurrentState() {
    return IsNull() ? State::Type() : Instance()->current_state_;
}
State::Type StateManager::CurrentMajorState() {
    return IsNull() ? State::Type() : Instance()->current_major_state_;
}
State::Type StateManager::NextState() {
    return IsNull() ? State::Type() : Instance()->next_state_;
}
State::Type StateManager::NextMajorState() {
    return IsNull() ? State::Type() : Instance()->next_major_state_;
}

State::Type StateManager::PreviousState() {
    if (!IsNull() && !Instance()->previous_states_.empty()) {
        const State::Type last = Instance()->previous_states_.back().state;
        // Only the last place is examined. If it can't be returned to, the result is the default
        // state, not an earlier place from the list.
        if (last.NeedsDefinition() && !last.IsDisallowedAsPrevious()) return last;
    }
    return StateUtilities::GetDefaultStateWhenPreviousDisallowed();
}

void StateManager::SetPage(int page) {
    if (!IsNull()) Instance()->page_ = page;
}
int StateManager::Page() {
    return IsNull() ? -1 : Instance()->page_;
}

State::Type StateManager::GetMajorState(State::Type state) const {
    // Must come before the lookup: major states have no parents in the table and would end up as
    // Invalid.
    if (state.IsMajor()) return state;
    const StateInfo* info = StateInfoCache.Find(state);
    if (!info || info->ParentStates.empty()) return State::Invalid();
    // With the parents A and B, the result is B while B is the current major state, and A while
    // some other one is.
    return info->HasParent(current_major_state_) ? current_major_state_ : info->ParentStates.front();
}

bool StateManager::IsStateIndependant(State::Type state) const {
    const StateInfo* info = StateInfoCache.Find(state);
    // An undefined state counts as independent, and so does a major state, even the current one,
    // since its list of parents is empty.
    return !info || !info->HasParent(current_major_state_);
}

StateRootComponent* StateManager::GetRoot(State::Type state) const {
    const engine::Ref<StateRootComponent>* root = StateRootComponents.Find(state);
    return root ? root->Get() : nullptr;
}

bool StateManager::HasScreen(State::Type state) const {
    // If there is a root, it alone decides: one with a prefab path needs its content object, while
    // one without a path has nothing to wait for. Data handlers matter only for states without a
    // root.
    if (const StateRootComponent* root = GetRoot(state)) return root->ContentObject || root->ContentPrefabPath.empty();
    // The test for an empty list is needed because a list stays in the map after its last handler
    // has been removed.
    const auto* systems = StateDataListeners.Find(state);
    return state == State::Unload() || (systems && !systems->empty());  // the unload state shows the splash screen
}

std::vector<engine::Ref<engine::Camera>> StateManager::AllUICameras() const {
    std::vector<engine::Ref<engine::Camera>> cameras;
    for (const auto& [state, root] : StateRootComponents)
        if (root && root->UICamera) cameras.push_back(root->UICamera);
    return cameras;
}
std::vector<engine::Ref<engine::Camera>> StateManager::AllSceneCameras() const {
    std::vector<engine::Ref<engine::Camera>> cameras;
    // Goes through the roots of all states, not just the current one, and skips those that are
    // gone or have no such camera.
    for (const auto& [state, root] : StateRootComponents)
        if (root && root->SceneCamera) cameras.push_back(root->SceneCamera);
    return cameras;
}

}  // namespace game
