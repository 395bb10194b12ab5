#pragma once
// The claw game: things tumble in a box, and the player moves a claw above them and drops it. Nothing in the story
// leads here; it runs in a scene of its own: ./play --scene claw

#include "board/core/collection_system_base.h"
#include "engine/ui/camera.h"
#include "engine/ui/gesture.h"
#include "engine/view/renderer.h"

namespace game {

class CollectionSystem final : public CollectionSystemBase {
public:
    engine::Ref<engine::Camera> CollectionCamera;

    // Dragging a finger through the things pushes them, but only for a moment.
    float ForceFingerMagnitude = 0.5f, ForceFingerDuration = 0.5f, ForceFingerRadius = 2;
    float DragTime = 0;
    bool ForceFingerEnabled = false;
    void OnFingerDrag(const engine::Gestures::Finger& finger);
    void OnFingerUp(const engine::Gestures::Finger& finger) { DragTime = 0; }

    int WaitingOnSpawnersCount = 0;
    bool AllContainersFull() const;

    engine::Routine Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) override;
    const CollectionConfigTableEntry* LoadConfiguration(int pID) override;
    void ForceCollect() override { ActivateCollector(); }
    void ReadyPlayerCollect() override { EnableUserInteraction(); }
    void ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) override {
        OnOpponentCollectionComplete();
    }
    void ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) override {}
    void EnableUserInteraction() override { SetInteractable(true); }
    void DisableUserInteraction() override { SetInteractable(false); }
    engine::Routine FillContainers() override;
    engine::Routine CollectionRoutine() override;
    void OnSpecialActivated() override;  // hides the claw and all things
    void OnSpecialComplete() override;
    void SpawnerAtLimit() override { --WaitingOnSpawnersCount; }
    void SpawnerUnderLimit() override { ++WaitingOnSpawnersCount; }
    void HandleCollectionReward(const RewardData& rewardData) override {}

    DESCRIBE(CollectionSystem, base(CollectionSystemBase),
             fields(CollectionCamera, ForceFingerMagnitude, ForceFingerDuration, ForceFingerRadius))

private:
    void SetInteractable(bool interactable);
    std::vector<engine::Ref<engine::SpriteRenderer>> hidden_;
};

}  // namespace game
