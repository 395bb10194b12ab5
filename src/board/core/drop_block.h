#pragma once
// A block of the battle's board. The board has a fixed number of them and makes no more during a battle: a block only
// changes its type, and is inactive between two lives.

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

// What a block of that type does in the fight when it is collected.
EffectType GetBlockEffect(BlockType type);
EffectType OrbOf(ElementType element);  // Invalid for what has no blocks of its own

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
    std::vector<DropBlockData> Collectables;  // how it behaves, by type. What its template leaves out is made
    const DropBlockData* FindData(BlockType type) const;

    int Number = 0;                  // on its board; see NumberedSet
    DropGameBoard* Board = nullptr;  // lives longer
    BoardCollectableBase* ActiveCollectable = nullptr;
    BlockType PreviousType = BlockType::Inactive;  // in earnest, before the last change
    BlockType CurrentTypeInternal = BlockType::Inactive, SimulatedType = BlockType::Inactive;
    GameBoardTile *OwningTileInternal = nullptr, *SimulatedOwningTile = nullptr;
    GameBoardTile* LastPlayableOwningTile = nullptr;  // where it came from, when it is held; also the danger zone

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
        if (!tile) SimulatedOwningTile = nullptr;  // nobody thinks of it where it isn't
    }
    bool IsCollecting() const { return ActiveCollectable && ActiveCollectable->IsCollecting; }
    int X() const { return OwningTile() ? OwningTile()->x : -1; }
    int Y() const { return OwningTile() ? OwningTile()->y : -1; }

    void SetBlockType(BlockType type);
    void DrainBlock();
    void ResetSimulatedBlock() { SimulatedType = CurrentTypeInternal; }
    const ElementData* GetElementalData(BlockType type) const;

    BlockType GetColour() const;  // what others match it by: its type, or the colour that it gives
    // A match beside it takes it along, but doesn't spread from there.
    bool IsCurrency() const {
        return CurrentTypeInternal == BlockType::SoftCurrency || CurrentTypeInternal == BlockType::HardCurrency;
    }
    bool IsElemental() const { return CurrentType() >= BlockType::Fire && CurrentType() <= BlockType::Chromatic; }
    bool CanFreeze() const { return IsElemental(); }
    bool IsBlocking() const { return CurrentType() == BlockType::Rock || CurrentType() == BlockType::Ice; }
    bool CanTransition() const { return ActiveCollectable && ActiveCollectable->CanTransition(); }
    bool CanInitiateMatch() const { return ActiveCollectable && ActiveCollectable->CanInitiateMatch(); }
    void SetVisible(bool visible);

    // ---- On its way from one column to another ----
    void OnSelected(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    engine::Routine OnDestinationSelected();
    void OnTransitionRowReached() {}
    void OnDestinationReached(int stackIndex) {}
    void ShowProxy(engine::Vec3 position) {}
    void HideProxy() {}

    // ---- In a square or a cross ----
    bool UsePatternExplosion = false, IsCrossPatternCenter = false;
    void FlagForPatternVFX(bool isCrossPattern, bool crossCenter);
    void FlagForPatternModifier(bool isCrossPattern);  // as part of a cross or a square, which counts for more
    engine::Routine PlayPatternVFX();

    // ---- How it looks; none of these in a battle without pictures ----
    engine::Ref<BoardBlockVFXController> TransitionVFXController;
    engine::Ref<MultiStageAnimationVFXController> TransitionVFX;
    engine::Ref<SpecialPatternVFXController> PatternVFXController;
    engine::Ref<AnimationDrivenVFXController> ColourTransitionController;
    float ProxyOffset = 1;
    bool IsChangingColour = false;

    void Awake() override;  // makes the behaviours that its template lacks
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

    bool is_change_broken_off_ = false;  // of the colour

    DESCRIBE(DropBlock, base(Component),
             fields(Collectables, TransitionVFXController, TransitionVFX, PatternVFXController,
                    ColourTransitionController, ProxyOffset))
};

}  // namespace game
