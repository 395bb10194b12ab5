/*
 * Checks the texts that players read about rewards, monster grades and combat modifiers. The
 * fixture fills the localisation cache with short templates whose placeholders are split by bars,
 * so an expected string shows which argument went into which slot. Each test then adds the
 * catalogue rows or effect tables it needs, calls the description functions and compares whole
 * strings. Catalogue and cache are reached through singletons, so the rows must be in place before
 * the call that reads them.
 */
#include "data/rules/descriptions.h"

#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/object_type.h"
#include "data/rules/rules_test.h"

using namespace game;
using namespace game::UtilityMethods;
using Kind = ZXObjectType;

namespace {

class Descriptions : public RulesTest {
protected:
    Descriptions() {
        // The explicit std::pair in the first entry fixes the element type; the braced entries
        // after it can't be deduced on their own. In the modifier templates {0} is the bullet, {1}
        // the value, {2} the picture of the type, {3} the scope and {4} the duration.
        // MOD_ONHITEFFECT leaves out {2} and takes the nested list as {5}.
        for (const auto& [id, text] : {std::pair("MOD_STANDARD", "{0}|{1}|{2}|{3}|{4}"),
                                       {"MOD_OVERTIME", "each turn {0}|{1}|{2}|{3}|{4}"},
                                       {"MOD_ONHITEFFECT", "{0}|{1}|{3}|{4}: {5}"},
                                       {"LOC_ITEM_PCT_OFF", "{0}%"},
                                       {"TOOLTIP_REWARD_SOFTCURRENCY", "Coins"},
                                       {"TOOLTIP_REWARD_MANASTONE_FIRE", "Hot"},
                                       {"TOOLTIP_REWARD_EGG_SPECIFIC", "One {0}"},
                                       {"warm_egg_short", "warm egg"},
                                       {"TOOLTIP_REWARD_MONSTERTOKEN_SPECIFIC", "Calls {0}"},
                                       {"TOOLTIP_REWARD_RUNE", "A rune"},
                                       {"TOOLTIP_REWARD_RUNE_SPECIFIC", "{0}: {1}"},
                                       {"LOC_RUNE_INFO_CHARGE_3", "half charged"},
                                       {"LOC_BOOSTER_ENDLESSKEYS_DESC", "No keys needed"},
                                       {"LOC_MONTHEVENT_CURRENCY_GEM_INFO", "For summons: {0}"},
                                       {"LOC_DP", "D+"},
                                       {"LOC_S", "S"}})
            LocalisationManager::Instance()->CachedData[id].ENGLISH = text;
    }
};

}  // namespace

// Covers rewards with a fixed text, rewards whose text comes from a catalogue row, and ids without
// a row. Id 9 is never added: a rune then falls back to the general "A rune", while a mana stone
// or consumable gives an empty string.
TEST_F(Descriptions, RewardsHaveTooltips) {
    Add<ContentManaStoneData>(1)._Type = ElementType::Fire;
    auto& egg = Add<ContentSubCurrencyData>(2);
    egg.SubCurrencyType = SubCurrencyType::Egg;
    egg.InterfaceNameShort = "warm_egg_short";
    // A row that exists but isn't an egg, so asking for egg 3 must give an empty text.
    Add<ContentSubCurrencyData>(3).SubCurrencyType = SubCurrencyType::GachaTicket;
    auto& rune = Add<ContentRuneData>(4);
    // "Whistle" has no entry in the cache and comes out as it is, whereas "warm_egg_short" is
    // replaced by "warm egg".
    rune.InterfaceName = "Whistle";
    rune._Type = RuneType::RuneSpecialCharge;
    rune.Rarity = ContentRarity::Rare;
    Add<ContentBoosterData>(5).Type = BoosterType::EndlessKeys;
    Add<ContentConsumableData>(6).InterfaceDescription = "Smells of onions";

    struct Case {
        int kind;
        unsigned id;
        const char* text;
    };
    for (const auto& [kind, id, text] :
         {Case{Kind::SoftCurrency, 0, "Coins"}, Case{Kind::HardCurrency, 0, ""}, Case{Kind::ManaStone, 1, "Hot"},
          Case{Kind::ManaStone, 9, ""}, Case{Kind::Egg, 2, "One warm egg"}, Case{Kind::Egg, 3, ""},
          Case{Kind::Rune, 4, "Whistle: half charged"}, Case{Kind::Rune, 9, "A rune"},
          Case{Kind::Booster, 5, "No keys needed"}, Case{Kind::Consumable, 6, "Smells of onions"},
          Case{Kind::Consumable, 9, ""}, Case{Kind::SeasonalSummon, 0, ""}})
        EXPECT_EQ(GetRewardDescription(kind, id), text) << kind << " " << id;

    AddSpecies(7).InterfaceName = "Whom";
    EXPECT_EQ(ExplainReward(Kind::MonsterToken, 7), "Calls Whom");
    EXPECT_EQ(ExplainReward(Kind::SoftCurrency, 0), "Coins");

    // Without an active event the same reward had an empty text above. Only the start is compared,
    // so the value put into {0} is left open.
    user().SeasonalEventData->ActiveSeasonalEvent = 8;
    EXPECT_TRUE(GetRewardDescription(Kind::SeasonalSummon, 0).starts_with("For summons"));
}

TEST_F(Descriptions, GradesAndThePlayerHaveNames) {
    EXPECT_EQ(GetMonsterGradeLoc(MonsterGrade::D_Plus), "D+");
    EXPECT_EQ(GetMonsterGradeLoc(MonsterGrade::S), "S");
    // Both values lie outside the real grades; joining the two results lets one comparison cover
    // them.
    EXPECT_EQ(GetMonsterGradeLoc(MonsterGrade::MAX) + GetMonsterGradeLoc(MonsterGrade::Unset), "");
    EXPECT_EQ(GetPlayerNameID(Gender::Female), "Jade");
    EXPECT_EQ(GetPlayerNameID(Gender::Male), "Clay");
}

TEST_F(Descriptions, ModifiersAreWrittenWithPictures) {
    using Type = ModifierType;
    constexpr auto Percent = ModifierValueType::Percentage;
    // An inactive line is wrapped in a smaller size and its value loses the colour. Percentages
    // are fractions here: 0.25 is written as 25%, and -0.125 as -12%. A negative value turns the
    // picture from _up to _down, and one without a value, like Stun, has neither ending. Lifetime
    // 0 writes nothing and -1 the infinite sign. The scope appears only with includeScope, and
    // DropCollection stays empty even then.
    const std::pair<ModifierLine, const char*> cases[] = {
        {{.type = Type::Attack, .value = 0.25f, .lifetime = 2, .valueType = Percent, .active = false},
         "<size=40><sprite name=bullet>|25%|<sprite name=attack_up>||2<sprite name=duration></size>"},
        {{.type = Type::Heal, .value = 30, .lifetime = 3},
         "each turn <sprite name=bullet>|<color=#FFD147>30</color>|<sprite name=regen_up>||3<sprite name=duration>"},
        {{.type = Type::PureDamage, .value = -0.125f, .valueType = Percent, .subBulletPoint = true},
         "<sprite name=arrow>|<color=#FFD147>-12%</color>|<sprite name=damage_down>||"},
        {{.type = Type::Stun, .lifetime = -1, .scopeType = ModifierScope::OpposingTeam, .includeScope = true},
         "<sprite name=bullet>||<sprite name=stun>|<sprite name=opposingteam>|<sprite name=duration_infinite>"},
        {{.type = Type::FireBlockChance, .value = 5, .scopeType = ModifierScope::DropCollection, .includeScope = true},
         "<sprite name=bullet>|<color=#FFD147>5</color>|<sprite name=fireblockchance_up>||"},
    };
    for (const auto& [line, text] : cases) EXPECT_EQ(GetModifierString(line), text);
}

TEST_F(Descriptions, OnHitEffectListsItsModifiers) {
    CombatModifierInstanceData poison{
        .Type = "Damage", .ValueType = ModifierValueType::Percentage, .ScopeType = ModifierScope::Opponent};
    // Levels are counted from 0, so level 1 of the line below picks the second entry: value 10 for
    // 2 turns. Unlike the fraction in a ModifierLine, this 10 already means 10%.
    poison.Levels = {{.Value = 1}, {.Value = 10, .Lifetime = 2}};
    CombatEffectsDataTable::Instance()->CombatEffects[EffectType::DoT].Modifiers = {poison};

    ModifierLine line{
        .type = ModifierType::OnHitEffect, .chance = 30, .stringValue = "DoT", .active = false, .level = 1};
    // The chance of 30 takes the value's slot. The nested modifier goes on a new line with an
    // arrow as bullet, and it inherits the inactive look, hence the second size tag inside the
    // first.
    EXPECT_EQ(
        GetModifierString(line),
        "<size=40><sprite name=bullet>|30%||: \r\n  <size=40>each turn <sprite name=arrow>|10%|<sprite name=dot_up>|"
        "<sprite name=opponent>|2<sprite name=duration></size></size>");
    // Only levels 0 and 1 exist, so 2 throws instead of using the last one.
    line.level = 2;
    EXPECT_THROW(GetModifierString(line), std::out_of_range);
    // An unknown effect name gives an empty list. The level is still 2, but there are no levels to
    // look it up in.
    line.stringValue = "Hiccups";
    EXPECT_EQ(GetModifierString(line), "<size=40><sprite name=bullet>|30%||: </size>");
}
