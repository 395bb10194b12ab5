/*
 * Turns the names and text ids in item records into enum values, object types and localised texts,
 * and answers lookups on the results. OnPreProcess() must have run first: GetRunePID() and
 * GetManaStonePID() compare the parsed _Type, GetEffectInfo() needs _EffectType, and
 * GetCostValue() reads the list split from Costs. Until then these members hold only their
 * defaults.
 */
#include "content/catalogue/items.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/object_type.h"
#include "content/types/sound_event.h"
#include "content/util/parsing.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"

namespace game {

REGISTER(ContentRuneData, ContentManaStoneData, ContentConsumableData, ContentBoosterData, ContentSubCurrencyData,
         ContentGachaTicketData, ContentIncubatorData, ContentGeneratorData, ContentSetData, ContentTrophyData)

// ---- Runes ----

ContentRuneData::ContentRuneData() : _EffectType(EffectType::Invalid) {}

void ContentRuneData::OnPreProcess() {
    // The second argument is the fallback for a name that cannot be parsed, so an unknown Type
    // becomes All.
    _Type = engine::ParseEnum(Type, RuneType::All);
    _Affinty = engine::ParseEnum(Affinty, MonsterCategory::Beast);
    _EffectType = engine::ParseEnum(EffectName, EffectType::Invalid);
    _RemovalCostType = ZXObjectType::FromString(RemovalCostType);
    InterfaceDescription = LocaliseOr(InterfaceDescription);
}

unsigned ContentRuneData::GetRunePID(RuneType type, ContentRarity rarity) {
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->_Type == type && rune->Rarity == rarity) return pid;
    return 0;
}

// The first modifier gives the basic strength, and the first one that matches on "Category" gives
// the extra for affinity. Without an effect both stay 0.
void ContentRuneData::GetEffectInfo(int& value, int& affinityValue, bool& isPercentage) const {
    value = affinityValue = 0;
    isPercentage = true;
    const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(_EffectType);
    if (!effect) return;

    const auto strength = [&](const CombatModifierInstanceData& modifier) {
        // Each call overwrites this, so if there is a category modifier, its value type is the one
        // reported.
        isPercentage = modifier.ValueTypeName == "Percentage";
        if (modifier.Levels.empty()) return 0;
        // The rarity is the index, held to the last level: with three levels, rarity 1 reads
        // Levels[1] and rarity 5 reads Levels[2].
        return engine::ToInt(modifier.Levels[std::min(size_t(Rarity), modifier.Levels.size() - 1)].Value);
    };
    const auto suits_category = [](const CombatModifierInstanceData& modifier) {
        return engine::Contains(modifier.Matches, "Category", &CombatModifierMatchData::ModiferMatchType);
    };
    if (!effect->Modifiers.empty()) value = strength(effect->Modifiers.front());
    const auto affinity = std::ranges::find_if(effect->Modifiers, suits_category);
    if (affinity != effect->Modifiers.end()) affinityValue = strength(*affinity);
}

// ---- Mana stones, consumables and tickets ----

void ContentManaStoneData::OnPreProcess() {
    _Type = engine::ParseEnum(Type, ElementType::All);
}

unsigned ContentManaStoneData::GetManaStonePID(ElementType type) {
    for (const auto& [pid, stone] : ContentLayer::GetTableContents<ContentManaStoneData>())
        if (stone->_Type == type) return pid;
    return 0;
}

ContentConsumableData::ContentConsumableData() : CombatEffect(EffectType::Invalid) {}

void ContentConsumableData::OnPreProcess() {
    // The texts replace their ids in place, so the ids are gone afterwards.
    for (std::string* text : {&InterfaceLabel, &InterfaceDescription, &ActivationTextTop, &ActivationTextBottom})
        Localise(*text);
    CombatEffect = engine::ParseEnum(AssociatedCombatEffect, EffectType::Invalid);
    ActivationSFXEvent = engine::ParseEnum(ActivationSFX, SoundEvent::Invalid);
}

void ContentGachaTicketData::OnPreProcess() {
    _TicketType = ZXObjectType::FromString(TicketType);
}

// ---- Incubators ----

void ContentIncubatorData::OnPreProcess() {
    PurchaseCosts = UtilityMethods::SplitToInts(Costs);
}

int ContentIncubatorData::GetCostValue(int optional) const {
    // Has to precede the clamp, whose upper bound would otherwise be -1, below the lower one.
    if (PurchaseCosts.empty()) return 0;
    // With costs 100, 200 and 300, `optional` 0 gives 100, and 2 or more gives 300.
    return PurchaseCosts[size_t(std::clamp(optional, 0, int(PurchaseCosts.size()) - 1))];
}

}  // namespace game
