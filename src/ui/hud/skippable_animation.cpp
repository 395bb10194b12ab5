/*
 * Starts an animation when the timeline is in the clip, and hurries it to its end once the
 * timeline is past it. Both timeline callbacks call Bind first, which notices a new run and clears
 * the flag that prevents a second start.
 */
#include "ui/hud/skippable_animation.h"

namespace game {

REGISTER(SkippableAnimation)

void SkippableAnimation::Bind(engine::Director& director, const engine::TimelineClip& clip) {
    // A timeline that has moved backwards counts as a new run, so the animation can play again.
    const bool begins_anew = OwningDirector != &director || director.Time() < last_seen_;
    last_seen_ = director.Time();
    if (!begins_anew) return;
    OwningDirector = &director;
    TimelineClipEndTime = float(clip.End());
    has_played_ = false;
}

void SkippableAnimation::DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) {
    Bind(director, clip);
    if (has_played_) return;
    skipping_enabled_ = !UtilityMethods::CheckForOverlappingTracks(clip, director.timeline);
    PlayAnimation();
}

void SkippableAnimation::OutsideClip(engine::Director& director, const engine::TimelineClip& clip) {
    Bind(director, clip);
    CheckForTimelineJump();
}

void SkippableAnimation::PlayAnimation() {
    if (!WillPlay()) {
        // Hidden objects make the timeline jump to the end of the clip.
        if (OwningDirector) OwningDirector->SetTime(TimelineClipEndTime);
        return;
    }
    has_played_ = true;
    playing_ = engine::Sequence(this, PlayClip());
}

engine::Routine SkippableAnimation::PlayClip() {
    if (AnimatorComponent) co_await AnimatorComponent->Play(ClipToPlay);
}

void SkippableAnimation::CheckForTimelineJump() {
    if (!WillPlay() || !OwningDirector || OwningDirector->Time() <= TimelineClipEndTime) return;
    // A jump over the whole clip never started the animation, so it is started here before it is
    // hurried.
    if (!has_played_) PlayAnimation();
    playing_.Hurry();
}

}  // namespace game
