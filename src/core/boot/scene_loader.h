#pragma once
// For scenes that are played on their own: brings the game's systems in beside them.

#include "engine/core/scene.h"

namespace game {

class SceneLoader final : public engine::Component {
public:
    void OnStart() override { Start(Load()); }
    void RestartApp() {}

private:
    engine::Routine Load() {
        engine::Scene* root = co_await engine::Scene::Load("Root");
        co_await engine::Seconds(5);
        engine::Scene::SetActive(root);
    }

    DESCRIBE(SceneLoader, base(engine::Component), method(RestartApp))
};

}  // namespace game
