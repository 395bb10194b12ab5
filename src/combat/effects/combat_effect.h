#pragma once
// Effects as events report them, and as blocks trigger them.

#include <string>

#include "content/types/combat_words.h"
#include "content/types/effect_type.h"
#include "engine/data/describe.h"

namespace game {

struct CombatModifierInstanceData;

// An effect from the table, as the events of a battle report it.
struct CombatEffectBase {
    EffectType Effect = EffectType::Invalid;
    EffectCategory Category = EffectCategory::Default;
    std::string AnimationName, DescriptionID, NameID;
    CombatOrientation AnimationOrientation = CombatOrientation::Invalid;
    const std::vector<CombatModifierInstanceData>* Modifiers = nullptr;  // owned by the table
};
struct CombatantCombatEffect : CombatEffectBase {};
struct CombatEffectEventArgs {
    const CombatEffectBase* Effect = nullptr;
};

// What a block, or an item in the claw machine, does when it is collected.
struct CombatEffectDataReference {
    game::EffectType EffectType = game::EffectType::Invalid;
    int EffectLevel = 0;
    // Raised by large matches, patterns and cascades; reset to 1 after each use.
    float EffectModifierValueMultiplier = 1;

    void AddCombatEffect();

    DESCRIBE(CombatEffectDataReference, fields(EffectType, EffectLevel))
};

}  // namespace game
