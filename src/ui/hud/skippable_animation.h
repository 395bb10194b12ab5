#pragma once
// A clip of an animator that plays once in the film of a result screen. After a skip it shows its last picture; who is
// hidden lets the film go on at once.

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

    void InClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(SkippableAnimation, base(engine::Component), fields(ClipToPlay, AnimatorComponent))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    engine::Routine PlayClip();

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipEndTime = 0;
    double last_seen_ = 0;  // the film's time
    engine::Sequence playing_;
    bool has_played_ = false;  // in this film
    bool skipping_enabled_ = true;
};

}  // namespace game
