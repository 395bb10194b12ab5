#pragma once
// What each effect of a battle does, level by level.

#include <string>
#include <vector>

#include "combat/effect_type.h"
#include "engine/base/not_built.h"

namespace game {

struct CombatModifierLevelData {
    float Value = 0;
};

// When a modifier counts.
struct CombatModifierMatchData {
    std::string ModiferMatchType;
};

struct CombatModifierInstanceData {
    std::string ValueTypeName;  // "Percentage", or a number as it is
    std::vector<CombatModifierMatchData> Matches;
    std::vector<CombatModifierLevelData> Levels;
};

struct CombatEffectData {
    std::vector<CombatModifierInstanceData> Modifiers;
};

class CombatEffectsDataTable {
public:
    static const CombatEffectData* GetEffectData(EffectType) {  // null when there is none
        NOT_BUILT("the effects of battles");
        return nullptr;
    }
};

}  // namespace game
