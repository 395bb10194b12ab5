/*
 * Estimates how much a match is worth, so that possible moves can be compared. WorthOfMatches()
 * counts the matched blocks by type, weighs what WorthOf() gives for each block by the size of its
 * group, and multiplies the sum by the board's cascade multiplier.
 */
#include "devtools/blow_worth.h"

#include "board/core/drop_game_board.h"
#include "board/match/acting_combatant.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"

namespace game {
namespace {

float WorthOf(const DropBlock& block, BlockType own, float health) {
    if (!block.ActiveCollectable) return 0;
    const auto& effect = block.ActiveCollectable->CombatEffectReference;
    const CombatEffectData* data = effect ? CombatEffectsDataTable::GetEffectData(effect->EffectType) : nullptr;
    if (!data) return 0;
    // Healing has a fixed worth instead of one from its modifiers: 0.3 below 60% health, otherwise
    // 0.02, which still beats a block worth nothing.
    if (block.CurrentType() == BlockType::Healing) return health < 0.6f ? 0.3f : 0.02f;
    float worth = 0;
    // A modifier without Matches counts on blocks of any type, others only on the fighter's own
    // type. A first level of 25 adds 0.25.
    for (const CombatModifierInstanceData& modifier : data->Modifiers)
        if (modifier.BaseData && modifier.BaseData->Type == ModifierType::OrbAttack && !modifier.Levels.empty() &&
            (modifier.Matches.empty() || block.CurrentType() == own))
            worth += modifier.Levels[0].Value * 0.01f;
    return worth * effect->EffectModifierValueMultiplier;
}

}  // namespace

float WorthOfMatches(const DropGameBoard& board, const CombatantBase* fighter) {
    const ClientConfig& config = *Global::CConfig;
    const BlockType own = BlocksOf(fighter);
    std::array<int, size_t(BlockType::Max) + 1> counts{};
    for (const DropBlock* block : board.MatchedItems) ++counts[size_t(block->CurrentType())];
    float worth = 0;
    for (const DropBlock* block : board.MatchedItems) {
        // With a MatchLength of 3, five blocks of a type give 2 here. At an increase rate of 0.1,
        // each of the five then counts 1.2 times.
        const int more =
            std::clamp(counts[size_t(block->CurrentType())] - board.MatchLength, 0, config.BlockEffectMultiplierCap);
        worth += WorthOf(*block, own, fighter ? fighter->CurrentHealthPercentage() : 1) *
                 (1 + config.BlockEffectIncreaseRate * float(more));
    }
    return worth * board.GetCascadeMultiplier();
}

}  // namespace game
