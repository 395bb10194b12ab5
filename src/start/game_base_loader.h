#pragma once
// Loads the game, step by step, while the loading screen shows how far it is. The order is that of needs: who reads
// something comes after it. What nobody waits for loads beside the rest.

#include "core/base/singleton.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "start/priority_bundle_downloader.h"

namespace game {

class GameBaseLoader final : public MonoSingleton<GameBaseLoader> {
public:
    engine::Routine InitialiseGame();           // over when the first screen is there, or a new player's first steps
    void Progress(float progress, bool force);  // of the loading bar, from 0 to 1
    engine::Async<void> CheckAdditionalContentAccepted();  // a tutorial has offered more content, and fetches it now

    // Starts the game afresh, from any screen; from one that is just opening, as soon as it is open.
    void ReloadGame();

    bool Loaded = false;                // all of it
    bool GameReloadOnReconnect = true;  // who comes back from another program now starts afresh
    bool TermsAccepted = false;         // in their present version
    bool AdditionalContentAccepted = false;
    engine::Event<> LoadCompleteEvent;  // the loading screen has gone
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
    engine::TaskHandle reload_;  // waits until the screen may be left
};

}  // namespace game
