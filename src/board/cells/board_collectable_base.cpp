/*
 * Takes a block through its collection and answers what it matches. Collect() marks it destroyed,
 * empties its tile and plays the effects, while ProcessCoroutine() applies the combat effect,
 * raises ProcessedEvent and can turn the block Inactive through DeferredTypeChange(). Type and
 * tile are read from OwningBlock, and without one they are Inactive and null.
 */
#include "board/cells/board_collectable_base.h"

#include "board/core/drop_game_board.h"
#include "board/fx/board_damage_numbers.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/system/drop_collection_system.h"

namespace game {

BlockType BoardCollectableBase::ElementalType() const {
    return OwningBlock ? OwningBlock->CurrentType() : BlockType::Inactive;
}

GameBoardTile* BoardCollectableBase::OwningTile() const {
    return OwningBlock ? OwningBlock->OwningTile() : nullptr;
}

engine::Routine BoardCollectableBase::Collect() {
    IsCollecting = true;
    CurrentState = BoardItemState::Destroyed;
    if (CollectionDelay > 0) co_await engine::Seconds(CollectionDelay);
    CollectionDelay = 0;
    // The tile is emptied before the animations, so it already counts as free while the effects
    // still play.
    LeaveTile();

    // The centre of a cross can have an animation of its own, which replaces the usual one.
    const bool has_own_animation = OwningBlock && OwningBlock->UsePatternExplosion && OwningBlock->PatternVFXController;
    if (has_own_animation) co_await OwningBlock->PlayPatternVFX();
    if (VFXController && !has_own_animation) VFXController->PlayCollectionVFX();
    while (VFXController && VFXController->IsBlockingBoardUpdate()) co_await engine::NextFrame();

    if (FlyingTextRef) FlyingTextRef->GetObject()->SetActive(true);
    FlyingTextRef = nullptr;
    // Runs on its own: IsCollecting turns false without waiting for this effect to end.
    if (VFXController) VFXController->Start(VFXController->PlayProcessVFX(this));
    IsCollecting = false;
}

engine::Routine BoardCollectableBase::ProcessCoroutine(bool setInactive) {
    co_await engine::NextFrame();
    if (CombatEffectReference) {
        CombatEffectReference->AddCombatEffect();
        if (OwningBlock && OwningBlock->Board) OwningBlock->Board->UpdateDamageMultiplierWithAttack();
    }
    ProcessedEvent.Raise(this, {this});
    Processed = true;
    // A null OwningBlock also reads as Inactive, so neither it nor a block that is already
    // Inactive is changed.
    if (setInactive && ElementalType() != BlockType::Inactive) co_await DeferredTypeChange(BlockType::Inactive);
}

engine::Routine BoardCollectableBase::DeferredTypeChange(BlockType type) {
    while (VFXController && VFXController->IsCollectionVFXActive()) co_await engine::NextFrame();
    if (auto* flight = dynamic_cast<CombatEffectVFXController*>(VFXController.Get())) flight->ForceCleanUp();
    if (OwningBlock) OwningBlock->SetBlockType(type);
}

engine::Routine BoardCollectableBase::EnterDangerZone() {
    co_return;
}

void BoardCollectableBase::LeaveTile() {
    if (GameBoardTile* tile = OwningTile()) tile->SetOccupyingItem(nullptr);
}

void BoardCollectableBase::SetVisible(bool visible) {
    if (!CollectableSprite) return;
    CollectableSprite->SetEnabled(visible);
    CollectableSprite->GetObject()->SetActive(visible);
}

// The joker works one way here: a search for Chromatic matches any type, but a search for Fire
// doesn't match a block whose own type is Chromatic.
bool BoardCollectableBase::IsElementalMatch(BlockType element) const {
    return element == BlockType::Chromatic || element == ElementalType();
}

void BoardCollectableBase::GetMatchingNeighbours(bool exactMatch, BlockSet& found) const {
    const GameBoardTile* tile = OwningTile();
    if (!tile) return;
    // Static to keep its memory: the search for a move calls this function thousands of times.
    static GameBoardTile::TileSet tiles;
    // The set still holds the tiles of the last call, on whichever block that was.
    tiles.clear();
    tile->GetMatchingNeighbours(tiles, exactMatch);
    for (const GameBoardTile* matching : tiles) found.Add(matching->OccupyingItem());
}

}  // namespace game
