#pragma once
// One of the three medals of a victory. It lands when its clip begins on the timeline of the victory screen. A medal
// that wasn't earned skips its clip.

#include "engine/actor/director.h"
#include "engine/anim/animator.h"
#include "engine/core/sequence.h"
#include "engine/scene/reference.h"

namespace game {

class VictoryMedal final : public engine::Component, public engine::ITimelineTarget {
public:
    std::string FillClip;  // the animation with which the medal lands
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Object> CompleteImage;  // shown instead if the landing was skipped
    bool IsComplete = false;                    // the medal was earned

    void PlayAnimation();
    void CheckForTimelineJump();
    void EnableCompleteImage(bool enable);
    void OnLanded();  // called by the animation FillClip

    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(VictoryMedal, base(engine::Component), fields(FillClip, AnimatorComponent, CompleteImage, IsComplete),
             method(OnLanded))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    engine::Routine Land();

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipEndTime = 0;
    double last_seen_ = 0;  // the timeline's position at the last call; a smaller one means that it was restarted
    engine::Sequence landing_;
    bool has_played_ = false;
};

}  // namespace game
