#pragma once
// An effect on its way into the fight.

#include <string>

#include "content/types/combat_words.h"
#include "content/types/effect_type.h"
#include "engine/data/describe.h"

namespace game {

struct CombatModifierInstanceData;

// As the table has it, for those who show it.
struct CombatEffectBase {
    EffectType Effect = EffectType::Invalid;
    EffectCategory Category = EffectCategory::Default;
    std::string AnimationName, DescriptionID, NameID;
    CombatOrientation AnimationOrientation = CombatOrientation::Invalid;
    const std::vector<CombatModifierInstanceData>* Modifiers = nullptr;  // the table's
};
struct CombatantCombatEffect : CombatEffectBase {};
struct CombatEffectEventArgs {
    const CombatEffectBase* Effect = nullptr;
};

// What a block, or a thing from the claw game, does when it is collected.
struct CombatEffectDataReference {
    game::EffectType EffectType = game::EffectType::Invalid;
    int EffectLevel = 0;
    float EffectModifierValueMultiplier = 1;  // raised by large matches, patterns and cascades; 1 again after each use

    void AddCombatEffect();

    DESCRIBE(CombatEffectDataReference, fields(EffectType, EffectLevel))
};

}  // namespace game
