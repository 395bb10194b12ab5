#pragma once
// How a block behaves: what it matches, whether it can be picked up, what happens when it is collected. A block has one
// of these for each of its types, on its own object; the type says which one is at work.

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

    std::optional<CombatEffectDataReference> CombatEffectReference;  // what collecting it does in the fight
    DropBlock* OwningBlock = nullptr;                                // lives as long as it does
    BoardItemState CurrentState = BoardItemState::Default;
    bool IsCollecting = false;
    float CollectionDelay = 0;  // seconds before it leaves the board; for the next collection only

    // ---- How it looks; none of these in a battle without pictures ----
    engine::Ref<engine::SpriteRenderer> CollectableSprite;
    engine::Ref<CollectionVFXController> VFXController;
    engine::Ref<BoardFlyingText> FlyingTextRef;  // a number that shows when its effect ends

    BlockType ElementalType() const;  // the type of its block
    GameBoardTile* OwningTile() const;

    engine::Routine Collect() override;                           // it leaves the board
    engine::Routine ProcessCoroutine(bool setInactive) override;  // it counts in the fight, and returns to the pool
    virtual void CollectableActivated(bool fromSpawn) {}
    virtual engine::Routine EnterDangerZone();
    virtual void Reset() { CurrentState = BoardItemState::Default; }
    virtual bool FinishItemMove() { return false; }  // it has been dropped; true: that alone makes it match
    virtual void SetVisible(bool visible);
    virtual bool IsElementalMatch(BlockType element) const;
    virtual bool IsNeighbourMatch(BlockType element) const { return IsElementalMatch(element); }
    virtual bool CanTransition() const { return CurrentState == BoardItemState::Default; }  // be picked up
    virtual bool CanInitiateMatch() const { return true; }
    virtual bool CanColourChange() const { return false; }
    virtual void InitVFXData(const ElementData* data) {}
    virtual void GetMatchingNeighbours(bool exactMatch, BlockSet& found) const;  // adds all that is connected with it
    virtual bool CanDrain() const { return false; }
    virtual void Drain(const engine::Sprite& drainedSprite) {}

    engine::Routine DeferredTypeChange(BlockType type);  // once nothing of it is seen any more

protected:
    void LeaveTile();

    DESCRIBE(BoardCollectableBase, base(ICollectable), fields(CombatEffectReference, CollectableSprite, VFXController))
};

}  // namespace game
