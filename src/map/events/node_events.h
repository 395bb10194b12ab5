#pragma once
// The steps that a node can play (see node_event_group.h): a camera flight, a conversation, an animation, a pause, a
// part of the land that lights up, water that clears, an obstacle that breaks. The toggles below show the result at
// once.

#include "engine/anim/animator.h"
#include "engine/ui/camera.h"
#include "map/events/node_event_group.h"
#include "map/node_blocker.h"

namespace game {

class InteractablePathBlocker;
class MapSectionRevealController;
class Node;
class PathController;
class WaterMaterialAnimator;

// Flies the camera somewhere and back. In the meantime the bars are hidden and the player can't move the map. If
// ReturnToOriginalPos and RestoreCameraControl are false, the way back is left to a later event, which names this one
// as its PreviousCameraEvent. If this object is disabled during a flight, the bars return, and the player can move the
// map again.
class NodeCameraEvent : public NodeEvent {
public:
    enum class TransitionType { Pan, FadeOut };

    engine::Ref<NodeCameraEvent> PreviousCameraEvent;  // this event returns to where that one started
    engine::Ref<engine::Object> CameraTarget;          // null: this object
    float LerpTime = 0.85f, PauseTime = 2, FadeOutTime = 0.1f, FadeInTime = 0.1f;  // seconds
    bool ReturnToOriginalPos = true, RestoreCameraControl = true, InitialWaitForNodeAnimResolve = true;
    TransitionType CameraTransitionThereType = TransitionType::FadeOut;
    TransitionType CameraTransitionBackType = TransitionType::Pan;
    engine::Vec3 StartingPos;
    engine::Quaternion StartingRotation;

    engine::Routine UnlockEvent() override;
    void OnDisable() override;
    static void EnablePathController(PathController* path, bool enabled);
    engine::Routine LerpCamera(engine::Ref<engine::Object> camera, engine::Quaternion rotation, engine::Vec3 position);
    engine::Routine FadeCamera(engine::Ref<engine::Object> camera, engine::Quaternion rotation, engine::Vec3 position);

private:
    engine::Routine Go(TransitionType type, engine::Ref<engine::Object> camera, engine::Quaternion rotation,
                       engine::Vec3 position);
    engine::Routine Blend(float seconds, engine::Color from, engine::Color to);

    engine::Ref<PathController> held_path_;  // the path that can't be scrolled because of this event; null: none
    bool hides_bars_ = false;

    DESCRIBE(NodeCameraEvent, base(NodeEvent),
             fields(LerpTime, CameraTarget, PauseTime, FadeOutTime, FadeInTime, ReturnToOriginalPos,
                    RestoreCameraControl, InitialWaitForNodeAnimResolve, CameraTransitionThereType,
                    CameraTransitionBackType),
             optional(PreviousCameraEvent))
};
DESCRIBE_ENUM(NodeCameraEvent::TransitionType, Pan, FadeOut)

// A camera flight that waits until the loading screen is gone.
class NodeSignInCamEvent final : public NodeCameraEvent {
public:
    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeSignInCamEvent, base(NodeCameraEvent))
};

class NodeDialogueEvent final : public NodeEvent {
public:
    std::string DialogueID;
    bool RestoreCameraControl = false;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeDialogueEvent, base(NodeEvent), fields(DialogueID, RestoreCameraControl))
};

class NodeAnimationEvent final : public NodeEvent {
public:
    engine::Ref<engine::Animator> TargetAnimator;
    std::string AnimStateToPlay;
    float WaitTime = 0.5f;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeAnimationEvent, base(NodeEvent), fields(TargetAnimator, AnimStateToPlay, WaitTime))
};

class NodePauseEvent final : public NodeEvent {
public:
    float PauseTime = 2;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodePauseEvent, base(NodeEvent), fields(PauseTime))
};

class NodeMapRevealEvent final : public NodeEvent {
public:
    engine::Ref<MapSectionRevealController> RevealController;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeMapRevealEvent, base(NodeEvent), fields(RevealController))
};

class NodeWaterMaterialEvent final : public NodeEvent {
public:
    engine::Ref<WaterMaterialAnimator> MaterialAnimator;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeWaterMaterialEvent, base(NodeEvent), fields(MaterialAnimator))
};

class NodeInteractableBlocker final : public NodeEvent {
public:
    engine::Ref<InteractablePathBlocker> PathBlocker;
    float WaitTime = 0.5f;

    engine::Routine UnlockEvent() override;

    DESCRIBE(NodeInteractableBlocker, base(NodeEvent), fields(PathBlocker, WaitTime))
};

class NodeSignInEvent final : public NodeEvent {
    DESCRIBE(NodeSignInEvent, base(NodeEvent))
};

// ---- Toggles, which show the result of a step at once ----

class NodeAnimationToggle final : public INodeStateToggle {
public:
    engine::Ref<engine::Animator> TargetAnimator;
    std::string OnAnimState, OffAnimState;

    void TurnOn() override { Play(OnAnimState); }
    void TurnOff() override { Play(OffAnimState); }

private:
    void Play(const std::string& state);

    DESCRIBE(NodeAnimationToggle, base(INodeStateToggle), fields(TargetAnimator, OnAnimState, OffAnimState))
};

// An animation with three states: closed, open, and won. While the first victory is being celebrated, it still shows
// the open state.
class NodeStageToggle final : public INodeStateToggle {
public:
    engine::Ref<game::Node> Node;
    engine::Ref<engine::Animator> TargetAnimator;
    std::string ClosedState, OpenState, WonState;

    void TurnOn() override;
    void TurnOff() override { Play(ClosedState); }

private:
    void Play(const std::string& state);

    DESCRIBE(NodeStageToggle, base(INodeStateToggle), fields(Node, TargetAnimator, ClosedState, OpenState, WonState))
};

class NodeWaterMaterialToggle final : public INodeStateToggle {
public:
    engine::Ref<WaterMaterialAnimator> MaterialAnimator;

    void TurnOn() override;
    void TurnOff() override;

private:
    DESCRIBE(NodeWaterMaterialToggle, base(INodeStateToggle), fields(MaterialAnimator))
};

}  // namespace game
