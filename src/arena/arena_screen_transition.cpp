#include "arena/arena_screen_transition.h"

#include "core/input_gate.h"
#include "engine/core/scene.h"
#include "engine/draw/workshop.h"
#include "engine/scene/reference.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Ref;
using engine::Until;

SYSTEM(ArenaScreenTransition)

namespace {

const engine::Expects<ArenaScreenTransition> kExpects{{"start", {"ScreenIntroComplete"}},
                                                      {"complete", {"ScreenOutroComplete"}}};

void PermitInput(bool permit) {
    EventSystemSingleton* gate = EventSystemSingleton::Instance();
    if (gate && gate->GlobalEventSystem) gate->GlobalEventSystem->SetEnabled(permit);
}

}  // namespace

void ArenaScreenTransition::OnSingletonDestroy() {
    if (is_active_ && !EventSystemSingleton::IsNull()) PermitInput(true);  // nobody else would
    ScreenIntroBeginEvent.Clear();
    ScreenIntroCompleteEvent.Clear();
    ScreenOutroCompleteEvent.Clear();
    MonoSingleton::OnSingletonDestroy();
}

// Whoever waits for the curtain runs these two: they may outlive it.

engine::Routine ArenaScreenTransition::StartIntro() {
    const Ref<ArenaScreenTransition> self = this;
    if (is_active_) co_return;
    SetPlayer();
    SetOpponent();
    ScreenIntroBeginEvent.Raise();
    PermitInput(false);
    is_active_ = intro_ = true;
    engine::Play(AnimatorComponent, "start", this);
    ZXAudioManager::PlayOneShot(SoundEvent::PvPFound);
    ZXAudioManager::Stop(SoundEvent::MusArena, 0.2f);
    ZXAudioManager::PlayOneShot(SoundEvent::MusArenaFound);
    co_await Until([self] { return !self || !self->intro_; });
}

engine::Routine ArenaScreenTransition::StartOutro() {
    const Ref<ArenaScreenTransition> self = this;
    outro_ = true;
    co_await Until([self] { return !self || (!self->intro_ && engine::Workshop::Unfinished() == 0); });
    if (!self) co_return;
    engine::Play(AnimatorComponent, "complete", this);
    co_await engine::Scene::FreeUnusedAssets();
    co_await Until([self] { return !self || !self->outro_; });
    if (!self) co_return;
    is_active_ = false;
    PermitInput(true);
}

void ArenaScreenTransition::ScreenIntroComplete() {
    ScreenIntroCompleteEvent.Raise();
    intro_ = false;
}

void ArenaScreenTransition::ScreenOutroComplete() {
    ScreenOutroCompleteEvent.Raise();
    ClearImages();
    outro_ = false;
}

void ArenaScreenTransition::SetPlayer() {
    if (Player) Player->ShowSelf();
}

void ArenaScreenTransition::SetOpponent() {
    if (Opponent) Opponent->ShowOpponent();
}

void ArenaScreenTransition::ClearImages() {
    for (const auto& card : {Player, Opponent})
        if (card) card->ClearImages();
}

}  // namespace game
