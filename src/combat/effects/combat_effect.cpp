/*
 * Sends the effect of a collected block to the resolver, and builds battle objects from table
 * records. AddCombatEffect() works out a strength from the danger zone, or from the block's own
 * raise plus the board's bonus, then resets the raise. The creation functions make either an
 * effect for reporting, which borrows its modifiers from the record, or a single modifier for a
 * recipient.
 */
#include "combat/effects/combat_effect.h"

#include "board/system/drop_collection_system.h"
#include "combat/effects/board_multiplier.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/effects/combat_modifier.h"
#include "combat/effects/modifier_kinds.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/combat_effects_data_table.h"

namespace game {
namespace {

// Returns 1, which changes nothing, unless a regular battle with its data is under way.
float DangerZoneMultiplier() {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    const bool story = Global::BattleMode == BattleModeType::Regular && battle && battle->BattleData;
    return story ? battle->BattleData->DangerZoneMultiplier() : 1;
}

}  // namespace

// The bonus is added to a multiplier, so the neutral value is 0 here, not 1.
float BoardMultiplier(EffectType block_effect) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board) return 0;
    switch (block_effect) {
        case EffectType::Orb_Fire:
            return board->FireBlockEffectMultiplier;
        case EffectType::Orb_Water:
            return board->WaterBlockEffectMultiplier;
        case EffectType::Orb_Earth:
            return board->EarthBlockEffectMultiplier;
        case EffectType::Orb_Light:
            return board->LightBlockEffectMultiplier;
        case EffectType::Orb_Dark:
            return board->DarkBlockEffectMultiplier;
        default:
            return 0;
    }
}

void CombatEffectDataReference::AddCombatEffect() {
    // A raise of 1.5 and a board bonus of 0.5 give 2. The danger zone ignores both and takes its
    // strength from the battle.
    const float multiplier = EffectType == game::EffectType::DangerZone
                                 ? DangerZoneMultiplier()
                                 : EffectModifierValueMultiplier + BoardMultiplier(EffectType);
    if (!CombatSystemBase::IsNull())
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType, EffectLevel, multiplier, -1);
    // Reset even if there was no battle to receive the effect, so that a raise can't carry over to
    // the next use.
    EffectModifierValueMultiplier = 1;
}

// ---- Creation from the table ----

std::unique_ptr<CombatEffectBase> CombatEffectsDataTable::CreateEffectInstanceFromType(EffectType type) {
    const CombatEffectData* effect = GetEffectData(type);
    return effect ? CreateEffectInstance(*effect) : nullptr;
}

std::unique_ptr<CombatEffectBase> CombatEffectsDataTable::CreateEffectInstance(const CombatEffectData& effect) {
    // `Modifiers` points into `effect`, which must therefore outlive the instance.
    return std::make_unique<CombatEffectBase>(CombatEffectBase{
        .Effect = effect.EffectType,
        .Category = effect.EffectCategory,
        .AnimationName = effect.Animation,
        .DescriptionID = effect.DescriptionID,
        .NameID = effect.NameID,
        .AnimationOrientation = engine::ParseEnum(effect.AnimationOrientation, CombatOrientation::Invalid),
        .Modifiers = &effect.Modifiers});
}

std::unique_ptr<ICombatModifierBase> CombatEffectsDataTable::CreateModifierBaseInstance(
    const CombatModifierInstanceData& modifier) {
    // The resolver's AddModifier() treats null as a refusal.
    return modifier.BaseData ? MakeModifier(modifier) : nullptr;
}

}  // namespace game
