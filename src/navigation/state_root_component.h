#pragma once
// Where a screen hangs in its scene: its cameras, and the template of its content, which is loaded when the screen
// needs it. A screen needs no code to appear: "ShowsContent": true shows its content while the player is there.
// Otherwise it is inactive until the screen's system shows it.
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
    int FPS = 30;  // pictures a second that this screen asks for
    std::string ContentPrefabPath;
    bool ShowsContent = false;

    engine::Ref<engine::Object> ContentObject;
    bool KeepContentInMemory = false;  // survives Unload
    bool IsLoading = false;

    // Over at once when the content is there or on its way.
    virtual engine::Async<void> LoadAsync(bool isPreloading);
    virtual void Unload();
    void ShowContent(bool show);  // for its StateManager; does nothing where a system does it

    void OnStart() override;
    void OnDestroy() override;

private:
    void DestroyContent();

    DESCRIBE(StateRootComponent, base(engine::Component),
             fields(State, UICamera, SceneCamera, FPS, ContentPrefabPath, ShowsContent))
};

// What hangs there now; null while it isn't loaded.
engine::Object* ScreenContent(State::Type state);
template <class T>
T* ScreenContent(State::Type state) {
    const engine::Object* content = ScreenContent(state);
    return content ? content->Get<T>() : nullptr;
}

}  // namespace game
