#pragma once
// What each effect of a battle does, level by level: blocks, states, specials, abilities of leaders, runes,
// consumables.
//
//   if (const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(EffectType::Stun)) ...

#include <memory>
#include <string>
#include <vector>

#include "content/types/combat_words.h"
#include "content/types/effect_type.h"
#include "content/types/modifier_type.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

class ICombatModifierBase;
struct CombatEffectBase;
struct CombatModifiersDataTableEntry;

struct CombatModifierLevelData {
    float Value = 0;
    std::string StringValue;
    int Lifetime = 0;  // turns; -1: the whole battle
    int ApplicationChance = 100;

    DESCRIBE(CombatModifierLevelData, fields(Value, StringValue, Lifetime, ApplicationChance))
};

// A condition, in words of content/types/modifier_type.h. The modifier acts only while all of them hold.
struct CombatModifierMatchData {
    std::string ModiferMatchType, ModifierMatchValue, ModifierMatchScope, ModifierMatchOperator;

    DESCRIBE(CombatModifierMatchData,
             fields(ModiferMatchType, ModifierMatchValue, ModifierMatchScope, ModifierMatchOperator))
};

struct CombatModifierInstanceData {
    std::string Type;           // its ModifierType
    std::string Scope;          // a ModifierScope, in letters of any size
    std::string ValueTypeName;  // "Percentage", or a number as it is
    std::string FlyingNumberTypeName, FXVerticalOrientation, Icon;
    std::string ApplicationFXOverride, ApplicationSoundFXOverride;

    // Worked out when all effects are there.
    ModifierValueType ValueType = ModifierValueType::Invalid;
    ModifierScope ScopeType = ModifierScope::None;
    game::FlyingNumberType FlyingNumberType = game::FlyingNumberType::Basic;
    EffectType OwningEffectType = EffectType::Invalid;
    const CombatModifiersDataTableEntry* BaseData = nullptr;  // of its type; without it the modifier does nothing

    std::vector<CombatModifierMatchData> Matches;
    std::vector<CombatModifierLevelData> Levels;

    DESCRIBE(CombatModifierInstanceData,
             fields(Type, Scope, ValueTypeName, FlyingNumberTypeName, FXVerticalOrientation, Icon,
                    ApplicationFXOverride, ApplicationSoundFXOverride, Matches, Levels))
};

struct CombatEffectData {
    std::string EffectTypeName, EffectHandlerName, EffectCategoryName;
    std::string NameID, DescriptionID;            // keys of texts
    std::string Animation, AnimationOrientation;  // what is played over the whole field, and for which side
    bool IsStackable = false, ShowIcon = true;
    std::vector<CombatModifierMatchData> Matches;  // for all its modifiers
    std::vector<CombatModifierInstanceData> Modifiers;
    std::vector<std::string> ChildEffectNames;  // effects that it has in it

    game::EffectType EffectType = game::EffectType::Invalid;
    game::EffectCategory EffectCategory = game::EffectCategory::Default;

    DESCRIBE(CombatEffectData,
             fields(EffectTypeName, EffectHandlerName, EffectCategoryName, NameID, DescriptionID, Animation,
                    AnimationOrientation, IsStackable, ShowIcon, Matches, Modifiers, ChildEffectNames))
};

class CombatEffectsDataTable final : public MonoSingleton<CombatEffectsDataTable> {
public:
    engine::OrderedMap<EffectType, CombatEffectData> CombatEffects;
    bool IsLoaded = false;
    bool DevInitOnStart = false;  // a scene for developers: nobody else loads it

    engine::TaskHandle Initialise();  // loads it, once

    // What that does, for effects that stand in no file: the effects of one, {"Effects":[...]}; and when all are there.
    void Add(std::string_view json, std::string_view source = {});
    void Finish();

    static const CombatEffectData* GetEffectData(EffectType type);  // null when there is none
    // ---- For a fight: src/combat/effects/combat_effect.cpp ----
    static std::unique_ptr<CombatEffectBase> CreateEffectInstanceFromType(EffectType type);  // null, too
    static std::unique_ptr<CombatEffectBase> CreateEffectInstance(const CombatEffectData& effect);
    // Null when its kind can't be made.
    static std::unique_ptr<ICombatModifierBase> CreateModifierBaseInstance(const CombatModifierInstanceData& modifier);
    static ModifierScope GetModifierScopeTypeFromData(const CombatModifierInstanceData& modifier);

    DESCRIBE(CombatEffectsDataTable, fields(DevInitOnStart))

protected:
    void Awake() override;

private:
    engine::Routine Load();
    void UpdateStoredEffectModifiers(CombatEffectData& effect);

    engine::TaskHandle loading_;
    engine::OrderedMap<EffectType, bool> updated_;  // false: under way
};

}  // namespace game
