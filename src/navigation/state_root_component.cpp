#include "navigation/state_root_component.h"

#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(StateRootComponent)

void StateRootComponent::OnStart() {
    StateManager* manager = StateManager::Instance();
    if (manager && !manager->StateRootComponents.TryAdd(State, this))
        engine::LogError("'" + GetObject()->Path() + "' is a second root for " + std::string(State.Name()));
}

void StateRootComponent::OnDestroy() {
    if (StateManager* manager = StateManager::Existing()) {
        auto& roots = manager->StateRootComponents;
        // If the entry was for this root, it is null by now. Otherwise it is for another root of the same state.
        if (const auto* root = roots.Find(State); root && !*root) roots.Remove(State);
    }
    DestroyContent();
}

engine::Async<void> StateRootComponent::LoadAsync(bool isPreloading) {
    if (isPreloading) KeepContentInMemory = true;
    if (ContentObject || ContentPrefabPath.empty() || IsLoading) co_return;
    IsLoading = true;
    const engine::Ref<StateRootComponent> self = this;
    const std::string path = ContentPrefabPath;
    const auto original = co_await DataLoader::LoadAsync<engine::Object>(path, path, AssetBundleLoadType::Cached);
    if (!self) {  // destroyed while it was loading
        if (original) DataLoader::ReturnAsset(path, true, true, false);
        co_return;
    }
    IsLoading = false;
    if (!original) {
        engine::LogError("ContentPrefabPath load is null: " + path);
        co_return;
    }
    // With ShowsContent, the content must not wake up before the player enters the screen, so it is created below an
    // inactive object. Without it, systems expect to find their content awake.
    engine::Object* inactive = ShowsContent ? engine::Object::CreateInactive("Bed", GetObject()) : nullptr;
    ContentObject = engine::Copy(original, inactive ? inactive : GetObject());
    ExtensionMethods::LocaliseAllTexts(ContentObject);
    ContentObject->SetActive(false);
    if (!inactive) co_return;
    ContentObject->SetParent(GetObject(), engine::Keep::Local);
    inactive->Destroy();
}

void StateRootComponent::Unload() {
    if (!KeepContentInMemory) DestroyContent();
}

void StateRootComponent::ShowContent(bool show) {
    if (ShowsContent && ContentObject) ContentObject->SetActive(show);
}

void StateRootComponent::DestroyContent() {
    if (!ContentObject) return;
    DataLoader::ReturnAsset(ContentPrefabPath, true, true, false);
    ContentObject->Destroy();
    ContentObject = nullptr;
}

engine::Object* ScreenContent(State::Type state) {
    const StateRootComponent* root = StateManager::Instance()->GetRoot(state);
    return root ? root->ContentObject.Get() : nullptr;
}

}  // namespace game
