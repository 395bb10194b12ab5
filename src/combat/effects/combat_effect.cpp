#include "combat/effects/combat_effect.h"

#include "board/system/drop_collection_system.h"
#include "combat/effects/board_multiplier.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"

namespace game {
namespace {

float DangerZoneMultiplier() {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    const bool story = Global::BattleMode == BattleModeType::Regular && battle && battle->BattleData;
    return story ? battle->BattleData->DangerZoneMultiplier() : 1;
}

}  // namespace

float BoardMultiplier(EffectType of_block) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board) return 0;
    switch (of_block) {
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
    const float multiplier = EffectType == game::EffectType::DangerZone
                                 ? DangerZoneMultiplier()
                                 : EffectModifierValueMultiplier + BoardMultiplier(EffectType);
    if (!CombatSystemBase::IsNull())
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType, EffectLevel, multiplier, -1);
    EffectModifierValueMultiplier = 1;
}

}  // namespace game
