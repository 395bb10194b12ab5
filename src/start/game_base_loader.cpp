/*
 * Takes the game from launch to its first screen, and back to a restart, as a chain of coroutines.
 * InitialiseGame connects to the server and then awaits LoadGame, which loads the content, the
 * player, the systems and the first screen in that order, because later steps read what earlier
 * ones have stored. Calls that are awaited hold up the chain, while those passed to Start run
 * beside it, and a later step waits for a flag where it needs their result. Loaded is true only
 * between the end of LoadGame and the next restart, and GameReloadOnReconnect decides whether a
 * return from the background restarts the game.
 */
#include "start/game_base_loader.h"

#include "arena/pvp_arena_system.h"
#include "battle/battle_challenge.h"
#include "battle/pvp_battle_loader.h"
#include "board/drop_collection_spawn_table.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/catalogue/content_layer.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_image_manager.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "content/tables/credits_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/player_levels_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/util/object_extensions.h"
#include "core/game_session.h"
#include "core/log/orvane_debug.h"
#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "data/rules/stats.h"
#include "data/storage/remote_data_saver.h"
#include "devtools/developer_mode.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "frame/auto_open_state_system.h"
#include "frame/full_screen_popup_system.h"
#include "loot/loot_tables.h"
#include "map/map_manager.h"
#include "meta/calendars/login_calendar_system.h"
#include "meta/events/challenge_event_system.h"
#include "meta/events/seasonal_event_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_system.h"
#include "notify/push_notification_system.h"
#include "notify/scheduled_push_notification_system.h"
#include "online/analytics_system.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "online/tcp_client.h"
#include "rewards/chests/chest_system.h"
#include "server/core/dev_server.h"
#include "shop/ads.h"
#include "shop/shop.h"
#include "start/kernel.h"
#include "start/loading_bar.h"
#include "start/loading_screen.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/zx_audio_manager.h"

using engine::Async;
using engine::Routine;
using engine::Until;

namespace game {

SYSTEM(GameBaseLoader)

namespace {

constexpr float kShopInitializedWaitTime = 20;  // seconds until a message asks the player to start the game again

// Names of preferences.
constexpr const char* kTermsAccepted = "TermsAccepted";  // the accepted version
// The version of the game in which the player agreed to download more; empty if they haven't.
constexpr const char* kContentAcceptedVersion = "ContentAcceptedVersion";
constexpr const char* kPreviousLoadedVersion = "PreviousLoadedVersion";

// LoadContent waits for the whole list, so each name added here lengthens the start for every
// player.
constexpr const char* kCommonAtlases[] = {"monster_thumbnails_atlas", "common_ui_atlas",  "common_card_atlas",
                                          "loading_spinner_atlas",    "chest_atlas",      "common_currency_atlas",
                                          "main_menu_atlas",          "app_rating_atlas", "arena_atlas",
                                          "collection_atlas",         "effects_atlas",    "shop_ui_atlas",
                                          "monster_stats_atlas"};

template <class System>
void MoveTo(engine::Scene* scene) {
    System::Instance()->GetObject()->MoveToScene(scene);
}

// The answer comes from the player's records, so call this only after LoadPlayer has initialised
// DataLayer.
bool HasFinishedFirstTutorial() {
    return DataLayer::Instance()->UserGameData->IsTutorialComplete(0);
}

}  // namespace

// Replaces the empty loader that was created if code asked for the instance before this scene was loaded.
void GameBaseLoader::Awake() {
    // IsNull comes first so that the check doesn't itself create an empty loader through
    // Instance(), only to clear it again.
    if (!IsNull() && Instance() != this) Instance()->ClearInstance();
    GameSession::ReloadGame.Add(this, &GameBaseLoader::ReloadGame);
    GameSession::Progress.Add(this, [this](float progress) { Progress(progress, false); });
}

// Both conditions must hold: the flag is off during sign-in and again from OpenGame onwards, and
// IsAwayOnPurpose covers the absences that the game itself has caused.
void GameBaseLoader::OnPause(bool paused) {
    if (!paused && GameReloadOnReconnect && !GameSession::IsAwayOnPurpose) ReloadGame();
}

// The value is a fraction from 0 to 1, so 0.15 is logged as 15%. Within the loading steps, force
// is true only for the final 1.
void GameBaseLoader::Progress(float progress, bool force) {
    engine::LogDebug("Loaded: " + std::to_string(engine::RoundToInt(progress * 100)) + "%");
    LoadingBar::Instance()->SetProgress(progress, force);
}

// ---- The connection to the server ----

Routine GameBaseLoader::InitialiseGame() {
    Loaded = false;
    OrvaneDebug::Initialise();
    co_await LocalisationManager::Instance()->LoadInitialLocalisationData();
    LoadingScreen::Instance()->EarlyShow();

    // The end of Initialise isn't taken as proof of a connection. The Until holds the start until
    // the Initialised flag is set, so without a server the game gets no further than this.
    ServerConnector* connector = ServerConnector::Instance();
    co_await connector->InternetConnectivityWaitHandle;
    co_await connector->Initialise();
    co_await Until([] { return ServerConnector::Instance()->Initialised; });
    // Isn't awaited, so the accounts get ready while the data loads. LoadPlayer later waits for
    // AccountsInitialisedWaitHandle before it uses them.
    OrvaneAccounts::Instance()->InitialiseAccountsAsync();
    Progress(0.1f, false);
    co_await DataLoader::Instance()->Initialise();
    Progress(0.15f, false);
    Stats::ForceInitSingleton();      // without it, statistics are dropped
    TCPClient::ForceInitSingleton();  // asks a look-up server, if the build settings name one
    co_await DevServer::Instance()->Initialise();
    DeveloperMode::Begin();
    co_await LoadGame();
}

// ---- The steps, in order ----

Routine GameBaseLoader::LoadGame() {
    co_await LoadContent();
    Progress(0.6f, false);
    co_await LoadPlayer();
    Progress(0.85f, false);
    co_await StartSystems();
    Progress(0.92f, false);
    co_await OpenGame();

    StateManager::Instance()->PreloadStateContent();
    Progress(1, true);
    // Set before the update checks begin: these are fire-and-forget, so a slow answer delays
    // neither the flag nor the player.
    Loaded = true;
    DataLoader::Instance()->CheckForFileUpdatesFireAndForget();
    DataLoader::Instance()->CheckForBucketUpdatesFireAndForget();
}

// ---- Content, which is the same for all players ----

Routine GameBaseLoader::LoadContent() {
    Global::ForceInitSingleton();
    co_await TimerManager::InternalManager::Instance()->Initialise();
    co_await ZXAudioManager::Instance()->Initialise();
    LoadingScreen::Instance()->Show();
    Progress(0.3f, false);
    co_await Global::Instance()->LoadCConfig();
    MoveTo<Ads>(engine::Scene::Boot());  // ads outlive a reload
    Ads::Instance()->Initialise();
    Progress(0.35f, false);
    co_await LoadTexts();
    Progress(0.4f, false);
    // Runs beside the steps below. The end of LoadContent therefore doesn't mean that this routine
    // has ended.
    Start(ContentLayer::Instance()->LoadContentData());
    LoadLoot();
    Progress(0.5f, false);
    CombatModifiersDataTable::Instance()->LoadTableAsync();
    co_await LoadCommonAtlases();
    LoadTables();
    co_await MonsterUpgradeDataTable::Instance()->LoadData();
}

// InitialiseGame has loaded only the initial texts; this loads the rest. It must finish before
// LoadPlayer, whose terms prompt is localised as soon as it is created.
Routine GameBaseLoader::LoadTexts() {
    co_await LocalisationManager::Instance()->LoadLocalisationData();
    MoveTo<LocalisationManager>(engine::Scene::Find("Root"));
    co_await LocalisationImageManager::Instance()->LoadData();
    MoveTo<LocalisationImageManager>(engine::Scene::Find("Root"));
    DialogueSystem::Instance()->CacheUI();
}

// Only sets the loading going. Nothing waits here, so the return of this method says nothing about
// whether a table is ready to roll on.
void GameBaseLoader::LoadLoot() {
    CollectionRollTables::Instance()->LoadTableAsync();
    TeamBuildingRewardTables::Instance()->LoadTableAsync();
    FactionSeasonRewardTables::Instance()->LoadTableAsync();
    FriendlingRollTables::Instance()->LoadTableAsync();
    DailySpinRewardsRollableManager::Instance()->InitAsync();
    BattleRewardsRollableManager::Instance()->InitAsync();
    ShopDailyItemsRollableManager::Instance()->InitAsync();
    GeneratorRollableManager::Instance()->InitAsync();
    TeamBuildingRollableManager::Instance()->InitAsync();
    GachaRewardsRollableManager::Instance()->InitAsync();
    SeasonalEventRollableManager::Instance()->InitAsync();
    ObjectivesRollableManager::Instance()->InitAsync();
    MonthlyBundlesRollableManager::Instance()->InitAsync();
    TokenMonsterSummonRollableManager::Instance()->InitAsync();
    EggHatchingRollableManager::Instance()->InitAsync();
}

// Collects all the loads first and then awaits them together, so that one slow atlas doesn't keep
// the next from being requested. A failure to wait here would let the start go on with atlases
// still missing.
Async<void> GameBaseLoader::LoadCommonAtlases() {
    std::vector<Async<void>> atlases;
    for (const char* name : kCommonAtlases)
        atlases.push_back(SpriteAtlasLateBinder::Instance()->ForceLoadAtlasAsync(name));
    co_await engine::All(atlases);
}

void GameBaseLoader::LoadTables() {
    CombatEffectsDataTable::Instance()->Initialise();
    PlayerEffectsDataTable::Instance()->Initialise();
    ChaptersDataTable::Instance()->LoadTableAsync();
    SubchaptersDataTable::Instance()->LoadTableAsync();
    NodesDataTable::Instance()->LoadTableAsync();
    // Isn't awaited here; LoadChapter waits for IsInitialised before it asks this table for the
    // battles of a chapter.
    BattlesDataTable::Instance()->InitAsync();
    LoginCalendarDataTable::Instance()->InitAsync();
    QuestObjectiveDataTable::Instance()->InitAsync();
    ChallengesDataTable::Instance()->LoadTableAsync();
    PlayerLevelsDataTable::Instance()->LoadTableAsync();
    DropCollectionConfigDataTable::Instance()->LoadTableAsync();
    DropCollectionSpawnTable::Instance()->LoadTableAsync();
    CreditsTable::Instance()->Initialise();
}

// ---- The player ----

Routine GameBaseLoader::LoadPlayer() {
    // Pairs with InitialiseAccountsAsync in InitialiseGame. Before this handle is set, CurrentUser
    // can't tell whether the player is signed in.
    co_await OrvaneAccounts::Instance()->AccountsInitialisedWaitHandle;
    GameReloadOnReconnect = false;  // signing in may open another program; the return mustn't restart the game
    co_await CheckTermsAndConditionsAndSignIn();
    GameReloadOnReconnect = true;
    // Comes after the sign-in, when it is settled whose data is to be saved and loaded.
    RemoteDataSaver::Instance()->Initialise();
    Progress(0.7f, false);
    // Until now the server time may be that of the device. The records need the right one: it decides, for example, how
    // many keys have come back since the last visit.
    co_await TimerManager::ForceUpdateServerTime();
    co_await DataLayer::Instance()->Initialise();
}

Routine GameBaseLoader::CheckTermsAndConditionsAndSignIn() {
    // The stored number must equal the server's, so new terms are put to players who accepted
    // older ones: with 2 stored and 3 on the server, the result is false and the prompt opens.
    TermsAccepted =
        engine::Preferences::GetInt(kTermsAccepted) == ServerConnector::Instance()->VersionToServer->TermsVersion;
    if (TermsAccepted) {
        // A guest counts as a user here, so a guest who has accepted the current terms isn't asked
        // about accounts at each start.
        if (!OrvaneAccounts::Instance()->CurrentUser) co_await ProcessInitialSignIn();
        co_return;
    }
    co_await Until([] { return !SplashScreen::IsIntroducing(); });
    ExtensionMethods::LocaliseAllTexts(engine::Copy(TCPrefab, RootCanvas.Get()));
    // Has no time limit: loading rests here until the member turns true while the prompt is open.
    // Nothing that needs an account may move above this line.
    co_await Until([this] { return TermsAccepted; });
    Progress(0.65f, false);
    co_await ProcessInitialSignIn();
}

Async<void> GameBaseLoader::ProcessInitialSignIn() {
    OrvaneAccounts* accounts = OrvaneAccounts::Instance();
    // Only a full account skips the prompt. A guest who has just accepted new terms is asked
    // again, but keeps the guest account if the prompt ends without a sign-in, because CurrentUser
    // is then still set.
    if (accounts->CurrentUserAccountType() == OrvaneAccounts::AccountType::Full) co_return;
    co_await accounts->ShowStartupPrompt();
    if (!accounts->CurrentUser) co_await accounts->CreateGuestAccountAsync();
}

// ---- Systems that need the player's records ----

Routine GameBaseLoader::StartSystems() {
    Start(PushNotificationSystem::Instance()->Initialise());
    IGNotificationSystem::Instance()->Initialise();
    Start(Shop::Instance()->Initialise());
    Start(DialogueDataTable::Instance()->LoadDialoguesData());
    Start(TutorialSystem::Instance()->LoadTutorialData());
    Start(BattleChallenges::Instance()->Initialise());
    co_await AnalyticsSystem::Instance()->Initialise();
    // The tutorial data was started above without waiting. This is the point where the start needs
    // it.
    co_await Until([] { return TutorialSystem::Instance()->Initialised; });
    co_await LoadChapter();
    // The scene is loaded completely before it becomes the active one, and MapManager is used only
    // after that.
    engine::Scene::SetActive(co_await engine::Scene::Load("Landing"));
    Progress(0.9f, false);
    MapManager::Instance()->SetupPersistentDataFireAndForget();
    co_await WaitForShop();
}

Routine GameBaseLoader::LoadChapter() {
    Start(SeasonalEventSystem::Instance()->Setup());
    Start(ChallengeEventSystem::Instance()->Setup());
    Start(FullScreenPopupSystem::Instance()->Setup());
    Start(ScheduledPushNotificationSystem::Instance()->Setup());
    const int chapter = DataLayer::Instance()->UserGameData->CurrentChapterIndex;
    co_await LocalisationTable::Instance()->LoadDialogueForChapter(chapter);
    co_await Until([] { return BattlesDataTable::Instance()->IsInitialised; });
    BattlesDataTable* battles = BattlesDataTable::Instance();
    // Players past the first tutorial don't need a battle at once, so their group loads in the
    // background. New players go straight into one and must wait for it.
    if (HasFinishedFirstTutorial())
        battles->LoadGroupForChapterFireAndForget(chapter);
    else
        co_await battles->LoadGroupForChapter(chapter);  // InitialSaveHandler needs the first battle
}

Routine GameBaseLoader::WaitForShop() {
    // Each continue still runs the NextFrame in the loop header, so every pass takes one frame.
    // Time counts only while the message is hidden: at 0.05 seconds a frame it appears after about
    // 400 frames, and if it is closed with the shop still not ready, a new 20 seconds begin. If
    // the shop is ready already, the loop is skipped.
    for (float waited = 0; !Shop::IsInitialised; co_await engine::NextFrame()) {
        ShopInitializationFailPopUp* popup = ShopInitializationFailPopUp::Instance();
        if (popup->IsActive) continue;
        waited += engine::Clock::Delta();
        if (waited < kShopInitializedWaitTime) continue;
        waited = 0;
        popup->SetActive(true);
    }
    // Close the message if the store has answered after all: its only button quits the game.
    ShopInitializationFailPopUp::Instance()->SetActive(false);
}

// ---- Opening the game ----

Routine GameBaseLoader::OpenGame() {
    // The player is about to see the game, so a return from the background must no longer restart
    // it. The flag stays off until LoadPlayer runs again.
    GameReloadOnReconnect = false;
    ChestSystem::Instance()->Initialise();
    PvPArenaSystem::Instance()->Initialise();
    PvPBattleLoader::ForceInitSingleton();  // nothing else creates it before its first battle
    UpgradeSystem::Instance()->Initialise();
    // Awaited before any state opens, so that the first screen doesn't appear ahead of the bundles
    // it may use.
    co_await LoadPriorityBundles();
    Progress(0.96f, false);
    AutoOpenStateSystem::Instance()->Initialise();
    co_await EnterFirstState();
}

Routine GameBaseLoader::LoadPriorityBundles() {
    // Any stored version counts as consent, even an older one. A player who agreed in an earlier
    // version and now starts a newer one has both conditions true and waits for the download; a
    // new player without the Hub who never agreed skips it.
    AdditionalContentAccepted = !engine::Preferences::GetText(kContentAcceptedVersion).empty();
    const bool has_more = AdditionalContentAccepted || FeatureController::IsFeatureUnlocked(Feature::Hub);
    const bool is_new = engine::Preferences::GetText(kPreviousLoadedVersion) != engine::Device().app_version;
    if (has_more && is_new) co_await PriorityBundleDownloader->RunPriorityBundleLoading(true);
}

Async<void> GameBaseLoader::CheckAdditionalContentAccepted() {
    AdditionalContentAcceptedEvent.Raise();
    // Storing a non-empty text is what makes LoadPriorityBundles treat the player as having agreed
    // at later starts.
    engine::Preferences::SetText(kContentAcceptedVersion, engine::Device().app_version);
    PriorityBundleDownloader->RunPriorityBundleLoading(false);
    co_return;
}

// Opens the first screen, except for new players: InitialSaveHandler opens theirs.
Routine GameBaseLoader::EnterFirstState() {
    if (!HasFinishedFirstTutorial()) co_return;
    if (FeatureController::IsFeatureUnlocked(Feature::Hub))
        StateManager::ChangeState<State::Hub>();
    else
        StateManager::ChangeState<State::Map>();
    // ChangeState only begins the change. Waiting for its end keeps the progress below 100% until
    // the first screen is in place.
    co_await Until([] { return !StateManager::IsChangingState(); });
}

// ---- Restart ----

void GameBaseLoader::ReloadGame() {
    // Tells whether there is a screen to take down first. During loading there is none, and the
    // restart goes directly to the kernel at the end of this method.
    const bool is_on_screen = StateManager::CurrentState() && !StateManager::IsState<State::Loading>() &&
                              StateManager::CurrentMajorState() != State::Invalid();
    if (is_on_screen) {
        StateManager::Instance()->ReleasePreloadedContent();
        // UnloadState restarts the game when the transition has covered the screen.
        if (!StateManager::IsChangingState()) return StateManager::ChangeState<State::Unload>();
        // A change of state is under way, so the restart has to wait for it. The handle keeps
        // further requests during the same change from starting a second wait.
        if (!reload_) reload_ = Start(ReloadAfterChange());
        return;
    }
    Loaded = false;
    if (auto* kernel = engine::Object::FindFirst<Kernel>()) kernel->ReloadGame();
}

Routine GameBaseLoader::ReloadAfterChange() {
    co_await Until([] { return !StateManager::IsChangingState(); });
    // Cleared before the call because ReloadGame may find yet another change under way. With the
    // old handle still set it would start no new wait, and the restart would be lost.
    reload_ = {};
    ReloadGame();
}

}  // namespace game
