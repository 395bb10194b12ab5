#pragma once
// Interfaces of the collector, which takes things out of a play area, and of the controller, which turns the player's
// input into moves.

#include <vector>

#include "board/core/collectable.h"

namespace game {

class ICollector : public engine::Component {
public:
    engine::Event<int> ProcessingCollectablesEvent;  // raised with the number of matched, grabbed or lost things
    std::vector<engine::Ref<ICollectable>> Collection;
    void InvokeProcessingEvent(int collectionCount) { ProcessingCollectablesEvent.Raise(collectionCount); }

    virtual engine::Routine Collect() = 0;
    virtual engine::Routine ProcessCollectables() = 0;
    virtual void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) = 0;
    virtual void IncrementItemSpawnCount(int) {}  // claw game only: fills the star meter

    DESCRIBE(ICollector, base(Component))
};

class IGameController : public engine::Component {
public:
    struct InputEnabledArgs {
        bool IsEnabled = false;
    };
    engine::Event<IGameController*> InputCompleteEvent;  // the player has made a move, or auto-play has
    engine::Event<IGameController*, const InputEnabledArgs&> StateChangedEvent;
    void OnInputComplete() { InputCompleteEvent.Raise(this); }

    bool IsEnabled() const { return IsEnabledInternal; }
    void SetIsEnabled(bool enabled) {
        IsEnabledInternal = enabled;
        StateChangedEvent.Raise(this, {enabled});
    }

    virtual bool IsMoveInProgress() const { return false; }
    virtual void Initialise() = 0;
    virtual void Reset() = 0;

    DESCRIBE(IGameController, base(Component))

private:
    bool IsEnabledInternal = false;
};

}  // namespace game
