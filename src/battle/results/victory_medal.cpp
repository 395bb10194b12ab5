/*
 * Plays a medal's landing once when the timeline reaches its clip, or sends the timeline to the
 * clip's end if the medal wasn't earned. Both timeline callbacks first go through Bind, which
 * starts afresh for a new director or a restarted timeline. Outside the clip, CheckForTimelineJump
 * makes up for a landing that was jumped over and hurries one that is still running at the end.
 */
#include "battle/results/victory_medal.h"

#include "engine/anim/stage.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(VictoryMedal)

static const engine::Expects<VictoryMedal> expects{{"Land", {"OnLanded"}}};

void VictoryMedal::Bind(engine::Director& director, const engine::TimelineClip& clip) {
    // If the time falls from 4 to 0, for example, a new run has begun and the medal may land
    // again.
    const bool begins = OwningDirector != &director || director.Time() < last_seen_;
    last_seen_ = director.Time();
    if (!begins) return;
    OwningDirector = &director;
    TimelineClipEndTime = float(clip.End());
    has_played_ = false;
    EnableCompleteImage(false);
}

void VictoryMedal::DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) {
    Bind(director, clip);
    if (!std::exchange(has_played_, true)) PlayAnimation();
}

void VictoryMedal::OutsideClip(engine::Director& director, const engine::TimelineClip& clip) {
    Bind(director, clip);
    CheckForTimelineJump();
}

void VictoryMedal::PlayAnimation() {
    if (IsComplete)
        landing_ = engine::Sequence(this, Land());
    else if (OwningDirector)
        OwningDirector->SetTime(TimelineClipEndTime);
}

engine::Routine VictoryMedal::Land() {
    if (AnimatorComponent) co_await engine::Play(AnimatorComponent, FillClip, this);
}

void VictoryMedal::OnLanded() {
    ZXAudioManager::PlayOneShot(SoundEvent::VictoryMedal);
    if (auto* stage = GetObject()->GetInParents<engine::Stage>()) stage->Shake(0.35f);
}

// A medal may still be landing when its clip ends, because the next medal doesn't wait for it. At the end of the
// timeline, the landing jumps to its end.
void VictoryMedal::CheckForTimelineJump() {
    if (!IsComplete || !GetObject()->ActiveInHierarchy() || !OwningDirector) return;
    if (OwningDirector->Time() <= TimelineClipEndTime) return;
    // If has_played_ is still false after the clip's end, the clip was jumped over, and the
    // finished image replaces the landing.
    if (!std::exchange(has_played_, true)) EnableCompleteImage(true);
    if (OwningDirector->Time() >= OwningDirector->Length()) landing_.Hurry();
}

void VictoryMedal::EnableCompleteImage(bool enable) {
    if (AnimatorComponent) AnimatorComponent->SetEnabled(!enable);
    if (CompleteImage) CompleteImage->SetActive(enable);
}

}  // namespace game
