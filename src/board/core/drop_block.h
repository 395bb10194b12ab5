#pragma once
// A block of the battle's board. The board creates a fixed number of blocks and reuses them during the battle: a block
// only changes its type, and is Inactive while it is in the pool.

#include <array>
#include <vector>

#include "board/cells/board_collectable_base.h"
#include "board/cells/game_board_tile.h"

namespace game {

class AnimationDrivenVFXController;
class BoardBlockVFXController;
class DropGameBoard;
class MultiStageAnimationVFXController;
class SpecialPatternVFXController;
struct StageStartEventArgs;

// Returns what a block of this type does in the fight when it is collected; Invalid if it does nothing. For a colour
// changer, pass the colour that it gives.
EffectType GetBlockEffect(BlockType type);
EffectType OrbOf(ElementType element);  // Invalid if the element has no blocks

class DropBlock final : public engine::Component {
public:
    struct TypeChangeEventArgs {
        BlockType NewType, PreviousType;
    };
    engine::Event<DropBlock*, const TypeChangeEventArgs&> TypeChangedEvent;

    struct DropBlockData {
        game::BlockType BlockType = game::BlockType::Inactive;
        engine::Ref<BoardCollectableBase> CollectableBehaviour;
        DESCRIBE(DropBlock::DropBlockData, fields(BlockType, CollectableBehaviour))
    };
    std::vector<DropBlockData> Collectables;  // behaviours by type; Awake adds those that the template lacks
    const DropBlockData* FindData(BlockType type) const;

    int Number = 0;                  // unique on its board; see NumberedSet
    DropGameBoard* Board = nullptr;  // outlives the block
    BoardCollectableBase* ActiveCollectable = nullptr;
    BlockType PreviousType = BlockType::Inactive;  // the real type before the last change, real or simulated
    BlockType CurrentTypeInternal = BlockType::Inactive, SimulatedType = BlockType::Inactive;
    GameBoardTile *OwningTileInternal = nullptr, *SimulatedOwningTile = nullptr;
    GameBoardTile* LastPlayableOwningTile = nullptr;  // where a held block came from; may be in the danger zone

    BlockType CurrentType() const { return simulating ? SimulatedType : CurrentTypeInternal; }
    void SetCurrentType(BlockType type) {
        PreviousType = CurrentTypeInternal;
        (simulating ? SimulatedType : CurrentTypeInternal) = type;
    }
    GameBoardTile* OwningTile() const { return simulating ? SimulatedOwningTile : OwningTileInternal; }
    void SetOwningTile(GameBoardTile* tile) {
        if (simulating) {
            SimulatedOwningTile = tile;
            return;
        }
        if (OwningTileInternal && !OwningTileInternal->isTranitionRow) LastPlayableOwningTile = OwningTileInternal;
        OwningTileInternal = tile;
        if (!tile) SimulatedOwningTile = nullptr;  // a block off the board has no place in simulations either
    }
    bool IsCollecting() const { return ActiveCollectable && ActiveCollectable->IsCollecting; }
    int X() const { return OwningTile() ? OwningTile()->x : -1; }
    int Y() const { return OwningTile() ? OwningTile()->y : -1; }

    void SetBlockType(BlockType type);
    void DrainBlock();
    void ResetSimulatedBlock() { SimulatedType = CurrentTypeInternal; }
    const ElementData* GetElementalData(BlockType type) const;

    BlockType GetColour() const;  // its type; for a colour changer, the colour that it gives
    // A match next to a currency block collects it, but doesn't spread any further from there.
    bool IsCurrency() const {
        return CurrentTypeInternal == BlockType::SoftCurrency || CurrentTypeInternal == BlockType::HardCurrency;
    }
    bool IsElemental() const { return CurrentType() >= BlockType::Fire && CurrentType() <= BlockType::Chromatic; }
    bool CanFreeze() const { return IsElemental(); }
    bool IsBlocking() const { return CurrentType() == BlockType::Rock || CurrentType() == BlockType::Ice; }
    bool CanTransition() const { return ActiveCollectable && ActiveCollectable->CanTransition(); }
    bool CanInitiateMatch() const { return ActiveCollectable && ActiveCollectable->CanInitiateMatch(); }
    void SetVisible(bool visible);

    // ---- Moving to another column ----
    void OnSelected(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    engine::Routine OnDestinationSelected();
    void OnTransitionRowReached() {}
    void OnDestinationReached(int stackIndex) {}
    void ShowProxy(engine::Vec3 position) {}
    void HideProxy() {}

    // ---- As part of a square or a cross ----
    bool UsePatternExplosion = false, IsCrossPatternCenter = false;
    void FlagForPatternVFX(bool isCrossPattern, bool crossCenter);
    void FlagForPatternModifier(bool isCrossPattern);  // adds the pattern's bonus to the block's effect
    engine::Routine PlayPatternVFX();

    // ---- Looks; the references are null in a battle without graphics ----
    engine::Ref<BoardBlockVFXController> TransitionVFXController;
    engine::Ref<MultiStageAnimationVFXController> TransitionVFX;
    engine::Ref<SpecialPatternVFXController> PatternVFXController;
    engine::Ref<AnimationDrivenVFXController> ColourTransitionController;
    float ProxyOffset = 1;
    bool IsChangingColour = false;

    void Awake() override;  // adds the behaviours that the template lacks
    void OnEnable() override;
    void OnDisable() override;

private:
    template <class Behaviour>
    void Supply(std::initializer_list<BlockType> types);
    static void Hide(BoardCollectableBase* behaviour);
    void InternalTypeChange(const DropBlockData& data);
    void TypeChangeBehaviour(const DropBlockData& data);
    engine::Routine PlayColourChange(BlockType blockType, DropBlockData data);
    void InitElementalVFX(BlockType type, BoardCollectableBase* collectable);

    bool is_change_broken_off_ = false;  // OnDisable has interrupted a change of colour

    DESCRIBE(DropBlock, base(Component),
             fields(Collectables, PatternVFXController, ColourTransitionController, ProxyOffset),
             optional(TransitionVFXController, TransitionVFX))
};

}  // namespace game
