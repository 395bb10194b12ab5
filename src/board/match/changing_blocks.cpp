/*
 * Carries out the healing and the colour-changing block. A colour changer rolls its own colour
 * once, with weights from the active elements and the left team. When its move ends, it takes the
 * type of the block below as its target, and the board recolours the blocks of that type and lists
 * them for matching. The board's simulation uses the same target test, so both agree on which
 * drops count. The rest keeps sprites, particles and auras in step with the block's state.
 */
#include "board/match/changing_blocks.h"

#include "board/core/drop_game_board.h"
#include "board/fx/block_transition.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/match/acting_combatant.h"
#include "board/system/drop_collection_system.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(HealingBlock)
REGISTER(ColourChangingOrb)

// ---- Healing ----

HealBlockVFXController* HealingBlock::HealingVFXController() const {
    return dynamic_cast<HealBlockVFXController*>(VFXController.Get());
}

void HealingBlock::Drain(const engine::Sprite& drainedSprite) {
    if (CollectableSprite) CollectableSprite->SetSprite(drainedSprite);
    if (CombatEffectReference) CombatEffectReference->EffectType = EffectType::Invalid;
    // CanDrain asks for the Default state, so a drained block can't be drained again while it
    // stays in this one.
    CurrentState = BoardItemState::Drained;
}

// ---- Colours ----

// Returns the colour that this block gives, which is rolled only once. Elements in the player's team are more likely.
game::BlockType ColourChangingOrb::SelectElementalType() {
    if (BlockType != game::BlockType::Inactive) return BlockType;
    const ClientConfig& config = *Global::CConfig;
    std::vector<std::pair<game::BlockType, int>> weights;
    if (const DropCollectionSystem* system = DropCollectionSystem::TypedInstance())
        for (const game::BlockType type : system->GetActiveElements())
            weights.emplace_back(type, config.ColourChangerElementWeight);
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    if (flow && flow->LeftTeam)
        for (const auto& combatant : flow->LeftTeam->Combatants)
            for (auto& [type, weight] : weights)
                if (type == BlocksOf(combatant)) weight += config.ColourChangerWeightIncrease;

    int total = 0;
    for (const auto& [type, weight] : weights) total += weight;
    // Light remains the result when there are no active elements.
    BlockType = game::BlockType::Light;
    int roll = total > 0 ? engine::RandomInt(0, total) : 0;
    // Walks through the weights until they use up the roll. With weights 10, 30 and 10, a roll of
    // 25 drops to 15 and then to -15, so the second type wins.
    for (const auto& [type, weight] : weights) {
        BlockType = type;
        roll -= weight;
        if (roll <= 0) break;
    }
    return BlockType;
}

// The target is the type of the block below. Returns false if there is none, or if that block can't be changed.
bool ColourChangingOrb::SetTargetElement() {
    const GameBoardTile* below = OwningTile() ? OwningTile()->GetSouthNeighbour() : nullptr;
    const DropBlock* block = below ? below->OccupyingItem() : nullptr;
    if (!block || block->CurrentType() == ElementalType() || block->IsBlocking()) return false;
    TargetElement = block->CurrentType();
    return true;
}

bool ColourChangingOrb::FinishItemMove() {
    if (!SetTargetElement()) return false;
    // This is the real switch, not a simulated one. The changed blocks go to TransitionItems, so
    // they can start matches.
    OwningBlock->Board->SwitchItemElements(TargetElement, BlockType, false, true);
    return true;
}

engine::Routine ColourChangingOrb::Collect() {
    co_await ElementalBlock::Collect();
    // Hidden after the base routine ends, so the effects stay visible while the block is
    // collected.
    if (VisualEffectsObject) VisualEffectsObject->SetActive(false);
}

// ---- Looks ----

void ColourChangingOrb::Reset() {
    ElementalBlock::Reset();
    if (CollectableSprite) CollectableSprite->GetObject()->SetActive(true);
}

void ColourChangingOrb::SetVisible(bool visible) {
    if (VisualEffectsObject) VisualEffectsObject->SetActive(visible);
    if (CollectableSprite) CollectableSprite->SetEnabled(visible);
    if (visible && PullChargeParticleSystem) Start(PlayPullCharge());
}

engine::Routine ColourChangingOrb::PlayPullCharge() {
    co_await engine::NextFrame();
    // Checked again, because the particle system may have gone during the frame's wait.
    if (PullChargeParticleSystem) PullChargeParticleSystem->Play();
}

void ColourChangingOrb::InitVFXData(const ElementData* data) {
    if (!data) return;
    ElementalBlock::InitVFXData(data);
    if (PushChargeParticleSystem) PushChargeParticleSystem->colors = data->Push_BlockChargedIntenseGradient;
    if (PullChargeParticleSystem) PullChargeParticleSystem->colors = data->Pull_BlockChargedGradient;
    for (const auto& aura : {PushEnergyAuraColour, PullEnergyAuraColour})
        if (aura) aura->SetColor(data->Push_EnergyAuraColor);
}

}  // namespace game
