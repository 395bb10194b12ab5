// The part of StateManager that loads what belongs to a screen: first its atlases, then the content of its root, then
// what its systems load for it. Unloading goes in the opposite order.

#include <algorithm>

#include "content/bundles/sprite_atlas_late_binder.h"
#include "core/game_session.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/core/event.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"

namespace game {

using engine::Async;
using engine::Routine;
using engine::Until;

namespace {

bool HasMemoryLevel(DeviceMemoryLevel least) {
    return least != DeviceMemoryLevel::Invalid && GameSession::MemoryLevel >= least;
}

void LogFault(State::Type state, const std::string& fault) {
    engine::Log(engine::LogLevel::Error, "State", std::string(state.Name()) + ": " + fault);
}

void ReleaseAtlases(const std::vector<std::string>& names) {
    if (SpriteAtlasLateBinder::IsNull()) return;
    for (const std::string& name : names) SpriteAtlasLateBinder::Instance()->ForceUnloadAtlas(name);
}

}  // namespace

Routine StateManager::LoadStateData(State::Type state) {
    StateInfo* info = Find(state);
    const StateRootComponent* own_root = GetRoot(state);
    const bool has_content = StateDataListeners.Contains(state) || (own_root && own_root->ShowsContent);
    if (!info || info->Loaded || !has_content) co_return;
    info->Loading = true;
    for (State::Type needed : info->DependentOnStatesWhenIndependent)
        if (!StateDataListeners.Contains(needed))
            LogFault(state, "waits for " + std::string(needed.Name()) + ", which no system loads");
    co_await Until([this, info] {
        return std::ranges::all_of(info->DependentOnStatesWhenIndependent, [this](State::Type needed) {
            const StateInfo* other = Find(needed);
            return other && other->Loaded;
        });
    });
    try {
        co_await LoadStateAtlases(*info);
        const engine::Ref<StateRootComponent> root = GetRoot(state);
        if (root) co_await root->LoadAsync(false);
        co_await Until([root] { return !root || !root->IsLoading; });  // another caller may be loading it
    } catch (const std::exception& error) {
        LogFault(state, error.what());  // continue: the screen opens even if something is missing
    }
    co_await RunAll(StateDataListeners, state, &IBaseStateDataHandler::LoadStateData);
    info->Loading = false;
    info->Loaded = true;
}

Routine StateManager::UnloadStateData(State::Type state) {
    StateInfo* info = Find(state);
    if (!info || !info->Loaded || info->PreventUnload) co_return;
    info->Unloading = true;
    co_await RunAll(StateDataListeners, state, &IBaseStateDataHandler::UnloadStateData);
    if (StateRootComponent* root = GetRoot(state)) root->Unload();
    if (!HasMemoryLevel(info->PreloadContent)) co_await UnloadStateAtlases(*info);
    info->Unloading = false;
    info->Loaded = false;
}

// A state counts as a single user of each of its atlases, however often it is loaded.
engine::All StateManager::LoadStateAtlases(StateInfo& info) {
    std::vector<Async<void>> arrivals;
    for (const std::string& name : info.AtlasesToLoad) {
        if (name.empty()) continue;
        if (!info.HeldAtlases.Contains(name))
            info.HeldAtlases[name] = SpriteAtlasLateBinder::Instance()->ForceLoadAtlasAsync(name);
        arrivals.push_back(info.HeldAtlases[name]);
    }
    return engine::All(arrivals);
}

Routine StateManager::UnloadStateAtlases(StateInfo& info) {
    co_await engine::NextFrame();
    // Atlases that the next state needs as well must not be unloaded and loaded again: keep them until it holds them.
    std::vector<std::string> needed;
    const auto need = [&](State::Type state) {
        if (const StateInfo* other = Find(state))
            needed.insert(needed.end(), other->AtlasesToLoad.begin(), other->AtlasesToLoad.end());
    };
    need(next_state_);
    if (next_major_state_ != next_state_ && next_major_state_ != current_major_state_) need(current_major_state_);

    std::vector<std::string> unneeded;
    for (const auto& [name, arrival] : std::exchange(info.HeldAtlases, {})) {
        const bool is_needed = engine::Contains(needed, name);
        (is_needed ? kept_atlases_ : unneeded).push_back(name);
    }
    ReleaseAtlases(unneeded);
}

void StateManager::ReleaseKeptAtlases() {
    ReleaseAtlases(std::exchange(kept_atlases_, {}));
}

Routine StateManager::ReloadStateData(State::Type state) {
    const StateInfo* info = Find(state);
    IBaseStateReloadHandler** handler = StateReloadListeners.Find(state);
    if (info && info->Loaded && handler) co_await Run(*handler, &IBaseStateReloadHandler::Reload);
}

Routine StateManager::OnMajorStateTransitionLoadListeners(State::Type state) {
    return RunAll(MajorStateTransitionListeners, state, &IBaseMajorStateTransitionHandler::PostLoadMajorStateData);
}
Routine StateManager::OnMajorStateTransitionUnloadListeners(State::Type state) {
    return RunAll(MajorStateTransitionListeners, state, &IBaseMajorStateTransitionHandler::PostUnloadMajorStateData);
}

// ---- Running handlers ----

template <class Handler>
Routine StateManager::RunAll(const Lists<Handler>& lists, State::Type state, Routine (Handler::*step)()) {
    const std::vector<Handler*>* list = lists.Find(state);
    if (!list) co_return;
    const std::vector<Handler*> handlers = *list;
    for (Handler* handler : handlers) {
        const std::vector<Handler*>& present = *lists.Find(state);
        if (engine::Contains(present, handler)) co_await Run(handler, step);
    }
}

namespace {

// Runs one step of a handler. If it fails, the player must get to the next screen even so. `ended` is released when the
// step is over, for whatever reason.
template <class Handler>
Routine RunHandler(Handler* handler, Routine (Handler::*step)(), std::shared_ptr<void> ended) {
    std::optional<Routine> work;
    try {
        work = (handler->*step)();
    } catch (...) {  // The handler threw before it returned a routine, so none exists that could log this.
        engine::event::LogFailure();
        co_return;
    }
    try {
        co_await *work;
    } catch (...) {  // the routine has logged it
    }
}

}  // namespace

// Runs the step on the StateManager, because the handler's own object may be inactive. The step still ends when the
// handler is destroyed.
template <class Handler>
Routine StateManager::Run(Handler* handler, Routine (Handler::*step)()) {
    const engine::Completion<void> over;
    StartFor(dynamic_cast<engine::Component*>(handler),
             RunHandler(handler, step, {nullptr, [over](void*) { over.Complete(); }}));
    co_await over.Get();
}

// ---- Preloading ----

Async<void> StateManager::PreloadStateContent() {
    const engine::Ref<StateManager> self = this;
    for (size_t i = 0; self && i < StateInfoCache.Size(); ++i) {
        auto& [state, info] = StateInfoCache.At(i);
        const engine::Ref<StateRootComponent> root = GetRoot(state);
        if (!HasMemoryLevel(info.PreloadContent) || !root) continue;
        co_await LoadStateAtlases(info);
        if (root) co_await root->LoadAsync(true);
    }
}

void StateManager::ReleasePreloadedContent() {
    for (auto& [state, root] : StateRootComponents)
        if (root) root->KeepContentInMemory = false;
    for (auto& [state, info] : StateInfoCache) info.PreventUnload = false;
}

}  // namespace game
