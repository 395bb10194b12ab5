#pragma once
// Plays an animation once during its clip of a timeline. If that clip ends first, for instance because the player skips
// the timeline, the animation jumps to its last frame. If the object is hidden when the clip begins, the timeline skips
// the clip.

#include "content/util/scene_helpers.h"
#include "engine/actor/director.h"
#include "engine/anim/animator.h"
#include "engine/core/sequence.h"

namespace game {

class SkippableAnimation final : public engine::Component, public engine::ITimelineTarget, public IOrvanePlayableBase {
public:
    std::string ClipToPlay;
    engine::Ref<engine::Animator> AnimatorComponent;

    void PlayAnimation();
    void CheckForTimelineJump();

    bool WillPlay() const override { return GetObject()->ActiveInHierarchy(); }
    bool SkippingEnabled() const override { return skipping_enabled_; }
    void SetSkippingEnabled(bool enabled) override { skipping_enabled_ = enabled; }

    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(SkippableAnimation, base(engine::Component), fields(ClipToPlay, AnimatorComponent))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    engine::Routine PlayClip();

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipEndTime = 0;
    double last_seen_ = 0;  // seconds; the timeline's position at the previous call
    engine::Sequence playing_;
    bool has_played_ = false;  // during this run of the timeline
    bool skipping_enabled_ = true;
};

}  // namespace game
