#include "start/kernel.h"

#include <algorithm>

#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/localisation/localisation_manager.h"
#include "core/base/dispatcher.h"
#include "core/input_gate.h"
#include "engine/base/cipher.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/object_file.h"
#include "engine/scene/template.h"
#include "navigation/state_manager.h"
#include "online/server_connector.h"
#include "server/arena/dev_server_leaderboard_data.h"
#include "server/users/broadcasts.h"
#include "start/game_base_loader.h"
#include "start/splash_screen.h"

using engine::NextFrame;
using engine::Routine;
using engine::Scene;

namespace game {

REGISTER(Kernel)

namespace {

constexpr double kServerTimeout = 10;  // seconds of real time

DeviceMemoryLevel MeasureMemory() {
    using enum DeviceMemoryLevel;
    const int memory = engine::Device().memory_megabytes;
    const int wish = std::clamp(engine::Preferences::GetInt("MemoryOverride"), int(Invalid), int(VeryHigh));
    const DeviceMemoryLevel level =
        engine::Preferences::Has("MemoryOverride") ? DeviceMemoryLevel(wish) : Kernel::LevelOf(memory);
    engine::LogDebug("Setting systemMemorySize " + std::to_string(memory) +
                     " to Memory Level: " + std::string(engine::EnumName(level)));
    return level;
}

}  // namespace

bool Kernel::Boot() {
    failure_.clear();
    if (!engine::BuildScene("Boot", *Scene::Boot())) Fail("The boot scene is missing or damaged");
    return failure_.empty();
}

void Kernel::Fail(const std::string& reason) {
    engine::LogError(reason);
    failure_ = reason;
    engine::Loop::Quit();
}

DeviceMemoryLevel Kernel::LevelOf(int megabytes) {
    if (megabytes <= 1024) return DeviceMemoryLevel::VeryLow;
    if (megabytes < 2048) return DeviceMemoryLevel::Low;
    if (megabytes < 3072) return DeviceMemoryLevel::Medium;
    return megabytes < 4096 ? DeviceMemoryLevel::High : DeviceMemoryLevel::VeryHigh;
}

void Kernel::Awake() {
    engine::EventSystem* events = engine::EventSystem::Make();
    events->SetDragThreshold(20);
    events->GetObject()->Add<InputModule>();
    events->GetObject()->Add<EventSystemSingleton>();
    EventSystemSingleton::ForceInitSingleton();
    GameSession::SessionID = engine::NewGuid();
    const bool stays_awake = engine::Preferences::GetInt("PreventScreenTimeOut", 1) > 0;
    engine::SetSleepTimeout(stays_awake ? engine::kNeverSleep : engine::kSleepAsUsual);
    Start(StartGame());
}

// ---- The start ----

Routine Kernel::StartGame() {
    try {
        co_await LoadGame();
    } catch (const std::exception& error) {
        // After some failures, such as a damaged content file, a message is already shown. Its button ends or restarts
        // the game.
        if (ServerConnector::IsNull() || !ServerConnector::Instance()->IsFatalErrorShown()) Fail(error.what());
    }
}

Routine Kernel::LoadGame() {
    GameSession::MemoryLevel = MeasureMemory();
    engine::Clock::SetTargetFrameRate(FPS);
    Splash->Start(Splash->PlaySplashVideo());  // not awaited: the game loads meanwhile

    StateInfo = engine::Copy(StateInfoPrefab);
    const engine::Async<Scene*> loading = Scene::Load("Root");
    Scene* root = co_await loading;
    Scene::SetActive(root);
    co_await LocalisationManager::Instance()->LoadInitialLocalisationData();  // for the message about a lost connection
    ServerConnector::Instance()->CheckInternetConnectionInitial();
    co_await ServerConnector::Instance()->InternetConnectivityWaitHandleWrapper();

    // These two may have been created in the boot scene, which is never unloaded. In the root scene, a restart destroys
    // them, but only after the screens.
    Dispatcher::Instance()->GetObject()->MoveToScene(root);
    StateManager::Instance()->GetObject()->MoveToScene(root);

    GameBaseLoader* loader = GameBaseLoader::Instance();
    loader->LoadCompleteEvent.Remove(this, &Kernel::LoadCompleted);
    loader->LoadCompleteEvent.Add(this, &Kernel::LoadCompleted);
    co_await loader->Start(loader->InitialiseGame());
}

void Kernel::LoadCompleted() {
    if (Splash) Splash->LoadingComplete();
}

// ---- Restart ----

void Kernel::ShowSplash() {
    Splash->ShowBackground();
}

void Kernel::ReloadGame() {
    if (std::exchange(reloading_, true)) return;
    StopAllTasks();  // a start may still be running
    Start(ReloadGameCoroutine());
}

Routine Kernel::ReloadGameCoroutine() {
    co_await FinishWork();
    DevServerDevPendingRewards::Cleanup();
    DevServerDevMessages::Cleanup();
    DevServerLeaderboardData::Cleanup();

    engine::SetScreenOrientation(engine::ScreenOrientation::Portrait);
    engine::Clock::SetScale(1);
    EventSystemSingleton::AllowInput();
    Scene::SetActive(Scene::Boot());
    SpriteAtlasLateBinder::Instance()->CleanUp();
    engine::task::StopAsyncs();  // what still waits for a file or a service mustn't resume in the new game
    co_await UnloadScenes();

    MonoSingletonBase::ClearAllSingletons();
    engine::task::StopAsyncs();  // tasks that the screens have started while they were unloaded mustn't resume, either
    engine::Loop::ResetForReload();
    co_await NextFrame();
    co_await Scene::FreeUnusedAssets();
    if (StateInfo) StateInfo->Destroy();

    reloading_ = false;
    co_await NextFrame();
    EventSystemSingleton::SwitchInput(true);  // the code that had disabled input no longer exists
    Start(StartGame());
}

// Waits until the server is idle, but no longer than kServerTimeout. The server may have charged the player, but not
// yet delivered what was bought.
Routine Kernel::FinishWork() {
    EventSystemSingleton::LimitInput({});
    const double end = engine::Clock::RealNow() + kServerTimeout;
    co_await NextFrame();
    co_await engine::Until([end] {
        const bool is_busy = !Dispatcher::IsNull() && Dispatcher::Instance()->IsServerBusy();
        return !is_busy || engine::Clock::RealNow() >= end;
    });
}

Routine Kernel::UnloadScenes() {
    while (Scene::Loaded().size() > 1) {
        Scene* scene = Scene::Loaded().back();
        for (engine::Object* object : std::vector(scene->Roots())) object->SetActive(false);
        // Timers still run and may ask the server. These requests are ignored, but must not create a new dispatcher.
        if (!Dispatcher::IsNull() && !Dispatcher::Instance()->IsActiveAndEnabled())
            Dispatcher::Instance()->GetObject()->MoveToScene(Scene::Boot());
        co_await Scene::Unload(scene);
    }
}

}  // namespace game
