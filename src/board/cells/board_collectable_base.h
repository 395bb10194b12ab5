#pragma once
// How a block behaves: what it matches, whether it can be picked up, what happens when it is collected. A block has
// several behaviours, and uses one at a time, DropBlock::ActiveCollectable.

#include <optional>
#include <vector>

#include "board/core/collectable.h"
#include "board/core/numbered_set.h"
#include "combat/effects/combat_effect.h"
#include "content/types/vocabulary.h"
#include "engine/view/renderer.h"

namespace game {

class BoardFlyingText;
class CollectionVFXController;
class DropBlock;
class GameBoardTile;
struct ElementData;

DESCRIBED_ENUM(BoardItemState, Default, Drained, Destroyed)

class BoardCollectableBase : public ICollectable {
public:
    using BlockSet = NumberedSet<DropBlock>;
    using BoardItemState = game::BoardItemState;

    std::optional<CombatEffectDataReference> CombatEffectReference;  // what collecting the block does in the fight
    DropBlock* OwningBlock = nullptr;                                // null before the first use; lives as long as this
    BoardItemState CurrentState = BoardItemState::Default;
    bool IsCollecting = false;
    float CollectionDelay = 0;  // seconds before the block leaves the board; nothing sets this

    // ---- Looks; all null in a battle without graphics ----
    engine::Ref<engine::SpriteRenderer> CollectableSprite;
    engine::Ref<CollectionVFXController> VFXController;
    engine::Ref<BoardFlyingText> FlyingTextRef;  // the block's damage, which appears as it bursts

    BlockType ElementalType() const;  // the type of OwningBlock
    GameBoardTile* OwningTile() const;

    engine::Routine Collect() override;  // removes the block from its tile, or gives a rock or ice one hit
    // Applies the block's effect. `setInactive`: then returns the block to the pool.
    engine::Routine ProcessCoroutine(bool setInactive) override;
    virtual void CollectableActivated(bool fromSpawn) {}
    virtual engine::Routine EnterDangerZone();
    virtual void Reset() { CurrentState = BoardItemState::Default; }
    // Called after the block was dropped. Returns whether it is collected even without a match.
    virtual bool FinishItemMove() { return false; }
    virtual void SetVisible(bool visible);
    virtual bool IsElementalMatch(BlockType element) const;
    virtual bool IsNeighbourMatch(BlockType element) const { return IsElementalMatch(element); }
    virtual bool CanTransition() const { return CurrentState == BoardItemState::Default; }  // can be picked up
    virtual bool CanInitiateMatch() const { return true; }
    virtual bool CanColourChange() const { return false; }
    virtual void InitVFXData(const ElementData* data) {}
    virtual void GetMatchingNeighbours(bool exactMatch, BlockSet& found) const;  // adds the connected blocks that match
    virtual bool CanDrain() const { return false; }
    virtual void Drain(const engine::Sprite& drainedSprite) {}

    engine::Routine DeferredTypeChange(BlockType type);  // changes the block's type after its animation has ended

protected:
    void LeaveTile();

    DESCRIBE(BoardCollectableBase, base(ICollectable), fields(CombatEffectReference, CollectableSprite, VFXController))
};

}  // namespace game
