#pragma once
// Base class of the play areas: spawners fill containers, a collector takes things out, and these take effect in the
// fight, if there is one. Only one play area exists at a time, such as the battle's board or the claw game.
//
//   CollectionSystemBase::Instance()->ReadyPlayerCollect();      // the player's turn
//
// LinkCombatAndCollectionSystems (battle/battle_links.h) connects the events of the fight and of the play area.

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

    // ---- Events for the fight ----
    CollectionEvent OpponentCollectionCompleteEvent, PlayerCollectionStartedEvent, PlayerCollectionCompleteEvent,
        PlayerCollectionCancelledEvent;
    CollectionEvent CustomCollectionEvent;  // the player has emptied the board
    CollectionEvent PostOpponentSpawnCompleteEvent;

    // ---- Components ----
    engine::Ref<engine::Button> CollectorControlButton;  // starts a collection in the claw game
    engine::Ref<engine::Object> SpawnItemRoot;           // parent of new things in the claw game
    engine::Ref<ICollector> Collector;
    engine::Ref<IGameController> InputController;
    std::vector<engine::Ref<ICollectableContainer>> Containers;
    std::vector<engine::Ref<ICollectableSpawner>> NonContainerSpawners;

    int PowerUpsInPlayLimit = 2, PowerupsInPlay = 0;
    int CurrentSpawnIndex = 0;  // how often the columns have been filled so far
    bool MysteryBoxSpawned = false;
    CollectionSystemState CurrentState = CollectionSystemState::FillingContainers;
    bool Standalone = false;  // runs in a scene of its own, without a battle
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
    virtual void ActivateCollector();  // does nothing without a Collector, or unless CurrentState is Idle
    virtual void OnPlayerCollectionComplete() { PlayerCollectionCompleteEvent.Raise(this, {}); }
    virtual void OnOpponentCollectionComplete();
    virtual void OnPostOpponentSpawnComplete() { PostOpponentSpawnCompleteEvent.Raise(this, {}); }
    virtual const CollectionConfigTableEntry* LoadConfiguration(int pID) = 0;

    // ---- Called by the fight ----
    virtual void OnRoundStarted(int roundIndex) {}
    virtual void ForceCollect() = 0;
    virtual void ReadyPlayerCollect() = 0;
    virtual void ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) = 0;
    virtual void ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) = 0;
    virtual void OnSpecialActivated() = 0;
    virtual void OnSpecialComplete() = 0;
    virtual void EnableUserInteraction() = 0;
    virtual void DisableUserInteraction() = 0;

    // ---- Filling and collecting ----
    virtual engine::Routine FillContainers() = 0;
    virtual void SpawnerAtLimit() = 0;
    virtual void SpawnerUnderLimit() = 0;
    virtual engine::Routine CollectionRoutine() = 0;
    virtual void HandleCollectionReward(const RewardData& rewardData) = 0;

    void OnStart() override;  // if Standalone is set: loads the content, then calls Initialise()
    void Update() override;   // once initialised, starts a fill in the state FillingContainers if none is running

protected:
    void OnSingletonDestroy() override;

private:
    engine::Routine StartStandalone();

    DESCRIBE(CollectionSystemBase, base(Component),
             fields(CollectorControlButton, SpawnItemRoot, Collector, InputController, NonContainerSpawners,
                    Standalone),
             optional(Containers))
};

}  // namespace game
