#pragma once
// The root of a screen in its scene: its cameras, and the template of its content, which is loaded when it is needed.
// With "ShowsContent": true a screen needs no code to appear: its content is active while the player is there.
// Otherwise the content stays inactive until the system of the screen shows it.
//
//   view = ScreenContent<ShopContent>(State::Shop());

#include "content/types/state_type.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"

namespace game {

class StateRootComponent : public engine::Component {
public:
    State::Type State;
    engine::Ref<engine::Camera> UICamera, SceneCamera;
    int FPS = 30;  // target frame rate while this screen is open
    std::string ContentPrefabPath;
    bool ShowsContent = false;

    engine::Ref<engine::Object> ContentObject;
    bool KeepContentInMemory = false;  // Unload() keeps the content
    bool IsLoading = false;

    // Completes at once if there is nothing to load, or if another call is loading it already.
    virtual engine::Async<void> LoadAsync(bool isPreloading);
    virtual void Unload();
    void ShowContent(bool show);  // called by StateManager; a no-op without ShowsContent

    void OnStart() override;
    void OnDestroy() override;

private:
    void DestroyContent();

    DESCRIBE(StateRootComponent, base(engine::Component), fields(State, FPS, ContentPrefabPath, ShowsContent),
             optional(UICamera, SceneCamera))
};

// Returns the content of a screen; null while it isn't loaded.
engine::Object* ScreenContent(State::Type state);
template <class T>
T* ScreenContent(State::Type state) {
    const engine::Object* content = ScreenContent(state);
    return content ? content->Get<T>() : nullptr;
}

}  // namespace game
