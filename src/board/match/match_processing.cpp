// Collects the matched blocks row by row, and applies their effects in the fight. Blocks above them fall and may match.

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/fx/board_damage_numbers.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/match/acting_combatant.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/board_multiplier.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"

namespace game {

// Starts the collecting of a whole move. The two sums are cleared once here and grow over the
// cascades. IsCollecting stays true until a CollapseColumns sees no block fall and the deferred
// blocks are done.
engine::Routine DropGameBoard::Collect() {
    IsCollecting = true;
    CombatEffectSum = BoostSum = 0;
    SetDamageModAlignment();
    co_await CollectItems();
}

engine::Routine DropGameBoard::CollectItems() {
    // A copy, because MatchedItems can change while this routine waits.
    const std::vector<DropBlock*> items = MatchedItems.Items();
    co_await ShowPatterns();
    // Three blocks give the low sound, four or five the medium one, six or more the high one.
    // Empty steps at the end of a cascade are silent.
    if (items.size() > 2)
        PlayBattleSound(items.size() == 3  ? SoundEvent::MatchLow
                        : items.size() < 6 ? SoundEvent::MatchMed
                                           : SoundEvent::MatchHigh);
    // Sets the multipliers of the effects before a block starts its own routine.
    CalculateCombatModifierValues(items);
    InvokeProcessingEvent(int(items.size()));

    for (size_t i = 0; i < items.size(); ++i) {
        const int row = items[i]->Y();
        items[i]->ActiveCollectable->Start(items[i]->ActiveCollectable->Collect());
        // The blocks are sorted by row, so a row starts together and the next follows 0.05 seconds
        // later.
        if (i + 1 < items.size() && items[i + 1]->Y() != row) co_await engine::Seconds(0.05f);
    }
    // All blocks have been started by now, so this waits for the slowest.
    for (const DropBlock* block : items)
        while (block->IsCollecting()) co_await engine::NextFrame();

    for (DropBlock* block : items) {
        BoardCollectableBase* collectable = block->ActiveCollectable;
        // Rocks stay on the board until their last stage. Blocks in ice always stay, even when the ice breaks.
        if (collectable->CurrentState != BoardItemState::Destroyed) continue;
        // Subscribed before the processing starts, so the event that takes the block out of
        // Collection again isn't missed.
        collectable->ProcessedEvent.Add(this, &DropGameBoard::CollectableProcessed);
        Collection.emplace_back(collectable);
        if (!collectable->DeferredCollection) ProcessCollectable(block);
    }
    // Not awaited: CollapseColumns calls this routine in turn, and waiting here would keep every
    // earlier step of the cascade open until the last one ends.
    Start(CollapseColumns(true));
}

// ---- Strength of the effects ----

float DropGameBoard::GetCascadeMultiplier() const {
    const std::vector<float>& multipliers = Global::CConfig->CascadeMultipliers;
    if (multipliers.empty()) return 1;
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const int level = system ? system->BoardComboCount - 1 : 0;
    // Combo 1 uses the first multiplier. A combo of 0 gives level -1, which is raised to 0.
    return multipliers[size_t(std::clamp(level, 0, int(multipliers.size()) - 1))];
}

float DropGameBoard::GetPreviousCascadeMultiplier() const {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    return system ? float(system->BoardComboCount - 1) : 0;
}

void DropGameBoard::CalculateCombatModifierValues(const std::vector<DropBlock*>& matchedItems) {
    const ClientConfig& config = *Global::CConfig;
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const BlockType own = BlocksOf(ActingCombatant());
    const float cascade = GetCascadeMultiplier();

    std::vector<BlockType> types;
    for (const DropBlock* block : matchedItems)
        if (!engine::Contains(types, block->CurrentType())) types.push_back(block->CurrentType());
    for (const BlockType type : types) {
        std::vector<DropBlock*> blocks;
        std::ranges::copy_if(matchedItems, std::back_inserter(blocks),
                             [type](const DropBlock* block) { return block->CurrentType() == type; });
        int count = int(blocks.size());
        switch (type) {
            case BlockType::Fire:
            case BlockType::Earth:
            case BlockType::Water:
            case BlockType::Light:
            case BlockType::Dark:
            case BlockType::Chromatic:
            case BlockType::Healing:
            case BlockType::Leader:
            case BlockType::WeakerLeader:
            case BlockType::StrongerLeader: {
                // Blocks beyond the minimum strengthen the effect of each block. With a
                // MatchLength of 3, five blocks give 2 unless the cap is lower, and a rate of 0.1
                // and a cascade of 1.5 then add 0.3 to the multiplier.
                const int more = std::clamp(count - MatchLength, 0, config.BlockEffectMultiplierCap);
                for (DropBlock* block : blocks) {
                    BoardCollectableBase& collectable = *block->ActiveCollectable;
                    if (!collectable.CombatEffectReference) continue;
                    // For deferred blocks, ProcessCollectables applies the cascade's multiplier at the end of the move.
                    collectable.CombatEffectReference->EffectModifierValueMultiplier +=
                        config.BlockEffectIncreaseRate * float(more) * (collectable.DeferredCollection ? 1 : cascade);
                    // Reads the multiplier that has just been raised, so it must come after it.
                    UpdateCombatEffectSum(*block, type == own);
                }
                break;
            }
            case BlockType::SoftCurrency:
            case BlockType::HardCurrency:
                for (const DropBlock* block : blocks) {
                    if (!system || !block->ActiveCollectable->CombatEffectReference) continue;
                    // Set and not added to: currency ignores the size of the match and the cascade
                    // here.
                    block->ActiveCollectable->CombatEffectReference->EffectModifierValueMultiplier =
                        float(type == BlockType::SoftCurrency ? system->SCBlockIncrement : system->HCBlockIncrement);
                }
                break;
            case BlockType::Ice:  // normally counts 0: only the ice breaks, and PreviousType is the block inside
                count = int(std::ranges::count(blocks, BlockType::Ice, &DropBlock::PreviousType));
                break;
            default:
                break;
        }
        BlocksDestroyedEvent.Raise(this, {type, count});
    }
    // Comes after the loop, when the sums include all types of this step.
    UpdateDamageMultiplier();
}

void DropGameBoard::UpdateCombatEffectSum(DropBlock& block, bool combatantMatch) {
    const auto& reference = block.ActiveCollectable->CombatEffectReference;
    const CombatEffectData* effect = reference ? CombatEffectsDataTable::GetEffectData(reference->EffectType) : nullptr;
    const CombatantBase* combatant = ActingCombatant();
    if (!effect || !combatant) return;
    float sum = 0, boost = 0;
    for (const CombatModifierInstanceData& modifier : effect->Modifiers) {
        const bool is_attack = modifier.BaseData && modifier.BaseData->Type == ModifierType::OrbAttack;
        // A modifier with a Matches list counts only for blocks of the acting creature's element.
        if (!is_attack || modifier.Levels.empty() || !(modifier.Matches.empty() || combatantMatch)) continue;
        // Values are percentages of Attack. A value of 20 with a multiplier of 1.5 and an Attack
        // of 200 gives 30%, or 60 damage.
        sum += modifier.Levels[0].Value * reference->EffectModifierValueMultiplier;
        boost += modifier.Levels[0].Value * BoardMultiplier(reference->EffectType);
    }
    // The damage is rounded block by block. The boost is kept apart and unrounded, because
    // UpdateDamageMultiplier applies the cascade to the damage sum but not to the boosts.
    const int damage = engine::RoundToInt(sum * 0.01f * float(combatant->Attack));
    const float more = boost * 0.01f * float(combatant->Attack);
    if (BlockNumbers) {
        const ElementData* data = block.GetElementalData(block.CurrentType());
        BlockNumbers->RequestFlyingNumber(&block, std::round(float(damage) + more),
                                          data ? data->Push_EnergyAuraColor : engine::Color(), combatantMatch);
    }
    CombatEffectSum += float(damage);
    BoostSum += more;
}

// ---- Falling blocks ----

engine::Routine DropGameBoard::CollapseColumns(bool checkMatches) {
    std::vector<DropBlock*> fallen;
    // All columns start to fall before the first wait, so they move together.
    for (DropColumnContainer* column : Columns) column->Collapse(false, fallen);
    for (const DropColumnContainer* column : Columns)
        while (column->IsInTransition) co_await engine::NextFrame();
    if (!MatchedItems.empty()) UpdateCascadeMultiplier();

    if (checkMatches && !fallen.empty()) {
        PlayBattleSound(SoundEvent::OrbDrop);
        // ProcessMatches adds to MatchedItems, so the blocks of the last step must go first.
        MatchedItems.clear();
        ProcessMatches(fallen);
        co_await CollectItems();  // also starts the next CollapseColumns
    } else {
        // The cascade is over. Deferred blocks get their effect now, when the final combo count is
        // known.
        co_await ProcessCollectables();
        IsCollecting = false;
        MatchedItems.clear();
        // The handle lets UpdateCascadeMultiplier stop the hiding if a new cascade begins.
        FeedBackShowRoutine = Start(HideFeedBackText());
    }
    ResetSimulatedBoard(false);
}

engine::Routine DropGameBoard::ProcessCollectables() {
    const float cascade = GetCascadeMultiplier();
    // Loops over a copy, because CollectableProcessed erases entries from Collection as blocks
    // finish. The routine ends when Collection is empty, so blocks processed earlier are waited
    // for too.
    for (const engine::Ref<ICollectable> item : std::vector(Collection)) {
        auto* collectable = dynamic_cast<BoardCollectableBase*>(item.Get());
        if (!collectable || !collectable->DeferredCollection) continue;
        if (collectable->CombatEffectReference)
            collectable->CombatEffectReference->EffectModifierValueMultiplier *= cascade;
        ProcessCollectable(collectable->OwningBlock);
    }
    while (!Collection.empty()) co_await engine::NextFrame();
}

void DropGameBoard::ProcessCollectable(DropBlock* boardItem) {
    std::erase(TransitionItems, boardItem);
    boardItem->ActiveCollectable->Start(boardItem->ActiveCollectable->ProcessCoroutine(true));
    std::erase(ItemsOf(boardItem->CurrentType()), boardItem);
}

void DropGameBoard::CollectableProcessed(ICollectable*, const ICollectable::CollectableEventargs& e) {
    // Unsubscribed here, because CollectItems subscribes again if the same block is collected
    // later.
    e.Collectable->ProcessedEvent.Remove(this, &DropGameBoard::CollectableProcessed);
    std::erase_if(Collection, [&](const auto& item) { return item == e.Collectable; });
}

}  // namespace game
