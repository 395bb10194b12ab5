#pragma once
// Loads the game step by step, while the loading screen shows the progress. The order matters: later steps read what
// earlier ones have loaded.

#include "core/base/singleton.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "start/priority_bundle_downloader.h"

namespace game {

class GameBaseLoader final : public MonoSingleton<GameBaseLoader> {
public:
    // Ends when the first screen is open. For new players it ends earlier: InitialSaveHandler opens their first screen.
    engine::Routine InitialiseGame();
    void Progress(float progress, bool force);  // sets the loading bar, from 0 to 1
    // Called when the player has agreed to download more content. Remembers that, and calls RunPriorityBundleLoading().
    engine::Async<void> CheckAdditionalContentAccepted();

    // Restarts the game from any screen. If the game is just changing to another screen, waits until that is open.
    void ReloadGame();

    bool Loaded = false;  // all steps are done
    // Restart if the minimised window is restored now, unless GameSession::IsAwayOnPurpose.
    bool GameReloadOnReconnect = true;
    bool TermsAccepted = false;  // in their current version
    bool AdditionalContentAccepted = false;
    engine::Event<> LoadCompleteEvent;  // the loading screen is closing
    engine::Event<> AdditionalContentAcceptedEvent;

    void Awake() override;
    void OnPause(bool paused) override;

    DESCRIBE(GameBaseLoader, base(engine::Component), fields(RootCanvas, TCPrefab, PriorityBundleDownloader))

private:
    // In the order in which they run.
    engine::Routine LoadGame();
    engine::Routine LoadContent();
    engine::Routine LoadTexts();
    void LoadLoot();
    engine::Async<void> LoadCommonAtlases();
    void LoadTables();
    engine::Routine LoadPlayer();
    engine::Routine CheckTermsAndConditionsAndSignIn();
    engine::Async<void> ProcessInitialSignIn();
    engine::Routine StartSystems();
    engine::Routine LoadChapter();
    engine::Routine WaitForShop();
    engine::Routine OpenGame();
    engine::Routine LoadPriorityBundles();
    engine::Routine EnterFirstState();

    engine::Routine ReloadAfterChange();

    engine::Ref<engine::Object> RootCanvas;  // where the terms are shown
    engine::Ref<engine::Object> TCPrefab;
    engine::Ref<game::PriorityBundleDownloader> PriorityBundleDownloader;
    engine::TaskHandle reload_;  // waits until a screen that is opening can be left
};

}  // namespace game
