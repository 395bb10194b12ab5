/*
 * Loads combat effects from several files and completes their modifiers. Load() waits for the
 * modifiers table, passes each file to Add(), which collects the effects by type, and then calls
 * Finish(). That merges the modifiers of child effects into their parents and turns names into
 * enum values and base data. Only then is IsLoaded set.
 */
#include "content/tables/combat_effects_data_table.h"

#include "content/tables/combat_modifiers_data_table.h"

namespace game {

SYSTEM(CombatEffectsDataTable)

namespace {

struct CombatEffectsData {
    std::vector<CombatEffectData> Effects;
    DESCRIBE(CombatEffectsData, fields(Effects))
};

// The order matters: if two files define the same effect, the earlier one is used.
constexpr const char* kFiles[] = {"config/combat_effects.json", "config/combat_effects_special.json",
                                  "config/combat_effects_leader.json", "config/combat_effects_consumable.json",
                                  "config/combat_effects_rune.json"};

}  // namespace

void CombatEffectsDataTable::Awake() {
    if (DevInitOnStart) Initialise();
}

engine::TaskHandle CombatEffectsDataTable::Initialise() {
    // Calls during or after loading get the same task, so the files are read once.
    if (!IsLoaded && !loading_) loading_ = Start(Load());
    return loading_;
}

engine::Routine CombatEffectsDataTable::Load() {
    if (CombatModifiersDataTable::IsNull()) CombatModifiersDataTable::Instance()->LoadTableAsync();
    // UpdateStoredEffectModifiers() looks up base data in that table, so it must be loaded before
    // Finish().
    co_await engine::Until([] { return CombatModifiersDataTable::Instance()->IsLoaded; });
    for (const std::string path : kFiles) Add(co_await ReadTableFile(path), path);
    Finish();
}

void CombatEffectsDataTable::Add(std::string_view json, std::string_view source) {
    if (json.empty()) return;
    const auto file = engine::FromJson<CombatEffectsData>(json, source);
    if (!file) return;
    for (CombatEffectData& effect : file->Effects) {
        const EffectType type = effect.EffectType = engine::ParseEnum(effect.EffectTypeName, EffectType::Invalid);
        if (type != EffectType::Invalid && !CombatEffects.TryAdd(type, std::move(effect)))
            engine::LogError("The effect " + std::string(engine::EnumName(type)) +
                             " is defined twice: the first one is used");
    }
}

void CombatEffectsDataTable::Finish() {
    updated_.Clear();
    for (auto& [type, effect] : CombatEffects) UpdateStoredEffectModifiers(effect);
    IsLoaded = true;
}

// Puts the effect's own modifiers first, then those of its children.
void CombatEffectsDataTable::UpdateStoredEffectModifiers(CombatEffectData& effect) {
    // An effect missing from updated_ hasn't been reached yet, false means in progress and true
    // means that its modifiers are merged.
    if (!updated_.TryAdd(effect.EffectType, false)) return;
    // Taking the names out of the effect keeps its children from being merged a second time.
    for (const std::string& name : std::exchange(effect.ChildEffectNames, {})) {
        CombatEffectData* child = CombatEffects.Find(engine::ParseEnum(name, EffectType::Invalid));
        if (!child) continue;
        UpdateStoredEffectModifiers(*child);
        // Still false after the call means that the child is further up in the current recursion.
        // If A contains B and B contains A, starting at A, B skips A but A still gets B's
        // modifiers.
        if (!updated_[child->EffectType]) {
            engine::LogError("The effect " + name + " contains itself");
            continue;
        }
        effect.Modifiers.insert(effect.Modifiers.end(), child->Modifiers.begin(), child->Modifiers.end());
    }
    updated_[effect.EffectType] = true;

    // Copies from children pass through here again: they now belong to this effect and get its
    // Matches after those of the child. The child's own modifiers stay as they are.
    for (CombatModifierInstanceData& modifier : effect.Modifiers) {
        modifier.OwningEffectType = effect.EffectType;
        modifier.ScopeType = GetModifierScopeTypeFromData(modifier);
        modifier.BaseData = CombatModifiersDataTable::Instance()->GetModifierBaseData(
            engine::ParseEnum(modifier.Type, ModifierType::Invalid));
        modifier.ValueType = engine::ParseEnum(modifier.ValueTypeName, ModifierValueType::Invalid);
        modifier.FlyingNumberType = engine::ParseEnum(modifier.FlyingNumberTypeName, FlyingNumberType::Basic);
        modifier.Matches.insert(modifier.Matches.end(), effect.Matches.begin(), effect.Matches.end());
        if (modifier.Levels.empty())
            engine::LogError("The effect " + effect.EffectTypeName +
                             " has a modifier without values: " + modifier.Type);
    }
}

const CombatEffectData* CombatEffectsDataTable::GetEffectData(EffectType type) {
    return IsNull() ? nullptr : Instance()->CombatEffects.Find(type);
}

ModifierScope CombatEffectsDataTable::GetModifierScopeTypeFromData(const CombatModifierInstanceData& modifier) {
    const std::string word = engine::ToLower(modifier.Scope);
    // Upper and lower case don't matter, and an unknown word gives None.
    for (ModifierScope scope : engine::EnumValues<ModifierScope>())
        if (scope != ModifierScope::None && engine::ToLower(engine::EnumName(scope)) == word) return scope;
    return ModifierScope::None;
}

}  // namespace game
