#pragma once
// What each effect of a battle does, level by level.

#include <string>
#include <vector>

#include "combat/effect_type.h"
#include "combat/modifier_type.h"
#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"

namespace game {

struct CombatModifierLevelData {
    float Value = 0;
    std::string StringValue;
    int Lifetime = 0;  // turns; -1: the whole battle
    int ApplicationChance = 100;
};

// When a modifier counts.
struct CombatModifierMatchData {
    std::string ModiferMatchType;
};

struct CombatModifierInstanceData {
    std::string Type;           // its ModifierType
    std::string ValueTypeName;  // "Percentage", or a number as it is
    ModifierValueType ValueType = ModifierValueType::Invalid;
    ModifierScope ScopeType = ModifierScope::None;
    std::vector<CombatModifierMatchData> Matches;
    std::vector<CombatModifierLevelData> Levels;
};

struct CombatEffectData {
    std::vector<CombatModifierInstanceData> Modifiers;
};

class CombatEffectsDataTable final : public MonoSingleton<CombatEffectsDataTable> {
public:
    engine::OrderedMap<EffectType, CombatEffectData> CombatEffects;

    engine::Routine Initialise() { co_return; }
    static const CombatEffectData* GetEffectData(EffectType type) {  // null when there is none
        if (IsNull()) NOT_BUILT("the effects of battles are not loaded");
        return IsNull() ? nullptr : Instance()->CombatEffects.Find(type);
    }

    DESCRIBE(CombatEffectsDataTable)
};

}  // namespace game
