/*
 * Lets one block take on different types by switching between behaviours that it holds side by
 * side. Awake completes Collectables, the table from type to behaviour, and SetBlockType looks the
 * new type up there. The switch itself is made by InternalTypeChange, either at once or after an
 * animated change of colour. ActiveCollectable is the behaviour in use, and it is replaced only
 * after the old picture has been dealt with. The remaining methods play the effects for moves
 * between columns and for patterns.
 */
#include "board/core/drop_block.h"

#include <typeinfo>
#include <utility>

#include "board/cells/block_kinds.h"
#include "board/core/drop_game_board.h"
#include "board/fx/block_transition.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/match/changing_blocks.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "data/rules/battle_rules.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DropBlock)

EffectType OrbOf(ElementType element) {
    return GetBlockEffect(UtilityMethods::GetBlockTypeFromElement(element));
}

EffectType GetBlockEffect(BlockType type) {
    switch (type) {
        case BlockType::Fire:
            return EffectType::Orb_Fire;
        case BlockType::Earth:
            return EffectType::Orb_Earth;
        case BlockType::Water:
            return EffectType::Orb_Water;
        case BlockType::Light:
            return EffectType::Orb_Light;
        case BlockType::Dark:
            return EffectType::Orb_Dark;
        case BlockType::Chromatic:
            return EffectType::Orb_All;
        case BlockType::DangerZone:
            return EffectType::DangerZone;
        case BlockType::Healing:
            return EffectType::Heal;
        case BlockType::SoftCurrency:
            return EffectType::SoftCurrencyGain;
        case BlockType::HardCurrency:
            return EffectType::HardCurrencyGain;
        // Invalid means that the type has no effect of its own. Awake relies on this to decide
        // which behaviours need a CombatEffectReference.
        default:
            return EffectType::Invalid;
    }
}

// ---- Behaviours ----

const DropBlock::DropBlockData* DropBlock::FindData(BlockType type) const {
    // The result points into Collectables, so adding an entry can invalidate it.
    const auto found = std::ranges::find(Collectables, type, &DropBlockData::BlockType);
    return found == Collectables.end() ? nullptr : &*found;
}

// Uses the template's behaviour, which has pictures, or else adds one without pictures.
template <class Behaviour>
void DropBlock::Supply(std::initializer_list<BlockType> types) {
    // Only the exact class counts, so a component of a derived class is passed over. If several
    // match, the last one is used.
    Behaviour* behaviour = nullptr;
    for (Behaviour* candidate : GetObject()->GetAllInChildren<Behaviour>(true))
        if (typeid(*candidate) == typeid(Behaviour)) behaviour = candidate;
    for (const BlockType type : types) {
        // An entry that the template already has for a type takes precedence over the one supplied
        // here.
        if (FindData(type)) continue;
        if (!behaviour) behaviour = GetObject()->Add<Behaviour>();
        Collectables.push_back({type, behaviour});
    }
}

void DropBlock::Awake() {
    // Types that differ only in colour share one behaviour, since a block has only one type at a time.
    Supply<ElementalBlock>(
        {BlockType::Fire, BlockType::Earth, BlockType::Water, BlockType::Light, BlockType::Dark, BlockType::Chromatic});
    Supply<BoardCollectableDud>({BlockType::Rock});
    Supply<BoardCollectableIce>({BlockType::Ice});
    Supply<BoardCollectableDangerZone>({BlockType::DangerZone});
    Supply<HealingBlock>({BlockType::Healing});
    Supply<CollectableCurrencyBlock>({BlockType::SoftCurrency, BlockType::HardCurrency});
    Supply<ColourChangingOrb>({BlockType::ColourChanger});
    Supply<BoardCollectableDrained>({BlockType::Drained});

    for (const auto& [type, behaviour] : Collectables) {
        // A colour changer has no effect of its own, but it needs a reference to hold the effect
        // of the colour it takes.
        const bool has_effect = GetBlockEffect(type) != EffectType::Invalid || type == BlockType::ColourChanger;
        if (!behaviour) continue;
        if (has_effect && !behaviour->CombatEffectReference) behaviour->CombatEffectReference.emplace();
        behaviour->SetVisible(false);  // no type is active yet
    }
}

BlockType DropBlock::GetColour() const {
    const BlockType type = CurrentType();
    if (type != BlockType::ColourChanger) return type;
    // A colour changer counts as the colour of its orb, such as Fire. While another behaviour is
    // still active, the cast gives null and the answer is ColourChanger itself.
    const auto* orb = dynamic_cast<const ColourChangingOrb*>(ActiveCollectable);
    return orb ? orb->BlockType : type;
}

// ---- Changing the type ----

void DropBlock::SetBlockType(BlockType type) {
    GetObject()->SetName(std::string(engine::EnumName(type)) + "Block");
    // Draining a block in use only hands it a drained picture: this path neither sets the type nor
    // raises the event. An inactive block has nothing to drain and takes the type in the usual way
    // below.
    if (type == BlockType::Drained && CurrentType() != BlockType::Inactive) return DrainBlock();

    GetObject()->SetActive(true);
    SetCurrentType(type);
    // Raised before the behaviour is switched, so listeners see the new type while
    // ActiveCollectable is still the old behaviour.
    TypeChangedEvent.Raise(this, {CurrentType(), PreviousType});
    if (type == BlockType::Inactive) {
        Hide(ActiveCollectable);
        SetOwningTile(nullptr);
    }
    const DropBlockData* data = FindData(type);
    if (!data || !data->CollectableBehaviour) return;

    // The change is animated only between types in use. A block that was inactive, or one without
    // a ColourTransitionController, switches at once.
    const bool changes_colour = PreviousType != BlockType::Inactive && ActiveCollectable &&
                                ActiveCollectable->CanColourChange() && IsElemental();
    if (changes_colour && ColourTransitionController)
        Start(PlayColourChange(type, *data));
    else
        InternalTypeChange(*data);
}

void DropBlock::InternalTypeChange(const DropBlockData& data) {
    // Has to come before ActiveCollectable is replaced, because it hides the old behaviour and may
    // take over its picture.
    TypeChangeBehaviour(data);
    ActiveCollectable = data.CollectableBehaviour;
    ActiveCollectable->Reset();
    ActiveCollectable->OwningBlock = this;
    // GetColour reads the orb through ActiveCollectable, so this has to follow the assignment
    // above. A colour changer whose orb is Water gets Orb_Water.
    if (ActiveCollectable->CombatEffectReference)
        ActiveCollectable->CombatEffectReference->EffectType = GetBlockEffect(GetColour());
    // A block for which IsBlocking holds is also reported as coming from a spawn, whatever its
    // previous type was.
    const bool from_spawn = PreviousType == BlockType::Inactive || IsBlocking();
    ActiveCollectable->CollectableActivated(from_spawn);
}

// Takes the data by value, because the routine runs over many frames and mustn't depend on an
// entry of Collectables staying in place.
engine::Routine DropBlock::PlayColourChange(BlockType blockType, DropBlockData data) {
    IsChangingColour = true;
    const engine::Ref<AnimationDrivenVFXController> visual = ColourTransitionController;
    const engine::Ref<engine::SpriteRenderer> picture = ActiveCollectable->CollectableSprite;
    const ElementData* from = GetElementalData(PreviousType);
    const ElementData* to = GetElementalData(blockType);
    const engine::Sprite before = picture ? picture->Sprite() : engine::Sprite();
    visual->GetObject()->SetActive(true);
    visual->BlockSprite = picture;
    if (BlockTransitionMaterialController* material = visual->MaterialController) {
        // A previous type without elemental data starts from the picture it shows now.
        material->StartSprite = from ? from->BlockSprite : before;
        if (to) material->EndSprite = to->BlockSprite;
        material->ElementalSpriteRenderer = material->MainSpriteRenderer = picture;
    }
    if (visual->CollectionParticles && to) visual->CollectionParticles->colors = to->Push_BlockChargedIntenseGradient;

    visual->PlayCollectionVFX();
    while (visual && visual->IsCollectionVFXActive()) co_await engine::NextFrame();
    // Restore the picture of a healing block: nothing else would when this block becomes a healing block again.
    if (picture && !from) picture->SetSprite(before);
    if (CurrentTypeInternal == blockType) InternalTypeChange(data);  // unless the type has changed again
    if (visual) visual->GetObject()->SetActive(false);
    IsChangingColour = false;
}

// A disabled block can't finish its change of colour. OnEnable then shows the new colour at once.
void DropBlock::OnDisable() {
    // The old value is kept with |=, so disabling the block twice before OnEnable runs doesn't
    // lose the broken-off change.
    is_change_broken_off_ |= std::exchange(IsChangingColour, false);
}

void DropBlock::OnEnable() {
    if (!std::exchange(is_change_broken_off_, false)) return;
    if (ColourTransitionController) ColourTransitionController->GetObject()->SetActive(false);
    // Uses the current type, not the one the broken-off routine was heading for, so a later change
    // wins.
    if (const DropBlockData* data = FindData(CurrentTypeInternal)) InternalTypeChange(*data);
}

void DropBlock::Hide(BoardCollectableBase* behaviour) {
    if (behaviour) behaviour->SetVisible(false);
}

// Hides the old type's picture, unless ice covers it. For most types, also prepares the new picture.
void DropBlock::TypeChangeBehaviour(const DropBlockData& data) {
    BoardCollectableBase* next = data.CollectableBehaviour;
    // Null for a block that has had no behaviour yet, so the new behaviour may receive no picture.
    const engine::Ref<engine::SpriteRenderer> before =
        ActiveCollectable ? ActiveCollectable->CollectableSprite : nullptr;
    switch (data.BlockType) {
        case BlockType::Ice:  // the frozen block stays visible
            if (auto* ice = dynamic_cast<BoardCollectableIce*>(next)) ice->SetElementalSprite(before);
            return;
        case BlockType::Rock:
            Hide(ActiveCollectable);
            if (auto* rock = dynamic_cast<BoardCollectableDud*>(next)) rock->SetElementalSprite(before);
            return;
        case BlockType::ColourChanger:
            if (auto* orb = dynamic_cast<ColourChangingOrb*>(next)) {
                // InternalTypeChange sets this too, but only later; the orb should know its block
                // while it selects a colour.
                orb->OwningBlock = this;
                InitElementalVFX(orb->SelectElementalType(), orb);
                if (orb->CollectableSprite) orb->CollectableSprite->SetEnabled(true);
            }
            // A colour changer that becomes a colour changer again keeps the same behaviour, and
            // hiding it would remove the picture just prepared.
            if (ActiveCollectable != next) Hide(ActiveCollectable);
            return;
        case BlockType::DangerZone:
        case BlockType::Drained:
            Hide(ActiveCollectable);
            return;
        default:
            // Hiding has to come first: Fire and Water share one behaviour, so in the opposite
            // order the new picture would vanish again.
            Hide(ActiveCollectable);
            InitElementalVFX(data.BlockType, next);
            if (next->CollectableSprite) next->CollectableSprite->SetEnabled(true);
            next->SetVisible(true);
    }
}

void DropBlock::InitElementalVFX(BlockType type, BoardCollectableBase* collectable) {
    const ElementData* data = GetElementalData(type);
    // Without elemental data or a behaviour for the type, the effects keep the colours they had.
    if (!data || !FindData(type)) return;

    if (BoardBlockVFXController* visual = TransitionVFXController) {
        const std::pair<engine::Particles*, const engine::ColorGradient*> colours[] = {
            {visual->PullInitialSpike, &data->Pull_InitialSpikeGradient},
            {visual->PullBlockCharged, &data->Pull_BlockChargedGradient},
            {visual->PullInfusion, &data->Pull_InfusionGradient},
            {visual->PullBeamStart, &data->Pull_BeamStartGradient},
            {visual->PullBuildUp, &data->Pull_BuildUpGlowGradient},
            {visual->PullShockWave, &data->Pull_ElectricShockwaveGradient},
            {visual->PushBeamStart, &data->Push_BeamStartGradient},
            {visual->PushShockWave, &data->Push_ShockwaveGradient},
            {visual->PushImpactForce, &data->Push_ImpactForceGradient},
            {visual->PushSparksLeft, &data->Push_SparksGradient},
            {visual->PushSparksRight, &data->Push_SparksGradient},
            {visual->PushBam, &data->Push_BamGradient},
            {visual->PushShockwave, &data->Push_ShockwaveGradient},
        };
        for (const auto& [particles, gradient] : colours)
            if (particles) particles->colors = *gradient;
        if (visual->PushMaterialController)
            visual->PushMaterialController->ElementalSpriteRenderer = collectable->CollectableSprite;
    }

    // An elemental block uses its current type, whereas a colour changer uses the data of the
    // colour that was passed in.
    if (IsElemental())
        collectable->InitVFXData(GetElementalData(CurrentType()));
    else if (CurrentType() == BlockType::ColourChanger)
        collectable->InitVFXData(data);

    BlockTransitionMaterialController* pull =
        TransitionVFXController ? TransitionVFXController->PullMaterialController.Get() : nullptr;
    if (!pull) return;
    pull->ElementalSpriteRenderer = collectable->CollectableSprite;
    if (collectable->CollectableSprite) pull->StartSprite = collectable->CollectableSprite->Sprite();
    pull->UpdateBlock();
}

void DropBlock::DrainBlock() {
    // When SetBlockType leads here, the type is still the old one, so a Fire block gets the
    // drained picture of Fire. Without elemental data, an empty sprite is passed.
    const ElementData* data = GetElementalData(CurrentType());
    if (ActiveCollectable) ActiveCollectable->Drain(data ? data->DrainedSprite : engine::Sprite());
}

const ElementData* DropBlock::GetElementalData(BlockType type) const {
    // Gives null without a board or a table as well as for a type the table doesn't know, so
    // callers have to test the result.
    const ElementalDataTable* table = Board ? Board->ElementalDataTable.Get() : nullptr;
    return table ? table->GetElementalData(type) : nullptr;
}

// ---- Moving to another column ----

void DropBlock::SetVisible(bool visible) {
    const GameBoardTile* tile = OwningTile();
    // On the transition row the picture stays hidden even if true is passed. A block without a
    // tile counts as outside that row.
    if (ActiveCollectable) ActiveCollectable->SetVisible(visible && !(tile && tile->isTranitionRow));
}

void DropBlock::OnSelected(MultiStageAnimationVFXController* sender, const StageStartEventArgs&) {
    // Unsubscribes at once, so that one selection is handled once and later stages of the same
    // effect don't come back here.
    if (sender) sender->StageStartedEvent.Remove(this, &DropBlock::OnSelected);
    // An active effect means that the selection is already being shown, so it isn't started again.
    if (TransitionVFX && TransitionVFX->GetObject()->ActiveSelf()) return;
    SetVisible(false);
    if (!TransitionVFX) return;
    TransitionVFX->GetObject()->SetActive(true);
    TransitionVFX->PlayStageByIndex(0, 0);
}

engine::Routine DropBlock::OnDestinationSelected() {
    if (TransitionVFX) {
        TransitionVFX->GetObject()->SetActive(true);
        if (ActiveCollectable && ActiveCollectable->CollectableSprite)
            ActiveCollectable->CollectableSprite->GetObject()->SetActive(true);
        co_await TransitionVFX->PlayStage(1, 0, true);
    }
    // Takes effect only if the block has left the transition row by now; otherwise SetVisible
    // keeps it hidden.
    SetVisible(true);
    if (TransitionVFX) TransitionVFX->GetObject()->SetActive(false);
}

// ---- Patterns ----

void DropBlock::FlagForPatternVFX(bool, bool crossCenter) {
    IsCrossPatternCenter = crossCenter;
    UsePatternExplosion = true;
}

void DropBlock::FlagForPatternModifier(bool isCrossPattern) {
    if (!ActiveCollectable || !ActiveCollectable->CombatEffectReference) return;
    const ClientConfig& config = *Global::CConfig;
    // Bonuses add up rather than multiply: from 1, multipliers of 0.5 and 0.25 give 1.75, not
    // 1.875. The client configuration must be loaded before this is called.
    ActiveCollectable->CombatEffectReference->EffectModifierValueMultiplier +=
        isCrossPattern ? config.CrossEffectMultiplier : config.SquareEffectMultiplier;
}

engine::Routine DropBlock::PlayPatternVFX() {
    if (PatternVFXController && ActiveCollectable) {
        const engine::Ref<SpecialPatternVFXController> visual = PatternVFXController;
        co_await visual->PlayPatternVFX(ActiveCollectable->CollectableSprite, IsCrossPatternCenter);
    }
    // Cleared even if there was no effect to play, so that the flags don't carry over to the
    // block's next use.
    UsePatternExplosion = IsCrossPatternCenter = false;
}

}  // namespace game
