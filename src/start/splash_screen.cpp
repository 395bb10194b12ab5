/*
 * Covers the screen with a background, plays the logo on it while the game loads, and finally
 * uncovers the first screen. Kernel starts PlaySplashVideo() with each start; if ShowBackground()
 * has already covered the screen for a restart, that background is kept. LoadingComplete() starts
 * Leave(), which waits for the logo and for the painted pictures. The static queries let
 * LoadingScreen time its texts by these phases.
 */
#include "start/splash_screen.h"

#include "engine/base/date.h"
#include "engine/draw/paint_queue.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(SplashScreen)
REGISTER(SplashScreenLogo)
REGISTER(LoadingBackground)

// ---- The logo ----

namespace {
const engine::Expects<SplashScreenLogo> expects{{"Start", {"OnAnimFinished"}}};
}

void SplashScreenLogo::Play() {
    engine::Play(LogoAnim, "Start", this);
}

// ---- The background ----

void LoadingBackground::SetBackground() {
    if (!BGImage) return;
    // The default stays if no period matches or a date can't be parsed. If periods overlap, the
    // last match in the list wins.
    BGImage->SetSprite(DefaultBG);
    const engine::DateTime now = engine::UtcNow();
    for (const TimedBGData& timed : TimeBGDataList) {
        const auto from = engine::ParseDate(timed.AvailableFrom, engine::Zone::Local);
        const auto until = engine::ParseDate(timed.AvailableUntil, engine::Zone::Local);
        if (from && until && *from < now && now < *until) BGImage->SetSprite(timed.BGSprite);
    }
}

void LoadingBackground::Arrive() {
    engine::Play(GetObject()->Get<engine::Animator>(), "Arrive", this);
}

void LoadingBackground::ShowName(bool show) {
    if (Name) Name->SetActive(show);
}

engine::Async<void> LoadingBackground::Leave() {
    return engine::Play(GetObject()->Get<engine::Animator>(), "Leave", this);
}

// ---- The splash screen ----

namespace {

// Waits until other threads have painted all pictures that are needed now, but no longer than `max_seconds`.
engine::UntilOrTimeout<bool (*)()> UntilPainted(float max_seconds) {
    return {max_seconds, [] { return engine::PaintQueue::Unfinished() == 0; }};
}

void TakeTaps(const engine::Ref<engine::Canvas>& canvas, bool take) {
    if (auto* group = canvas ? canvas->GetObject()->Get<engine::CanvasGroup>() : nullptr) group->SetBlocksTaps(take);
}

}  // namespace

void SplashScreen::ShowBackground() {
    MakeBackground();
    if (!Background) return;
    Background->Arrive();
    Background->ShowName(true);
}

void SplashScreen::MakeBackground() {
    // A Leave() that is still running would otherwise resume and clear the new background. Once
    // stopped, it can't reset waits_ any more, so that is done here.
    leaving_.Stop();
    waits_ = false;
    Clear();  // left over from an interrupted start
    TakeTaps(Canvas, true);
    Show(true);
    LoadingBackground = Make(LoadingBackgroundPath);
    Background = LoadingBackground ? LoadingBackground->Get<game::LoadingBackground>() : nullptr;
    if (Background) Background->SetBackground();
}

engine::Routine SplashScreen::PlaySplashVideo() {
    const bool is_there = Background && !leaving_;  // a restart has already covered the screen
    if (!is_there) MakeBackground();
    if (SplashLogo) SplashLogo->GetObject()->Destroy();
    if (engine::Object* logo = Make(SplashLogoPath)) SplashLogo = logo->Get<SplashScreenLogo>();

    co_await engine::NextFrame();
    if (!is_there) {
        // Runs on its own, because the arrival may wait up to 10 seconds for its pictures, while
        // the logo below waits only half a second.
        Start(ArriveWhenPainted());
        co_await UntilPainted(0.5f);  // seconds at most: on a busy machine, the name may appear over a dark screen
    }
    // The name is hidden while a logo plays, and shown at once if there is none.
    if (Background) Background->ShowName(!SplashLogo);
    if (!SplashLogo) co_return;
    SplashLogo->Play();
    // The logo may be destroyed during the wait, for example by Clear(). The empty reference then
    // ends the wait and isn't read.
    co_await engine::Until([this] { return !SplashLogo || SplashLogo->IsFinished; });
    if (Background) Background->ShowName(true);
    if (SplashLogo) SplashLogo->GetObject()->Destroy();
}

engine::Routine SplashScreen::ArriveWhenPainted() {
    co_await UntilPainted(10);
    if (Background) Background->Arrive();
}

void SplashScreen::LoadingComplete() {
    // While the screen is leaving, further calls do nothing.
    if (!leaving_) leaving_ = Start(Leave());
}

engine::Routine SplashScreen::Leave() {
    // Set before the first wait, so that IsWaiting() also holds while the logo is still playing.
    waits_ = true;
    co_await engine::Until([this] { return !IsPlaying(); });
    co_await UntilPainted(10);  // the pictures of the next screen
    // From here on LoadingScreen may fade out, and taps reach the next screen although the
    // background's animation is still to come.
    waits_ = false;
    TakeTaps(Canvas, false);
    if (Background) co_await Background->Leave();
    Show(false);
    Clear();
}

bool SplashScreen::IsShown() {
    const auto* splash = engine::Object::FindFirst<SplashScreen>();
    return splash && splash->LoadingBackground;
}

bool SplashScreen::IsIntroducing() {
    const auto* splash = engine::Object::FindFirst<SplashScreen>();
    return splash && splash->IsPlaying();
}

bool SplashScreen::IsWaiting() {
    const auto* splash = engine::Object::FindFirst<SplashScreen>();
    return splash && splash->waits_;
}

engine::Object* SplashScreen::Make(const std::string& path) const {
    // A missing template isn't an error: the callers test for null and go on without a background
    // or logo.
    return engine::Template::Exists(path) ? engine::Copy(engine::Template::Load(path), InstantiationContainer.Get())
                                          : nullptr;
}

void SplashScreen::Show(bool show) {
    if (Camera) Camera->GetObject()->SetActive(show);
    if (Canvas) Canvas->GetObject()->SetActive(show);
}

void SplashScreen::Clear() {
    if (LoadingBackground) LoadingBackground->Destroy();
    if (SplashLogo) SplashLogo->GetObject()->Destroy();
}

}  // namespace game
