/*
 * Runs as several coroutines side by side. EarlyShow() starts the fade-in and the first texts;
 * Show() adds music, creatures and the wait for GameBaseLoader. After that, Cleanup() is called
 * either directly or at the end of the new player's flow. It raises LoadCompleteEvent, through
 * which Kernel makes the splash screen leave, stops the coroutines and starts Leave(), which
 * follows the splash screen's state before it hides everything.
 */
#include "start/loading_screen.h"

#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "content/util/extension_methods.h"
#include "content/util/helpers.h"
#include "data/layer/data_layer.h"
#include "engine/anim/motion.h"
#include "frame/system_button_event_handler_stack.h"
#include "online/orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/initial_save_handler.h"
#include "start/loading_bar.h"
#include "start/splash_screen.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;
using engine::Until;

namespace game {

SYSTEM(LoadingScreen)

namespace {

void SetVisible(const engine::Ref<engine::Text>& text, bool visible) {
    if (text) text->GetObject()->SetActive(visible);
}

// Shows a text by its id.
void Show(const engine::Ref<engine::Text>& text, const std::string& id) {
    if (!text) return;
    text->SetContent(LocaliseOr(id));
    text->GetObject()->SetActive(true);
}

// Returns whether the few texts that come with the program are loaded.
bool HasFirstTexts() {
    return LocalisationManager::Instance()->IsGroupLoaded("client/localisation_data/loc_Initial.json");
}

}  // namespace

// ---- The first texts ----

void LoadingScreen::Awake() {
    engine::Motion::SetFade(GetObject(), 0);
}

void LoadingScreen::EarlyShow() {
    Start(Appear());
    SetVisible(CuteText, false);
    Start(ShowCuteText());
    Start(ShowSpinnerText());
}

Routine LoadingScreen::Appear() {
    co_await Until([] { return !SplashScreen::IsIntroducing(); });
    co_await engine::Motion::Fade(GetObject(), 1, 0.3f);
}

Routine LoadingScreen::ShowSpinnerText() {
    co_await Until(HasFirstTexts);
    // Qualified, because inside the class the plain name would find the member Show() and not the
    // helper above.
    game::Show(SpinnerText, "LOADING_SPINNER");
}

Routine LoadingScreen::ShowCuteText() {
    co_await Until(HasFirstTexts);
    std::vector<std::string> keys = LocalisationManager::Convert()->GetKeysThatContain("CUTE_LOADING_");
    // ShowNextCuteText() reads the front of the queue without a check, so neither it nor a timer
    // may start with an empty queue.
    if (keys.empty()) co_return;
    ExtensionMethods::RandomSort(keys);
    CuteTextKeyOrder.assign(keys.begin(), keys.end());
    ShowNextCuteText();

    // Timers are only available later.
    const double shown = engine::Clock::RealNow();
    co_await Until(TimerManager::IsInitialised);
    // The first text was already visible while the timers were awaited, so only the rest of its
    // interval is left: with an interval of 2 seconds and 0.5 elapsed, the timer gets 1.5. If more
    // than the interval has passed, the next text comes at once.
    const double elapsed = engine::Clock::RealNow() - shown, interval = double(CuteTextInterval);
    if (elapsed > interval)
        PickCuteText();
    else
        CuteTextTimer = TimerManager::AddTimer(interval - elapsed, 1, this, &LoadingScreen::PickCuteText);
}

void LoadingScreen::PickCuteText() {
    ShowNextCuteText();
    // Each call sets up the next timer and overwrites the handle, so that Leave() clears the
    // latest one.
    CuteTextTimer = TimerManager::AddTimer(double(CuteTextInterval), 1, this, &LoadingScreen::PickCuteText);
}

void LoadingScreen::ShowNextCuteText() {
    game::Show(CuteText, CuteTextKeyOrder.front());
    // Rotates the queue: A, B, C becomes B, C, A. The random order is thus chosen once and then
    // repeated.
    CuteTextKeyOrder.push_back(CuteTextKeyOrder.front());
    CuteTextKeyOrder.pop_front();
}

// ---- The whole screen ----

void LoadingScreen::Show() {
    SetVisible(HintText, false);
    if (UserIDText) UserIDText->SetContent("");
    ZXAudioManager::PlayLooping(SoundEvent::MusTitle);
    Start(FadeInMonsters());
    Start(ShowCoroutine());
    Start(ShowUserIDCoroutine());
}

Routine LoadingScreen::FadeInMonsters() {
    while (Group && Group->Alpha() < 1) {
        // The alpha is capped at 1, which also ends the loop. With a GroupFadeTime of 2, the fade
        // from 0 takes half a second.
        Group->SetAlpha(std::min(Group->Alpha() + GroupFadeTime * engine::Clock::Delta(), 1.0f));
        co_await engine::NextFrame();
    }
}

Routine LoadingScreen::ShowCoroutine() {
    GetObject()->SetActive(true);
    if (OverlayCanvas) OverlayCanvas->SetActive(true);
    if (SafeOverlayCanvas) SafeOverlayCanvas->SetActive(true);
    // Both are needed: the screen stays while the steps are unfinished, and also while the player
    // hasn't accepted the terms.
    co_await Until([] {
        const GameBaseLoader& loader = *GameBaseLoader::Instance();
        return loader.Loaded && loader.TermsAccepted;
    });
    CheckInitialTutorial();
}

Routine LoadingScreen::ShowUserIDCoroutine() {
    co_await Until([] { return !OrvaneAccounts::UserID().empty(); });
    if (UserIDText) UserIDText->SetContent("U: " + UtilityMethods::Hack_EncryptID(OrvaneAccounts::UserID()));
}

Routine LoadingScreen::ShowHintText() {
    co_await Until([] { return LocalisationManager::Instance()->IsLoaded; });
    const std::vector<std::string> keys = LocalisationManager::Convert()->GetKeysThatContain("HINT_LOADING_");
    if (!keys.empty()) game::Show(HintText, keys[size_t(engine::RandomInt(0, int(keys.size())))]);
}

// ---- Closing ----

void LoadingScreen::CheckInitialTutorial() {
    if (DataLayer::Instance()->UserGameData->IsTutorialComplete(0))
        Cleanup();
    else
        InitialSaveHandler::Instance()->BeginInitialFlow();
}

void LoadingScreen::Cleanup() {
    ZXAudioManager::Stop(SoundEvent::MusTitle, 2);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // Must come before Leave() is started. Kernel's handler starts the splash screen's own
    // Leave(), whose waiting state is what the one here reads.
    GameBaseLoader::Instance()->LoadCompleteEvent.Raise();
    SystemButtonEventHandlerStack::Instance()->SystemButtonEnabled = true;
    // Ends the coroutines of EarlyShow() and Show(), such as a fade-in that would work against
    // Leave(). After Start(Leave()), this call would stop that one too. The timer of the texts
    // isn't a coroutine and runs on until Leave() clears it.
    StopAllTasks();
    Start(Leave());
}

Routine LoadingScreen::Leave() {
    // Show the texts only if the next screen isn't ready soon. Without them the game would then seem to be stuck, but
    // texts that vanish at once would only flicker.
    const auto is_ready = [] { return !SplashScreen::IsWaiting(); };
    co_await Until([] { return !SplashScreen::IsIntroducing(); });
    // Counted from the end of the logo. If the next screen is ready 0.2 seconds later, the fade-in
    // is skipped; if it takes 1 second, the texts start to appear after 0.4.
    co_await engine::UntilOrTimeout(0.4f, is_ready);
    if (!is_ready()) co_await engine::Motion::Fade(GetObject(), 1, 0.3f);
    co_await Until(is_ready);
    // Cleared only after the wait, so that the texts keep taking turns during it, but don't change
    // while they fade out.
    TimerManager::ClearTimer(CuteTextTimer);
    co_await engine::Motion::Fade(GetObject(), 0, 0.2f);
    SetVisible(CuteText, false);
    SetVisible(HintText, false);
    LoadingBar::Instance()->Show(false);
    for (const engine::Ref<engine::Object>& monster : SkeletalAnims)
        if (monster) monster->Destroy();
    SkeletalAnims.clear();

    if (OverlayCanvas) OverlayCanvas->SetActive(false);
    if (SafeOverlayCanvas) SafeOverlayCanvas->SetActive(false);
    GetObject()->SetActive(false);
}

}  // namespace game
