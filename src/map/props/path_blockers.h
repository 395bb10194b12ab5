#pragma once
// The obstacles in front of nodes: InteractablePathBlocker opens by a tap, AnimatedPathBlocker on its own. The latter
// may first wait until the player has won at another node.

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/gesture.h"
#include "map/node_blocker.h"

namespace game {

class PathBlocker : public INodeBlocker {
public:
    engine::Ref<engine::Animator> ObstacleAnimator;
    int DependantNodePID = -1;  // the node of this chapter that IsNavBlocked() asks about; -1: none
    std::shared_ptr<NodeMetaData> DependantNodeMetaData;

    bool IsNavBlocked() const override;
    void Init() override;

protected:
    struct Animations {
        const char *locked, *passed, *breaking, *broken;
    };
    void Show(UnlockableState state, const Animations& animations);

private:
    DESCRIBE(PathBlocker, base(INodeBlocker), fields(ObstacleAnimator, DependantNodePID))
};

class InteractablePathBlocker final : public PathBlocker {
public:
    bool LimitInputOnTap = true;       // the tap blocks input until the next tap or drag, or until code allows it
    engine::Ref<engine::Object> Hint;  // visible while the obstacle waits for the tap

    void Activate(const NodePlacementData& node) override;
    void SetState(UnlockableState state) override;
    bool WaitsForPlayer() const override { return waits_for_tap_; }
    void Clear() override;
    void OnAnimationComplete() { CurrentState = UnlockableState::Passed; }  // called by the animation

    void OnEnable() override;
    void OnDisable() override;

    static const engine::Expects<InteractablePathBlocker> expects;

private:
    void OnTapped(const engine::Gesture& gesture);
    void WaitForTap(bool waits);
    std::unique_ptr<engine::TapGesture> tap_;
    bool waits_for_tap_ = false;

    DESCRIBE(InteractablePathBlocker, base(PathBlocker), fields(LimitInputOnTap, Hint), method(OnAnimationComplete))
};

class AnimatedPathBlocker final : public PathBlocker {
public:
    void Activate(const NodePlacementData& node) override;
    void SetState(UnlockableState state) override;
    void PlaySoundSecretDoorOpen();  // called by the animation
    void Update() override;

private:
    DESCRIBE(AnimatedPathBlocker, base(PathBlocker), method(PlaySoundSecretDoorOpen))
};

}  // namespace game
