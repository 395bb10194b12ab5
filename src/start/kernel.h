#pragma once
// Starts and restarts the game. The kernel is in the boot scene, which is never unloaded. Most other systems are
// created by each start and destroyed by a restart, for example after a change of language or a lost session.
//
//   Kernel::Boot();                       // called by the program, which then steps the main loop
//   GameSession::ReloadGame.Raise();      // restarts the game from anywhere

#include "core/game_session.h"
#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class SplashScreen;

class Kernel final : public engine::Component {
public:
    static bool Boot();  // false if the start fails at once; see Failure()

    // The reason, if the game quits by itself because it couldn't start. Otherwise empty.
    static const std::string& Failure() { return failure_; }

    static DeviceMemoryLevel MemoryLevel() { return GameSession::MemoryLevel; }
    static DeviceMemoryLevel LevelOf(int megabytes);

    static const std::string& SessionID() { return GameSession::SessionID; }

    void ShowSplash();  // covers the screen until the game has started

    // Unloads all scenes but the boot scene, and starts the game again. Does nothing while a restart is running.
    void ReloadGame();
    static bool Reloading() { return reloading_; }

    void Awake() override;
    void OnDestroy() override { reloading_ = false; }

private:
    static void Fail(const std::string& reason);
    engine::Routine StartGame();
    engine::Routine LoadGame();
    engine::Routine ReloadGameCoroutine();
    engine::Routine FinishWork();
    engine::Routine UnloadScenes();
    void LoadCompleted();

    engine::Ref<SplashScreen> Splash;
    engine::Ref<engine::Object> StateInfoPrefab;
    engine::Ref<engine::Object> StateInfo;  // the definitions of all screens
    int FPS = 30;                           // frames per second, until a screen changes it

    static inline std::string failure_;
    static inline bool reloading_ = false;

    DESCRIBE(Kernel, base(engine::Component), fields(Splash, StateInfoPrefab, FPS))
};

}  // namespace game
