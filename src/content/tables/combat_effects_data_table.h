#pragma once
// What the effects of a battle do at each level: those of blocks, specials, leaders, runes and consumables, and status
// effects such as a stun.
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
    // For how many turns (or other phases) the modifier lasts. 0 or 1: it acts once, when added; -1: the whole battle.
    int Lifetime = 0;
    int ApplicationChance = 100;  // percent

    DESCRIBE(CombatModifierLevelData, fields(Value, StringValue, Lifetime, ApplicationChance))
};

// A condition. Its terms are defined in content/types/modifier_type.h. A modifier only acts while all its conditions
// hold.
struct CombatModifierMatchData {
    std::string ModiferMatchType, ModifierMatchValue, ModifierMatchScope, ModifierMatchOperator;

    DESCRIBE(CombatModifierMatchData,
             fields(ModiferMatchType, ModifierMatchValue, ModifierMatchScope, ModifierMatchOperator))
};

struct CombatModifierInstanceData {
    std::string Type;           // name of a ModifierType
    std::string Scope;          // name of a ModifierScope, case-insensitive
    std::string ValueTypeName;  // name of a ModifierValueType
    std::string FlyingNumberTypeName, FXVerticalOrientation, Icon;
    std::string ApplicationFXOverride, ApplicationSoundFXOverride;

    // Set when all effects are loaded.
    ModifierValueType ValueType = ModifierValueType::Invalid;
    ModifierScope ScopeType = ModifierScope::None;
    game::FlyingNumberType FlyingNumberType = game::FlyingNumberType::Basic;
    EffectType OwningEffectType = EffectType::Invalid;
    const CombatModifiersDataTableEntry* BaseData = nullptr;  // data of its type; null: the modifier has no effect

    std::vector<CombatModifierMatchData> Matches;
    std::vector<CombatModifierLevelData> Levels;

    DESCRIBE(CombatModifierInstanceData,
             fields(Type, Scope, ValueTypeName, FlyingNumberTypeName, FXVerticalOrientation, Icon,
                    ApplicationFXOverride, ApplicationSoundFXOverride, Matches, Levels))
};

struct CombatEffectData {
    std::string EffectTypeName, EffectHandlerName, EffectCategoryName;
    std::string NameID, DescriptionID;            // text ids
    std::string Animation, AnimationOrientation;  // Animation is only played for the player's own special
    bool IsStackable = false, ShowIcon = true;
    std::vector<CombatModifierMatchData> Matches;  // conditions for all its modifiers
    std::vector<CombatModifierInstanceData> Modifiers;
    std::vector<std::string> ChildEffectNames;  // effects whose modifiers are added to this one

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
    bool DevInitOnStart = false;  // loads the table in Awake(), for scenes where nothing else does

    engine::TaskHandle Initialise();  // loads the table on the first call

    // For effects that aren't in a file: call Add() with {"Effects":[...]}, and Finish() after the last one.
    void Add(std::string_view json, std::string_view source = {});
    void Finish();

    static const CombatEffectData* GetEffectData(EffectType type);  // null if there is none
    // ---- For battles. The first three functions are defined in src/combat/effects/combat_effect.cpp ----
    static std::unique_ptr<CombatEffectBase> CreateEffectInstanceFromType(EffectType type);  // null if there is none
    static std::unique_ptr<CombatEffectBase> CreateEffectInstance(const CombatEffectData& effect);
    // Returns null if its type isn't in CombatModifiersDataTable.
    static std::unique_ptr<ICombatModifierBase> CreateModifierBaseInstance(const CombatModifierInstanceData& modifier);
    static ModifierScope GetModifierScopeTypeFromData(const CombatModifierInstanceData& modifier);

    DESCRIBE(CombatEffectsDataTable, fields(DevInitOnStart))

protected:
    void Awake() override;

private:
    engine::Routine Load();
    void UpdateStoredEffectModifiers(CombatEffectData& effect);

    engine::TaskHandle loading_;
    engine::OrderedMap<EffectType, bool> updated_;  // false: still in progress
};

}  // namespace game
