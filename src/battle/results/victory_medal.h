#pragma once
// One of the three medals of a victory. In the film of the result screen it lands when its clip begins; one that wasn't
// earned lets the film go on at once.

#include "engine/actor/director.h"
#include "engine/anim/animator.h"
#include "engine/core/sequence.h"
#include "engine/scene/reference.h"

namespace game {

class VictoryMedal final : public engine::Component, public engine::ITimelineTarget {
public:
    std::string FillClip;  // its landing
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Object> CompleteImage;  // shown instead where nobody saw it land
    bool IsComplete = false;                    // the medal was earned

    void PlayAnimation();
    void CheckForTimelineJump();
    void EnableCompleteImage(bool enable);
    void OnLanded();  // its animation's

    void InClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(VictoryMedal, base(engine::Component), fields(FillClip, AnimatorComponent, CompleteImage, IsComplete),
             method(OnLanded))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    engine::Routine Land();

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipEndTime = 0;
    double last_seen_ = 0;  // the film's time
    engine::Sequence landing_;
    bool has_played_ = false;
};

}  // namespace game
