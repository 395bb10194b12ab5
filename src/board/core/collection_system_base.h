#pragma once
// The play area beside the fight: spawners fill containers, a collector takes things out, and what was collected goes
// into battle. There is one at a time, the battle's board or the claw game; the fight only knows this.
//
//   CollectionSystemBase::Instance()->ReadyPlayerCollect();      // the player's turn
//
// The two talk by events alone. BattleLoader::LinkCombatAndCollectionSystems lists them all.

#include "board/core/collector.h"
#include "combat/system/team_event_args.h"
#include "core/base/listeners.h"
#include "engine/ui/button.h"

namespace game {

struct RewardData;

struct CollectionEventArgs {
    virtual ~CollectionEventArgs() = default;
};

DESCRIBED_ENUM(CollectionSystemState, FillingContainers, Idle, Collecting)

class CollectionSystemBase : public ListenerHandlerSingleton<CollectionSystemBase> {
public:
    using CollectionEvent = engine::Event<CollectionSystemBase*, const CollectionEventArgs&>;
    using CollectionEventArgs = game::CollectionEventArgs;
    using CollectionSystemState = game::CollectionSystemState;

    // ---- What it tells the fight ----
    CollectionEvent OpponentCollectionCompleteEvent, PlayerCollectionStartedEvent, PlayerCollectionCompleteEvent,
        PlayerCollectionCancelledEvent;
    CollectionEvent CustomCollectionEvent;  // on the board: the player has emptied it
    CollectionEvent PostOpponentSpawnCompleteEvent;

    // ---- Its parts ----
    engine::Ref<engine::Button> CollectorControlButton;  // where one starts a collection
    engine::Ref<engine::Object> SpawnItemRoot;           // where new things go
    engine::Ref<ICollector> Collector;
    engine::Ref<IGameController> InputController;
    std::vector<engine::Ref<ICollectableContainer>> Containers;
    std::vector<engine::Ref<ICollectableSpawner>> NonContainerSpawners;

    int PowerUpsInPlayLimit = 2, PowerupsInPlay = 0;
    int CurrentSpawnIndex = 0;  // refills so far
    bool MysteryBoxSpawned = false;
    CollectionSystemState CurrentState = CollectionSystemState::FillingContainers;
    bool Standalone = false;  // in a scene of its own, without a battle
    bool Initialised = false, Initialising = false;
    engine::TaskHandle FillingContainersCoroutine;

    void BeginPlayerInput() { PlayerCollectionStartedEvent.Raise(this, {}); }
    void CancelPlayerInput() { PlayerCollectionCancelledEvent.Raise(this, {}); }

    virtual engine::Routine Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) = 0;
    virtual void ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* CollectionConfig,
                                                 const std::string& spawnTableOverride);
    virtual void ConfigureContainers(const CollectionConfigTableEntry* CollectionConfig,
                                     const std::string& spawnTableOverride);
    virtual void ResetController();
    virtual void ActivateCollector();  // only while it is idle
    virtual void OnPlayerCollectionComplete() { PlayerCollectionCompleteEvent.Raise(this, {}); }
    virtual void OnOpponentCollectionComplete();
    virtual void OnPostOpponentSpawnComplete() { PostOpponentSpawnCompleteEvent.Raise(this, {}); }
    virtual const CollectionConfigTableEntry* LoadConfiguration(int pID) = 0;

    // ---- What the fight tells it ----
    virtual void OnRoundStarted(int roundIndex) {}
    virtual void ForceCollect() = 0;
    virtual void ReadyPlayerCollect() = 0;
    virtual void ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) = 0;
    virtual void ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) = 0;
    virtual void OnSpecialActivated() = 0;
    virtual void OnSpecialComplete() = 0;
    virtual void EnableUserInteraction() = 0;
    virtual void DisableUserInteraction() = 0;

    virtual engine::Routine FillContainers() = 0;
    virtual void SpawnerAtLimit() = 0;
    virtual void SpawnerUnderLimit() = 0;
    virtual engine::Routine CollectionRoutine() = 0;
    virtual void HandleCollectionReward(const RewardData& rewardData) = 0;

    void OnStart() override;  // standing alone, it loads what it needs
    void Update() override;   // keeps one fill under way while that is its state

protected:
    void OnSingletonDestroy() override;

private:
    engine::Routine StartStandalone();

    DESCRIBE(CollectionSystemBase, base(Component),
             fields(CollectorControlButton, SpawnItemRoot, Collector, InputController, Containers, NonContainerSpawners,
                    Standalone))
};

}  // namespace game
