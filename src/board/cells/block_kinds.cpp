/*
 * Gives the blocks on the board their looks and their reactions to being matched, hit or drained.
 * Element blocks take their sprite, colours and combat effect from a data record, and a drained
 * block searches the groups around it. Rocks advance by a stage with each hit, counted by a
 * multi-stage controller or by the rock itself; ice reuses this and finally turns its owner back
 * into the previous type. Collect() of rocks and ice plays a stage first and then tests whether it
 * was the last, so nothing may reset the stage in between.
 */
#include "board/cells/block_kinds.h"

#include "board/core/drop_game_board.h"
#include "board/fx/block_transition.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/damageable_block.h"
#include "board/fx/elemental_data_table.h"
#include "data/rules/battle_rules.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ElementalBlock)
REGISTER(BoardCollectableDrained)
REGISTER(CollectableCurrencyBlock)
REGISTER(BoardCollectableDud)
REGISTER(BoardCollectableIce)
REGISTER(BoardCollectableDangerZone)

// ---- Elements ----

void ElementalBlock::InitVFXData(const ElementData* data) {
    if (!data) return;
    if (CombatEffectReference) CombatEffectReference->EffectType = data->CombatEffectType;
    if (auto* flight = dynamic_cast<ElementalBlockVFXController*>(VFXController.Get()))
        flight->Element = UtilityMethods::GetElementFromBlockType(data->BlockType);
    if (MaterialController) {
        MaterialController->StartSprite = data->BlockSprite;
        MaterialController->ElementalSpriteRenderer = CollectableSprite;
    }
    if (CollectableSprite) CollectableSprite->SetSprite(data->BlockSprite);

    // The infusion shares the initial spike's gradient, and the four shard systems share another;
    // ShockWaveParticleSystem gets no colours here.
    const std::pair<engine::Particles*, const engine::ColorGradient*> colours[] = {
        {InitialSpikeParticleSystem, &data->InitialSpikeColours},
        {InfusionParticleSystem, &data->InitialSpikeColours},
        {SecondarySpikeParticleSystem, &data->SecondarySpikeColours},
        {SparksParticleSystem, &data->SparksColours},
        {ShardParticleSystem1, &data->ShardColours},
        {ShardParticleSystem2, &data->ShardColours},
        {ShardParticleSystem3, &data->ShardColours},
        {InnerShardParticleSystem, &data->ShardColours},
    };
    for (const auto& [particles, gradient] : colours)
        if (particles) particles->colors = *gradient;

    if (auto* visual = dynamic_cast<AnimationDrivenVFXController*>(VFXController.Get()))
        if (visual->MaterialController) visual->MaterialController->UpdateBlock();
}

// Doesn't test CanDrain() itself. The new state makes CanDrain() false, and a later InitVFXData()
// may replace the picture and effect type but leaves CurrentState alone.
void ElementalBlock::Drain(const engine::Sprite& drainedSprite) {
    if (CollectableSprite) CollectableSprite->SetSprite(drainedSprite);
    if (CombatEffectReference) CombatEffectReference->EffectType = EffectType::Invalid;
    CurrentState = BoardItemState::Drained;
}

void BoardCollectableDrained::GetMatchingNeighbours(bool, BlockSet& found) const {
    const GameBoardTile* tile = OwningTile();
    if (!tile) return;
    for (const GameBoardTile* neighbour : tile->GetNeighbours()) {
        if (!neighbour->OccupyingItem()) continue;
        GameBoardTile::TileSet group;
        neighbour->GetMatchingNeighbours(group, false);
        const auto in_the_way = [](const GameBoardTile* member) { return member->OccupyingItem()->IsBlocking(); };
        // Blocking members don't count towards the match, yet they are added with the rest if it
        // is long enough. With a MatchLength of 3, a group of 4 with 2 blocking members counts as
        // 2 and is skipped; with 1 it counts as 3, and all 4 are added.
        if (int(group.size()) - std::ranges::count_if(group, in_the_way) < tile->GameBoard->MatchLength) continue;
        for (const GameBoardTile* member : group) found.Add(member->OccupyingItem());
    }
}

// ---- Rocks ----

// If there is a MultiStageVFXController, it counts the stages.
bool BoardCollectableDud::LastStagePlayed() const {
    return MultiStageVFXController ? MultiStageVFXController->LastStagePlayed() : Stage == 0;
}

engine::Routine BoardCollectableDud::PlayNextStage(bool waitForPreviousState) {
    if (MultiStageVFXController) {
        co_await MultiStageVFXController->PlayNextStageAndWaitForCompletion(0, waitForPreviousState);
        co_return;
    }
    // With a StageCount of 3, the first hit takes a whole rock from 1 to 2, which shows damage,
    // and the second to 0, which bursts it. Nothing suspends on this path, so Collect() doesn't
    // wait for the effects.
    Stage = (Stage + 1) % StageCount;
    ShowBlow();
}

void BoardCollectableDud::ShowBlow() {
    if (Stage == 0) {
        if (VFXController) VFXController->PlayCollectionVFX();
        return;
    }
    if (auto* rock = dynamic_cast<RockVFXController*>(VFXController.Get()))
        rock->PlayDamageVFX();
    else if (VFXController && VFXController->CollectionParticles)
        VFXController->CollectionParticles->Play(false);  // without the child particles, which belong to the burst
    if (Cracks) Cracks->Start(Cracks->Damage());
    if (Shell) Shell->Play("Hit");
}

// Skips the arrival animation that PlayCreationAnimation() plays. Collect() and Thaw() use it too,
// so that the next use starts undamaged.
void BoardCollectableDud::SetStageDefault() {
    Stage = 1;
    if (Cracks) Cracks->ResetDamageDisplay();
    if (!MultiStageVFXController) return;
    MultiStageVFXController->ResetStages();
    MultiStageVFXController->SetStage(MultiStageVFXController->DefaultStage);
}

void BoardCollectableDud::PlayCreationAnimation() {
    Stage = 1;
    if (Cracks) Cracks->ResetDamageDisplay();
    if (Shell) Shell->Play("Come");
    if (MultiStageVFXController) MultiStageVFXController->PlayStageByIndex(0, 0);
}

// Jumps straight to the last stage, whatever the current one is. Stage stays as it was, so the
// caller must reset it, as Thaw() does.
engine::Routine BoardCollectableDud::ForceDestroyAnimation() {
    if (MultiStageVFXController)
        co_await MultiStageVFXController->PlayStage(MultiStageVFXController->StageCount() - 1, 0, true);
    else if (VFXController)
        VFXController->PlayCollectionVFX();
}

void BoardCollectableDud::CollectableActivated(bool fromSpawn) {
    if (!MultiStageVFXController) SetVisible(true);  // otherwise the controller shows the current stage
    if (fromSpawn)
        SetStageDefault();
    else
        PlayCreationAnimation();
}

void BoardCollectableDud::SetVisible(bool visible) {
    if (MultiStageVFXController)
        MultiStageVFXController->SetVisible(visible);
    else
        BoardCollectableBase::SetVisible(visible);
}

void BoardCollectableDud::SetElementalSprite(engine::Ref<engine::SpriteRenderer> elementalRenderer) {
    ElementalSprite = elementalRenderer;
    if (MultiStageVFXController) MultiStageVFXController->SetElementalSpriteOnAllStages(elementalRenderer);
}

engine::Routine BoardCollectableDud::Collect() {
    IsCollecting = true;
    co_await PlayNextStage(false);
    if (LastStagePlayed()) {
        LeaveTile();
        CurrentState = BoardItemState::Destroyed;
        // Must come after the test, because it undoes the stage that LastStagePlayed() reads.
        SetStageDefault();
    }
    IsCollecting = false;
}

// ---- Ice ----

bool BoardCollectableIce::IsElementalMatch(BlockType element) const {
    // Ice matches as the block inside would, by the owner's PreviousType. Without an owner, only
    // Chromatic matches.
    return element == BlockType::Chromatic || (OwningBlock && element == OwningBlock->PreviousType);
}

void BoardCollectableIce::SetVisible(bool visible) {
    BoardCollectableDud::SetVisible(visible);
    if (!ElementalSprite) return;
    ElementalSprite->SetEnabled(visible);
    ElementalSprite->GetObject()->SetActive(visible);
}

engine::Routine BoardCollectableIce::Collect() {
    IsCollecting = true;
    // Runs as a task of its own, so that this routine can watch the controller meanwhile and
    // reveal the block inside before the stage is over.
    const engine::TaskHandle stage = Start(PlayNextStage(true));
    co_await engine::NextFrame();

    // The block inside appears while the last stage of the ice bursts.
    if (MultiStageVFXController) {
        const engine::Ref<AnimationDrivenVFXController> visual = MultiStageVFXController->CurrentStageController();
        // Stage indices start at 0, so of 3 stages the last is 2; earlier ones don't reveal the
        // block inside.
        if (MultiStageVFXController->CurrentStage + 1 == MultiStageVFXController->StageCount()) {
            while (visual && visual->IsBlockingBoardUpdate()) co_await engine::NextFrame();
            const auto* under = OwningBlock->FindData(OwningBlock->PreviousType);
            if (under && under->CollectableBehaviour) under->CollectableBehaviour->SetVisible(true);
        }
        while (visual && visual->IsCollectionVFXActive()) co_await engine::NextFrame();
    }
    co_await stage;
    if (LastStagePlayed()) Thaw();
    IsCollecting = false;
}

// Thaws without testing LastStagePlayed(), since ForceDestroyAnimation() skips the remaining
// stages.
engine::Routine BoardCollectableIce::EnterDangerZone() {
    IsCollecting = true;
    co_await ForceDestroyAnimation();
    Thaw();
    IsCollecting = false;
}

// Gives the owner its former type again and makes the ice whole for its next use.
void BoardCollectableIce::Thaw() {
    CurrentState = BoardItemState::Default;
    OwningBlock->SetBlockType(OwningBlock->PreviousType);
    SetStageDefault();
}

// ---- Blocks in the danger zone ----

engine::Routine BoardCollectableDangerZone::Collect() {
    // The block disappears with the picture that it had until now.
    const auto* before = OwningBlock ? OwningBlock->FindData(OwningBlock->PreviousType) : nullptr;
    if (!before || !before->CollectableBehaviour) co_return;
    if (auto* visual = dynamic_cast<AnimationDrivenVFXController*>(VFXController.Get());
        visual && visual->MaterialController) {
        const engine::Ref<engine::SpriteRenderer> picture = before->CollectableBehaviour->CollectableSprite;
        if (picture) visual->MaterialController->StartSprite = picture->Sprite();
        if (const auto shown = visual->MaterialController->ElementalSpriteRenderer) {
            shown->SetEnabled(true);
            shown->GetObject()->SetActive(true);
        }
    }
    // The borrowed picture must be in place before the base class collects the block.
    co_await BoardCollectableBase::Collect();
}

// The effect gets ProcessDelay seconds and is then stopped, even if unfinished; without a
// VFXController the combat effect follows after a single frame.
engine::Routine BoardCollectableDangerZone::ProcessCoroutine(bool setInactive) {
    co_await engine::NextFrame();
    if (VFXController) {
        engine::TaskHandle visual = VFXController->Start(VFXController->PlayProcessVFX(this));
        co_await engine::Seconds(ProcessDelay);
        visual.Stop();
    }
    if (CombatEffectReference) CombatEffectReference->AddCombatEffect();
    ProcessedEvent.Raise(this, {this});
    Processed = true;
    // Started as a separate task, so this routine ends without waiting for the type change.
    if (setInactive) Start(DeferredTypeChange(BlockType::Inactive));
}

}  // namespace game
