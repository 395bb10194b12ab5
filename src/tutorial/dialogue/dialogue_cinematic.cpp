/*
 * Crossfades the pictures of a dialogue between two image holders that swap roles after each step.
 * MoveToNext() advances the index and starts a fade, or cuts a running one short; both ways end in
 * SnapTo(), which leaves everything ready for the next fade. Overrides of the music are found by
 * the same index.
 */
#include "tutorial/dialogue/dialogue_cinematic.h"

#include <algorithm>

#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DialogueCinematic)

void DialogueCinematic::OnStart() {
    const bool is_man = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    CinematicSprites = is_man && !CinematicSpritesMale.empty() ? CinematicSpritesMale : CinematicSpritesDefault;
    // Only holder 0 is visible at first, in line with the initial CurrentHolderIndex.
    for (size_t i = 0; i < ImageHolders.size(); ++i) SetAlpha(i, i == 0 ? 1 : 0);
    if (!ImageHolders.empty() && ImageHolders[0] && !CinematicSprites.empty()) ImageHolders[0]->SetSprite(Picture());
    if (DefaultCinematicBGM != SoundEvent::Invalid) ZXAudioManager::StartCinematicMusic(DefaultCinematicBGM);
}

const engine::Sprite& DialogueCinematic::Picture() const {
    // The index may run past the end: with 3 pictures, index 5 still gives the last one. The list
    // must not be empty, which the callers check.
    return CinematicSprites[size_t(std::clamp(Index, 0, int(CinematicSprites.size()) - 1))];
}

void DialogueCinematic::SetAlpha(size_t holder, float alpha) {
    if (ImageHolders[holder]) ImageHolders[holder]->SetColor({1, 1, 1, alpha});
}

void DialogueCinematic::MoveToNext() {
    ++Index;
    if (ImageHolders.size() >= 2 && !CinematicSprites.empty()) {
        if (fade_) {
            fade_.Stop();
            // If the index becomes 2 while picture 1 is still fading in, picture 2 replaces it in
            // the same holder at full opacity.
            SnapTo(Picture());
        } else {
            fade_ = Start(FadeTo(Picture()));
        }
    }
    const auto music = std::ranges::find(CinematicBGMOverrides, Index, &CinematicAudioOverride::Index);
    if (music != CinematicBGMOverrides.end()) ZXAudioManager::StartCinematicMusic(music->Ev);
}

engine::Routine DialogueCinematic::FadeTo(engine::Sprite picture) {
    const size_t next = 1 - CurrentHolderIndex;
    if (ImageHolders[next]) ImageHolders[next]->SetSprite(picture);
    while (CurrentTransitionTime < 1) {
        SetAlpha(CurrentHolderIndex, 1 - CurrentTransitionTime);
        SetAlpha(next, CurrentTransitionTime);
        // With a TransitionTime of 2 seconds, a frame of 0.1 seconds adds 0.05. A time of 0 adds
        // 1, which avoids the division and ends the fade after one frame.
        CurrentTransitionTime += TransitionTime > 0 ? engine::Clock::Delta() / TransitionTime : 1;
        co_await engine::NextFrame();
    }
    SnapTo(picture);
}

void DialogueCinematic::SnapTo(const engine::Sprite& picture) {
    const size_t next = 1 - CurrentHolderIndex;
    if (ImageHolders[next]) ImageHolders[next]->SetSprite(picture);
    SetAlpha(next, 1);
    SetAlpha(CurrentHolderIndex, 0);
    // A stopped fade leaves this partway, and the next fade would start from there.
    CurrentTransitionTime = 0;
    CurrentHolderIndex = next;
}

}  // namespace game
