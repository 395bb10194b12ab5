#pragma once
// Starts the game, and starts it afresh. It is the one system of the boot scene, which never unloads; all others are
// built by each start, and taken down by a reload: a change of language, a lost session, a return from another program
// while the game loads.
//
//   Kernel::Boot();                                  // the program's call; then step the main loop
//   ThisStart::ReloadGame.Raise();                   // everybody else's way to start afresh

#include "core/this_start.h"
#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class SplashScreen;

class Kernel final : public engine::Component {
public:
    static bool Boot();  // false when that can't even begin

    // Why the game could not start; empty when it could. It ends by itself then.
    static const std::string& Failure() { return failure_; }

    static DeviceMemoryLevel MemoryLevel() { return ThisStart::MemoryLevel; }
    static DeviceMemoryLevel LevelOf(int megabytes);

    static const std::string& SessionID() { return ThisStart::SessionID; }

    void ShowSplash();  // covers the screen until the game has started

    // Takes everything down and starts again. Ignored while that is under way.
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
    int FPS = 30;                           // pictures a second, until a screen says otherwise

    static inline std::string failure_;
    static inline bool reloading_ = false;

    DESCRIBE(Kernel, base(engine::Component), fields(Splash, StateInfoPrefab, FPS))
};

}  // namespace game
