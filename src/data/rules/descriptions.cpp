/*
 * Builds the localised texts for rewards and for combat modifiers. A reward starts as a type and a
 * PID; a switch picks the helper that looks up the catalogue record and fills a localised form. A
 * modifier starts as a ModifierLine, often filled by GetModifierLine(), and is rendered with
 * sprites or as a sentence. Both renderings share Repeats() and SignOf(), so they agree on what
 * acts over time and on its direction. On-hit effects make the rendering recursive, because their
 * line contains the lines of the modifiers they cause.
 */
#include "data/rules/descriptions.h"

#include <cmath>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/object_type.h"
#include "core/text/string_util.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/records/user_currency_data.h"
#include "data/rules/lookup.h"
#include "data/rules/shop_rules.h"
#include "engine/base/number.h"

namespace game::UtilityMethods {
namespace {

using Kind = ZXObjectType;
using StringUtil::BuildStringFormat;

// ---- Rewards ----

const ContentSubCurrencyData* SubCurrency(unsigned pid) {
    return ContentLayer::GetDataObject<ContentSubCurrencyData>(pid);
}

std::string OfConsumable(unsigned pid) {
    const auto* consumable = ContentLayer::GetDataObject<ContentConsumableData>(pid);
    return consumable ? consumable->InterfaceDescription : "";
}

std::string OfManaStone(unsigned pid) {
    const auto* stone = ContentLayer::GetDataObject<ContentManaStoneData>(pid);
    return stone ? LocaliseOr("TOOLTIP_REWARD_MANASTONE_" + engine::ToUpper(engine::EnumName(stone->_Type))) : "";
}

std::string OfRune(unsigned pid) {
    const auto* rune = ContentLayer::GetDataObject<ContentRuneData>(pid);
    // Unlike an unknown consumable or mana stone, which gives empty text, an unknown rune still
    // gets the general text about runes.
    if (!rune) return LocaliseOr("TOOLTIP_REWARD_RUNE");
    return BuildStringFormat(LocaliseOr("TOOLTIP_REWARD_RUNE_SPECIFIC"), rune->InterfaceName, DescribeRune(*rune),
                             DescribeRuneAffinity(*rune));
}

std::string OfSeasonalCurrency(int kind) {
    // These currencies take their look from the running event, so without one (PID 0) there is
    // nothing to describe.
    const unsigned event_pid = ActiveSeasonalEvent();
    if (event_pid == 0) return {};
    const bool summon = kind == Kind::SeasonalSummon;
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(event_pid);
    // An event can be active although the catalogue has no record for it; the name is then
    // requested with icon 0.
    const int icon = !event ? 0 : summon ? event->SummonCurrencyIcon : event->BoostCurrencyIcon;
    return BuildStringFormat(
        LocaliseOr(summon ? "LOC_MONTHEVENT_CURRENCY_GEM_INFO" : "LOC_MONTHEVENT_CURRENCY_STONE_INFO"),
        CurrencyIconTable::Instance()->GetCurrencyName(kind, 1, unsigned(icon)));
}

// ---- Modifiers ----

std::string Sprite(const std::string& name) {
    return "<sprite name=" + name + ">";
}

// Percentage and HealthMax values are taken as fractions: 0.25 goes into the percent form as 25.
// Zero gives empty text, so modifiers without an amount show no number.
std::string ValueText(const ModifierLine& line) {
    if (line.value == 0) return {};
    const bool is_part =
        line.valueType == ModifierValueType::Percentage || line.valueType == ModifierValueType::HealthMax;
    return is_part ? BuildStringFormat(LocaliseOr("LOC_ITEM_PCT_OFF"), engine::RoundToInt(line.value * 100))
                   : engine::ToText(line.value);
}

// One line for each modifier of the effect that a hit can cause.
std::string SubLines(const ModifierLine& line) {
    // The effect is given by its enum name. A name that can't be parsed becomes Invalid, and an
    // effect without data adds no lines.
    const CombatEffectData* effect =
        CombatEffectsDataTable::GetEffectData(engine::ParseEnum(line.stringValue, EffectType::Invalid));
    if (!effect) return {};
    std::string lines;
    for (const CombatModifierInstanceData& modifier : effect->Modifiers) {
        // GetModifierLine() doesn't set the level of its result, so an on-hit modifier nested in
        // this effect expands its own effect at level 0. Effects must not lead back to themselves,
        // or this recursion would not end.
        ModifierLine sub_line = GetModifierLine(modifier, size_t(line.level));
        // Nested lines take over the state of their parent, so the whole block is either coloured
        // or shrunk.
        sub_line.active = line.active;
        sub_line.subBulletPoint = true;
        lines += "\r\n  " + GetModifierString(sub_line);
    }
    return lines;
}

bool IsDamage(ModifierType type) {
    return type == ModifierType::Damage || type == ModifierType::PureDamage || type == ModifierType::AttackBasedDamage;
}

// Any lifetime other than 0 counts, including -1 for the whole battle. Other types don't repeat,
// however long they last.
bool Repeats(ModifierType type, int lifetime) {
    return (IsDamage(type) || type == ModifierType::Heal) && lifetime != 0;
}

// The result serves as a sprite name and, in upper case, as the end of an ICON_DESC_ id, so
// sprites and texts must both follow this scheme. Damage of -50 over 3 turns gives "dot_down", a
// single heal of 20 gives "heal_up", and a value of 0 gets no ending.
std::string SignOf(ModifierType type, float value, int lifetime) {
    std::string name = engine::ToLower(engine::EnumName(type));
    if (IsDamage(type)) name = lifetime < 1 ? "damage" : "dot";
    if (type == ModifierType::Heal) name = lifetime < 1 ? "heal" : "regen";
    return name + (value < 0 ? "_down" : value > 0 ? "_up" : "");
}

}  // namespace

std::string GetRewardDescription(int rewardType, unsigned objectId) {
    switch (rewardType) {
        case Kind::Consumable:
            return OfConsumable(objectId);
        case Kind::ManaStone:
            return OfManaStone(objectId);
        case Kind::Rune:
            return OfRune(objectId);
        case Kind::Chest:
            return LocaliseOr("TOOLTIP_CHEST");
        case Kind::SeasonalSummon:
        case Kind::SeasonalBoost:
            return OfSeasonalCurrency(rewardType);
        case Kind::Booster:
            return LocaliseOr("LOC_BOOSTER_" + engine::ToUpper(engine::EnumName(GetBoosterType(objectId))) + "_DESC");
        case Kind::Egg:
            return GetEggTooltip(objectId);
        case Kind::NewGachaTicket:
            return GetGachaTicketTooltip(objectId);
        default:
            // Types without a case of their own need just a text whose id ends in their name.
            return LocaliseOr("TOOLTIP_REWARD_" + engine::ToUpper(Kind::ToString(rewardType)));
    }
}

std::string ExplainReward(int rewardType, unsigned objectId) {
    if (rewardType != Kind::MonsterToken) return GetRewardDescription(rewardType, objectId);
    // An id that isn't a known species leaves the name empty, which makes
    // GetMonsterTokenDescription() describe the token by its rarity instead.
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(objectId);
    return GetMonsterTokenDescription(species ? species->InterfaceName : "",
                                      int(UserCurrencyData::GetWCTokenRarity(objectId)));
}

std::string GetMonsterTokenDescription(const std::string& interfaceName, int rarity) {
    if (!interfaceName.empty())
        return BuildStringFormat(LocaliseOr("TOOLTIP_REWARD_MONSTERTOKEN_SPECIFIC"), interfaceName);
    // The text is requested for a number one higher than the rarity passed in: 2 asks for 3.
    return BuildStringFormat(LocaliseOr("TOOLTIP_REWARD_MONSTERTOKEN_RARITY"),
                             MonsterFactory::GetMonsterRarityText(rarity + 1));
}

std::string GetEggTooltip(unsigned eggPID) {
    const ContentSubCurrencyData* egg = SubCurrency(eggPID);
    // Eggs share their table with other sub-currencies such as gacha tickets, so finding a record
    // isn't enough; its type must match too.
    if (!egg || egg->SubCurrencyType != SubCurrencyType::Egg) return {};
    return BuildStringFormat(LocaliseOr("TOOLTIP_REWARD_EGG_SPECIFIC"), LocaliseOr(egg->InterfaceNameShort));
}

std::string GetGachaTicketTooltip(unsigned subCurrencyPID) {
    const ContentSubCurrencyData* ticket = SubCurrency(subCurrencyPID);
    return ticket ? LocaliseOr(ticket->gachaTicketData.Tooltip) : "";
}

engine::Sprite GetSubCurrencyIcon(unsigned subCurrencyPID) {
    const ContentSubCurrencyData* item = SubCurrency(subCurrencyPID);
    return item ? CurrencyIconTable::GetCurrencyIconByName(item->IconID) : engine::Sprite();
}

std::string GetSubCurrencyName(unsigned subCurrencyPID) {
    const ContentSubCurrencyData* item = SubCurrency(subCurrencyPID);
    return item ? item->TrackingID : "";
}

std::string GetMonsterGradeLoc(MonsterGrade grade) {
    // MAX marks the end of the enum and is not a grade, so it is excluded along with everything
    // below D.
    if (grade < MonsterGrade::D || grade >= MonsterGrade::MAX) return {};
    // Text ids shorten the ending of the enum name: A_Plus would become LOC_AP.
    return LocaliseOr("LOC_" + engine::Replace(engine::EnumName(grade), "_Plus", "P"));
}

std::string GetPlayerName(Gender gender) {
    // Every gender except Female gets the male name, even Invalid. Callers that must not name an
    // undecided player have to test for Invalid first, as the [player] placeholder does.
    return LocaliseOr(gender == Gender::Female ? "NAME_PROTAG_FEMALE" : "NAME_PROTAG_MALE");
}

std::string GetPlayerNameID(Gender gender) {
    return gender == Gender::Female ? "Jade" : "Clay";
}

ModifierLine GetModifierLine(const CombatModifierInstanceData& modifier, size_t level) {
    // The level is an index into Levels; at() throws if there is no such entry.
    const CombatModifierLevelData& data = modifier.Levels.at(level);
    // Just Percentage values are divided here: 25 in the content becomes 0.25, which ValueText()
    // turns back into 25. All other value types pass through unchanged.
    return {.type = engine::ParseEnum(modifier.Type, ModifierType::Invalid),
            .value = modifier.ValueType == ModifierValueType::Percentage ? data.Value / 100 : data.Value,
            .lifetime = data.Lifetime,
            .chance = data.ApplicationChance,
            .stringValue = data.StringValue,
            .valueType = modifier.ValueType,
            .scopeType = modifier.ScopeType,
            .includeScope = true};
}

std::string GetModifierString(const ModifierLine& line) {
    // Empty text stays empty, so a modifier without an amount leaves no stray colour tags in its
    // line.
    const auto coloured = [&](const std::string& text) {
        return line.active && !text.empty() ? "<color=#FFD147>" + text + "</color>" : text;
    };
    const std::string form = GetDesciptionStringID(line.type, line.lifetime);
    const std::string bullet = Sprite(line.subBulletPoint ? "arrow" : "bullet");
    const std::string scope = line.includeScope ? GetScopeSpriteSpring(line.scopeType) : "";
    const std::string lifetime = GetLifetimSpriteString(line.lifetime);

    std::string text;
    if (line.type == ModifierType::OnHitEffect) {
        // The chance is already in percent, so it goes into the form without the factor of 100
        // that ValueText() applies.
        const std::string chance = BuildStringFormat(LocaliseOr("LOC_ITEM_PCT_OFF"), line.chance);
        // The empty argument stands where other modifiers have their sprite. It keeps scope and
        // lifetime at the same positions in both calls, with the nested lines added as a sixth
        // argument.
        text = BuildStringFormat(form, bullet, coloured(chance), "", scope, lifetime, SubLines(line));
    } else {
        text = BuildStringFormat(form, bullet, coloured(ValueText(line)),
                                 GetModSpriteString(line.type, line.value, line.lifetime), scope, lifetime);
    }
    return line.active ? text : "<size=40>" + text + "</size>";
}

std::string GetModifierSentence(const ModifierLine& line) {
    const bool is_on_hit = line.type == ModifierType::OnHitEffect;
    // The text id combines the type with the scope, or with the effect's name for on-hit effects.
    // Heal with scope None looks for SKILL_HEAL_NONE.
    const std::string about = is_on_hit ? line.stringValue : std::string(engine::EnumName(line.scopeType));
    const std::string form =
        LocaliseOr("SKILL_" + engine::ToUpper(engine::EnumName(line.type)) + "_" + engine::ToUpper(about));
    // Without a sentence for this combination, the description of the icon stands in, which
    // carries neither amount nor duration.
    if (form.empty())
        return LocaliseOr("ICON_DESC_" + engine::ToUpper(SignOf(line.type, line.value, line.lifetime))) + ".";
    ModifierLine amount = line;  // gets no minus sign, because the words already say "less"
    // On-hit effects state their chance instead of a value: 30 becomes 0.3 and, as a Percentage,
    // is shown as 30 again.
    amount.value = is_on_hit ? float(line.chance) / 100 : std::abs(line.value);
    if (is_on_hit) amount.valueType = ModifierValueType::Percentage;
    const bool repeats = Repeats(line.type, line.lifetime);
    std::string time;
    // The time stays empty for a lifetime of 0, and also for a negative one if the modifier
    // doesn't repeat. A positive lifetime is worded differently for repeating modifiers, since
    // their amount applies each turn.
    if (line.lifetime > 0) time = LocaliseForm(repeats ? "SKILL_TIME_EACH" : "SKILL_TIME", line.lifetime);
    if (line.lifetime < 0 && repeats) time = LocaliseOr("SKILL_TIME_ALWAYS");
    return BuildStringFormat(form, ValueText(amount), BuildStringFormat(time, line.lifetime));
}

std::string GetDesciptionStringID(ModifierType type, int lifetime) {
    // Returns the localised form itself, not its id. On-hit effects need their own form because
    // they pass the nested lines as an extra argument.
    if (type == ModifierType::OnHitEffect) return LocaliseOr("MOD_ONHITEFFECT");
    return LocaliseOr(Repeats(type, lifetime) ? "MOD_OVERTIME" : "MOD_STANDARD");
}

std::string GetModSpriteString(ModifierType type, float value, int lifeTime) {
    return type == ModifierType::OnHitEffect ? "" : Sprite(SignOf(type, value, lifeTime));
}

std::string GetScopeSpriteSpring(ModifierScope scopeType) {
    // These two scopes get no sprite; the others use their enum name in lower case, so a new scope
    // needs a sprite of that name.
    const bool shown = scopeType != ModifierScope::None && scopeType != ModifierScope::DropCollection;
    return shown ? Sprite(engine::ToLower(engine::EnumName(scopeType))) : "";
}

std::string GetLifetimSpriteString(int lifetime) {
    if (lifetime == 0) return {};
    // A lifetime of 3 gives the digit followed by the duration sprite, while -1 has a sprite of
    // its own and no number.
    return lifetime == -1 ? Sprite("duration_infinite") : engine::ToText(lifetime) + Sprite("duration");
}

}  // namespace game::UtilityMethods
