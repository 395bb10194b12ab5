/*
 * Fills the curtain before an arena battle with the cards of both players, plays its sounds, and
 * clears the cards' pictures when the curtain opens.
 */
#include "arena/arena_screen_transition.h"

#include "engine/scene/reference.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(ArenaScreenTransition)

Curtain& StateManager::ArenaCurtain() {
    // Returned as its base, so that callers work with the Curtain interface alone.
    return *ArenaScreenTransition::Instance();
}

void ArenaScreenTransition::OnSingletonDestroy() {
    // Both bases have their own part in the destruction, so this override must call each.
    Curtain::Destroyed();
    MonoSingleton::OnSingletonDestroy();
}

void ArenaScreenTransition::ShowPictures() {
    SetPlayer();
    SetOpponent();
}

void ArenaScreenTransition::OnIntro() {
    ZXAudioManager::PlayOneShot(SoundEvent::PvPFound);
    ZXAudioManager::Stop(SoundEvent::MusArena, 0.2f);
    ZXAudioManager::PlayOneShot(SoundEvent::MusArenaFound);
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
