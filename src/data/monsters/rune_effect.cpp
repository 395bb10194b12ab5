/*
 * Works out what a rune adds, and puts it into words. GetRuneEffect does the calculation for all
 * the other functions: without a wearer it takes the rune's own figures, with one it adds up the
 * matching modifiers of a combat effect. The two Describe functions first drop a wearer who gains
 * nothing, and so fall back to the general figures and text.
 */
#include "data/monsters/rune_effect.h"

#include <algorithm>

#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace game::UtilityMethods {
namespace {

using Modifier = CombatModifierInstanceData;

bool HasCondition(const Modifier& modifier, std::string_view condition) {
    // Only looks at the type of the match, not at its value.
    return engine::Contains(modifier.Matches, condition, &CombatModifierMatchData::ModiferMatchType);
}

// False for modifiers without an element condition: they are for everyone.
bool IsForOtherElement(const Modifier& modifier, ElementType element) {
    return std::ranges::any_of(modifier.Matches, [element](const CombatModifierMatchData& match) {
        return match.ModiferMatchType == "Element" && match.ModifierMatchValue != engine::EnumName(element);
    });
}

// Levels out of range get the nearest one. The modifier must have at least one level, so callers
// check that first.
const CombatModifierLevelData& At(const Modifier& modifier, int level) {
    return modifier.Levels[size_t(std::clamp(level, 0, int(modifier.Levels.size()) - 1))];
}

// Returns how much the special does without the rune, which adds to this.
float GetOwnStrength(const CombatEffectData& special, const Modifier& addition, int level) {
    const auto own = std::ranges::find_if(special.Modifiers, [&](const Modifier& modifier) {
        return modifier.Type == addition.Type && !HasCondition(modifier, "Rune") && !modifier.Levels.empty() &&
               At(modifier, level).Lifetime == At(addition, level).Lifetime;
    });
    // With 0, the caller skips the addition, as there is nothing to compare it with.
    return own == special.Modifiers.end() ? 0 : At(*own, level).Value;
}

// Returns null if the rune does nothing for the wearer. The text then says what it does for others.
const MonsterData* WearerIfItGains(const ContentRuneData& rune, const MonsterData* wearer) {
    return wearer && DoesAnythingFor(rune, *wearer) ? wearer : nullptr;
}

// "4%"
std::string Write(int value, const RuneEffect& effect) {
    return effect.is_percentage ? Localise("LOC_ITEM_PCT_OFF", value) : engine::ToText(value);
}

}  // namespace

RuneEffect GetRuneEffect(const ContentRuneData& rune, const MonsterData* wearer) {
    RuneEffect effect;
    if (!wearer) {
        rune.GetEffectInfo(effect.value, effect.affinity, effect.is_percentage);
        return effect;
    }
    // Runes that don't act from the start of a fight add to the special: relatively less, the stronger it is.
    const bool is_in_special = !rune.AddEffectAtCombatStart;
    const CombatEffectData* data =
        CombatEffectsDataTable::GetEffectData(is_in_special ? wearer->SpecialCombatEffect : rune._EffectType);
    // Without data the value stays 0, which DoesAnythingFor takes as no effect.
    if (!data) return effect;
    const int special_level = is_in_special ? MonsterUpgradeDataTable::Instance()->GetSpecialStrength(*wearer) : 0;
    float for_all = 0, for_category = 0;
    for (const Modifier& modifier : data->Modifiers) {
        if (modifier.Levels.empty() || IsForOtherElement(modifier, wearer->Element)) continue;
        // The special also has modifiers that work without any rune. They must not count as the
        // rune's share.
        if (is_in_special && !HasCondition(modifier, "Rune")) continue;
        // The addition is given as a percentage of this. If the special does 50 and the rune adds
        // 5, that makes 5 * 100 / 50 = 10%. For other runes, 100 leaves the value as it is.
        const float whole = is_in_special ? GetOwnStrength(*data, modifier, special_level) : 100;
        // Also prevents a division by zero below, where the rune's rarity serves as the level of
        // its modifier.
        if (whole <= 0) continue;
        (HasCondition(modifier, "Category") ? for_category : for_all) +=
            At(modifier, int(rune.Rarity)).Value * 100 / whole;
        effect.is_percentage = is_in_special || modifier.ValueTypeName == "Percentage";
    }
    const bool is_of_category = rune._Affinty == *wearer->Category;
    // With 8 for all and 4 for the category, a wearer of that category gets 12 and another one 8.
    // The affinity is 4 for both.
    effect.value = engine::RoundToInt(for_all + (is_of_category ? for_category : 0));
    effect.affinity = engine::RoundToInt(for_category);
    return effect;
}

// Uses the rounded value, so an effect that rounds to 0 counts as none.
bool DoesAnythingFor(const ContentRuneData& rune, const MonsterData& wearer) {
    return GetRuneEffect(rune, &wearer).value != 0;
}
bool DoesMoreFor(const ContentRuneData& rune, const MonsterData& wearer) {
    return rune._Affinty == *wearer.Category && DoesAnythingFor(rune, wearer);
}

std::string WriteRuneEffect(const ContentRuneData& rune, const MonsterData& wearer) {
    const RuneEffect effect = GetRuneEffect(rune, &wearer);
    return effect.value == 0 ? "" : "+" + Write(effect.value, effect);
}

std::string DescribeRune(const ContentRuneData& rune, const MonsterData* wearer) {
    // From here on, null means the general text, even if the caller gave a wearer.
    wearer = WearerIfItGains(rune, wearer);
    const int value = GetRuneEffect(rune, wearer).value;
    if (wearer) return Localise(std::string(engine::EnumName(rune._Type)) + "_worn", value);
    // The text for this type is chosen by rarity, counted from 1, and doesn't use the value.
    return rune._Type == RuneType::RuneSpecialCharge
               ? LocaliseOr("LOC_RUNE_INFO_CHARGE_" + engine::ToText(int(rune.Rarity) + 1))
               : StringUtil::BuildStringFormat(rune.InterfaceDescription, value);
}

std::string DescribeRuneAffinity(const ContentRuneData& rune, const MonsterData* wearer) {
    wearer = WearerIfItGains(rune, wearer);
    const std::string category = MonsterFactory::GetMonsterCategoryText(rune._Affinty, false);
    const RuneEffect effect = GetRuneEffect(rune, wearer);
    // A wearer who gains something but is of another category gets the general text below, though
    // with the affinity calculated for that wearer.
    if (wearer && DoesMoreFor(rune, *wearer))
        return Localise("LOC_RUNE_AFFINITY_OF_THAT", category, Write(effect.affinity, effect));
    if (rune._Type == RuneType::RuneSpecialCharge)
        return Localise("LOC_RUNE_AFFINITY_DESC_" + engine::ToText(int(rune.Rarity) + 1), category);
    return Localise(effect.is_percentage ? "LOC_RUNE_AFFINITY_DESC_PCT" : "LOC_RUNE_AFFINITY_DESC_NUM", category,
                    effect.affinity);
}

}  // namespace game::UtilityMethods
