// Checks that the game's explanations are true: what they say about elements, numbers and times is compared with the
// tables. If you change a table and a test fails here, make text and table agree again.
#include <regex>
#include <set>

#include "arena/name_region_menu.h"
#include "combat/team/combatant_base.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/combat_effects_data_table.h"
#include "data/records/team_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/shop_utilities.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "game_test.h"
#include "monsters/crafting/crafting_system.h"
#include "notify/push_notification_system.h"

using namespace game;
using enum ElementType;

namespace {

// How texts write a number, by language.
struct Numeral {
    // Compared exactly with the number that a test computes, so only exact values such as 0.5 find
    // their words.
    double number;
    // Alternatives of a regular expression, joined by "|". The German ones also cover inflected
    // forms: "eine?[nrs]?" matches ein, eine, einer and eins.
    const char *english, *german;
};
// Numbers without a row, such as 8 or 10, are recognised in digits only. Add a row when a text
// spells out a new number.
constexpr Numeral kNumerals[] = {
    {0.5, "half", "halb\\w*|hälfte"},
    {1, "one|once", "eine?[nrs]?|genau der"},
    {2, "two|twice|double", "zwei|zweimal|doppelt\\w*"},
    {3, "three", "drei"},
    {4, "four", "vier"},
    {5, "five", "fünf"},
    {6, "six", "sechs"},
    {7, "seven", "sieben"},
    {9, "nine", "neun"},
    {11, "eleven", "elf"},
    {12, "twelve", "zwölf"},
};

// The languages that are checked. Another one needs its own words in Numeral and in ElementsIn,
// which treat everything but English as German.
constexpr Language kLanguages[] = {Language::English, Language::German};

class TrueWordsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
    }

    // Reports a missing text as a failure but returns an empty string, so that the test goes on
    // and can report further texts.
    static std::string Text(const std::string& id, Language language = Language::English) {
        const LocalisationTableEntry* entry = LocalisationManager::Instance()->CachedData.Find(id);
        const std::string* text = entry ? entry->In(language) : nullptr;
        EXPECT_TRUE(text) << "there is no text " << id;
        return text ? *text : "";
    }

    // Whether the text contains the number, in words or in digits.
    static bool Says(const std::string& text, double number, Language language) {
        // Builds one pattern from the digits and, if the table has the number, its words: 2
        // becomes "2|two|twice|double" in English. The pattern must stand between characters that
        // don't belong to a word, or at an end of the text, so 3 isn't found in 13, nor "one" in
        // "stone". Case doesn't matter.
        const auto* numeral = std::ranges::find(kNumerals, number, &Numeral::number);
        std::string pattern = engine::FormatNumber(number, "0.##");
        if (numeral != std::end(kNumerals))
            pattern += std::string("|") + (language == Language::English ? numeral->english : numeral->german);
        return std::regex_search(text, std::regex("(^|[^\\w])(" + pattern + ")([^\\w]|$)", std::regex::icase));
    }
    // Checks a number from the tables in both languages, so a translation that was forgotten after
    // a change fails too. It only asks whether the number occurs somewhere in the text, not what
    // it refers to.
    static void ExpectSays(const std::string& id, double number) {
        for (const Language language : kLanguages)
            EXPECT_TRUE(Says(Text(id, language), number, language))
                << id << " says \"" << Text(id, language) << "\", but it is " << number;
    }

    // Returns the elements that a text names, in the order in which they occur.
    static std::vector<ElementType> ElementsIn(const std::string& id, Language language) {
        // Searches the lower-case text for the names. "Hits earth hard, and fears water." gives
        // Earth, Water. A name counts each time it occurs, also inside a longer word, so rewording
        // a text can change the number of results that the tests expect.
        const bool is_english = language == Language::English;
        const std::pair<ElementType, const char*> names[] = {{Fire, is_english ? "fire" : "feuer"},
                                                             {Water, is_english ? "water" : "wasser"},
                                                             {Earth, is_english ? "earth" : "erde"},
                                                             {Light, is_english ? "light" : "licht"},
                                                             {Dark, is_english ? "dark" : "dunkel"}};
        const std::string text = engine::ToLower(Text(id, language));
        std::vector<ElementType> found;
        // The position is the outer loop, so the result follows the order of the text and not that
        // of the names. The tests read attacker and target from that order.
        for (size_t at = 0; at < text.size(); ++at)
            for (const auto& [element, name] : names)
                if (text.compare(at, std::string_view(name).size(), name) == 0) found.push_back(element);
        return found;
    }
};

}  // namespace

TEST_F(TrueWordsTest, ElementTextsMatchTheDamageTable) {
    // Swaps the arguments, because ElementFactor takes the target first, while the texts name the
    // attacker first.
    const auto factor = [](ElementType attacker, ElementType target) { return ElementFactor(target, attacker); };
    for (const Language language : kLanguages) {
        // "Hits earth hard, and fears water."
        for (const auto& [id, own] : {std::pair("TOOLTIP_ELEMENT_FIRE", Fire),
                                      {"TOOLTIP_ELEMENT_WATER", Water},
                                      {"TOOLTIP_ELEMENT_EARTH", Earth}}) {
            // The first element named is the one that this element hits hard, the second the one
            // it fears. A text that names them the other way round fails, even if both are right.
            const auto others = ElementsIn(id, language);
            // Must stop the test, because the next lines read both entries.
            ASSERT_EQ(others.size(), 2u) << id;
            EXPECT_GT(factor(own, others[0]), 1) << Text(id, language);
            EXPECT_GT(factor(others[1], own), 1) << Text(id, language);
        }
        // Light and dark have to beat each other, so the smaller of the two factors must still be
        // above 1.
        for (const char* id : {"TOOLTIP_ELEMENT_LIGHT", "TOOLTIP_ELEMENT_DARK"}) {
            const auto both = ElementsIn(id, language);
            ASSERT_EQ(both.size(), 2u) << id;
            EXPECT_GT(std::min(factor(both[0], both[1]), factor(both[1], both[0])), 1) << Text(id, language);
        }
        // "Water beats fire, fire beats earth, earth beats water. Light and dark beat each other."
        for (const char* id : {"LOC_HELP_ELEMENTS_WORDS", "HINT_LOADING_1"}) {
            // Eight names make four pairs of winner and loser: water and fire, fire and earth,
            // earth and water, light and dark. The loop takes them two at a time, so a sentence in
            // the passive voice would turn its pair around.
            const auto named = ElementsIn(id, language);
            ASSERT_EQ(named.size(), 8u) << id;
            for (size_t i = 0; i < named.size(); i += 2)
                EXPECT_GT(factor(named[i], named[i + 1]), 1) << Text(id, language);
        }
    }
    // "A hit along the arrow counts double, against it half."
    ExpectSays("LOC_BATTLE_ELEMENTS_NOTE", factor(Fire, Earth));
    // The same pair in the other direction must give the smaller factor that the note also states.
    ExpectSays("LOC_BATTLE_ELEMENTS_NOTE", factor(Earth, Fire));
}

TEST_F(TrueWordsTest, BattleTextsMatchTheTables) {
    // The texts state the share of damage that is left, not the share that is blocked. A
    // percentage of 50 gives 0.5, which may be written as "half".
    const auto part_left = [](float percentage) { return (100 - percentage) / 100; };
    ExpectSays("CLASS_TANK_INFO", part_left(Global::GConfig->BlockAbilityPercentage));
    ExpectSays("TOOLTIP_TANK", part_left(Global::GConfig->BlockAbilityPercentage));

    // Compare what the texts of runes say with what the runes do.
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
        // The ids number the kinds of runes from 1, starting at RuneSpecialCharge. They depend on
        // the order of the RuneType values, so inserting a type there shifts the ids of those
        // after it.
        const std::string kind = engine::ToText(int(rune->_Type) - int(RuneType::RuneSpecialCharge) + 1);
        for (const Language language : kLanguages) {
            EXPECT_NE(Text(rune->Type + "_worn", language), "");
            // Charge runes are left out, because their texts differ by strength and are checked
            // below.
            if (rune->_Type != RuneType::RuneSpecialCharge)
                EXPECT_EQ(Text("LOC_RUNE_INFO_" + kind, language), Text(rune->Type + "_info", language))
                    << "the smithy shows another text than the rune";
        }
        if (rune->_Type != RuneType::RuneSpecialCharge) continue;
        // GetEffectInfo fills these three by reference. Only the two amounts are compared with
        // texts.
        int charge = 0, for_friends = 0;
        bool is_percentage = false;
        rune->GetEffectInfo(charge, for_friends, is_percentage);
        // Rarity counts from 0, but the ids of the texts count from 1.
        const std::string strength = engine::ToText(int(rune->Rarity) + 1);
        ExpectSays("LOC_RUNE_INFO_CHARGE_" + strength, charge);
        ExpectSays("LOC_RUNE_AFFINITY_DESC_" + strength, for_friends);
    }
    ExpectSays("LOC_SMITHY_EMPTY", CraftingSystem::MinCraftCost);
}

// "Up to 6% better" means 6% of the special's first modifier at its lowest level. The second modifier adds this bonus
// for any wearer of the rune, the third one an extra for wearers that the rune suits.
TEST_F(TrueWordsTest, ThunderRunesAddTheStatedPercentage) {
    // Holds the percentages that the text of the rune promises; the specials below hold the
    // amounts that are really added.
    const CombatEffectData* promise = CombatEffectsDataTable::GetEffectData(EffectType::RuneSpecialEffect);
    ASSERT_TRUE(promise);
    for (const EffectType type : {EffectType::SpecialDamageOne, EffectType::SpecialHealAll}) {
        const CombatEffectData* special = CombatEffectsDataTable::GetEffectData(type);
        // The loops below index modifiers 1 and 2, so a special without exactly three modifiers
        // must stop the test.
        ASSERT_TRUE(special && special->Modifiers.size() == 3u);
        // Every bonus is measured against this value. If it is 50 and the promise is 6, the
        // special's own modifier must be 3, since 3 / 50 equals 6 / 100. Changing the base value
        // therefore means changing the bonuses too.
        const float whole = special->Modifiers[0].Levels.front().Value;
        // The promise has no base value, so its modifier i belongs to modifier i + 1 of the
        // special.
        for (size_t i = 0; i < 2; ++i)
            for (size_t strength = 0; strength < 5; ++strength)
                EXPECT_NEAR(special->Modifiers[i + 1].Levels[strength].Value / whole,
                            promise->Modifiers[i].Levels[strength].Value / 100, 0.001)
                    << engine::EnumName(type) << " doesn't match the text of a rune of strength " << strength + 1;
    }
}

// "Charges by 3% each turn" must also be true for specials that need little charge, although charge is rounded down.
TEST_F(TrueWordsTest, SpecialsGainTheStatedCharge) {
    // Checks each level of these effects against every monster, so a new monster with an
    // unsuitable SpecialRequired fails here as well.
    for (const EffectType type : {EffectType::RuneSpecialCharge, EffectType::LeaderAbilityIncreaseMonsterSpecialMeter,
                                  EffectType::LeaderAbilityDecreaseEnemySpecialMeter}) {
        const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(type);
        ASSERT_TRUE(effect);
        for (const CombatModifierInstanceData& modifier : effect->Modifiers)
            for (const CombatModifierLevelData& level : modifier.Levels)
                for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>()) {
                    // Repeats the rounding down and turns the result back into a percentage. With
                    // 3% and a need of 200, the gain is 6, exactly 3%. With a need of 40, 1.2
                    // becomes 1, which is 2.5% and too far from the stated 3%.
                    const float whole = float(monster->SpecialRequired);
                    EXPECT_NEAR(std::floor(level.Value / 100 * whole) / whole * 100, level.Value, 0.25)
                        << monster->MonsterID << " gets another charge than stated from " << engine::EnumName(type);
                }
    }
}

TEST_F(TrueWordsTest, ArenaTextsMatchTheLeagues) {
    const auto& leagues = ContentLayer::GetTableContents<ContentLeagueData>();
    // The title states the number of leagues, so adding a league means rewording it.
    ExpectSays("LOC_ARENA_HELP_TITLE", double(leagues.Size()));
    // "From the Parlour on it takes three teams, and two rounds out of three."
    const auto first = std::ranges::find_if(leagues, [](const auto& row) { return row.second->RoundsInFight > 1; });
    // The row is dereferenced below, so the test can't go on without a league of several rounds.
    ASSERT_NE(first, leagues.end());
    // Cuts off four characters: "The Parlour" becomes "Parlour", which is also found where the
    // text writes the article in lower case. It relies on every such name beginning with "The ".
    std::string name = first->second->InterfaceName.substr(4);  // without its article
    EXPECT_NE(Text("LOC_ARENA_HELP").find(name), std::string::npos) << name;
    ExpectSays("LOC_ARENA_HELP", first->second->RoundsInFight);
    // Each round takes a team of its own, so the text states the creatures needed for all rounds
    // together.
    ExpectSays("LOC_ARENA_ERROR_TEAM_WORDS", first->second->RoundsInFight * kTeamSize);
    // This refusal is part of a dialogue and not of the text table, so it is read from the game's
    // assets.
    const std::string talks = engine::Folder(ASSETS_FOLDER).Read("content/talks/lessons.json").bytes;
    // Takes 400 bytes from the key on, which must reach far enough to include both languages. If
    // the key is renamed, find returns npos and substr throws, so the test fails instead of
    // searching the wrong passage.
    const std::string refusal = talks.substr(talks.find("\"arena_closed\""), 400);
    for (const Language language : kLanguages)
        EXPECT_TRUE(Says(refusal, FeatureController::ArenaUnlockLevel, language)) << refusal;
    ExpectSays("LOC_ARENA_PROFILE_NAME_ERROR", NameRegionMenu::MinNameLength);
    ExpectSays("LOC_ARENA_PROFILE_NAME_ERROR", NameRegionMenu::MaxNameLength);
}

TEST_F(TrueWordsTest, PricesAndTimesInTextsMatchTheTables) {
    const std::pair<BoosterType, const char*> boosters[] = {
        {BoosterType::DoubleManaStoneInBattle, "LOC_BOOSTER_DOUBLEMANASTONEINBATTLE"},
        {BoosterType::GoldFromBattle, "LOC_BOOSTER_GOLDFROMBATTLE"},
        {BoosterType::HalfHatchingTime, "LOC_BOOSTER_HALFHATCHINGTIME"},
        {BoosterType::KeysRefillTime2x, "LOC_BOOSTER_KEYSREFILLTIME2X"}};
    // Several boosters may share a type and thus a text, so all of them need the same EffectValue.
    // Types that aren't in the list above are not checked.
    for (const auto& [pid, booster] : ContentLayer::GetTableContents<ContentBoosterData>())
        for (const auto& [type, words] : boosters)
            for (const char* end : {"_EFFECT", "_DESC"})
                if (booster->Type == type) ExpectSays(words + std::string(end), booster->EffectValue);

    // "Hatch five", "5 for 4"
    for (const auto& [pid, gacha] : ContentLayer::GetTableContents<ContentGachaData>()) {
        // Only rolls that show this text are compared; others may have any price.
        if (gacha->MultiRoll.RollInfo != "LOC_GACHA_FIVE_INFO") continue;
        const auto &one = gacha->StandardRoll, &several = gacha->MultiRoll;
        // The price of the whole roll in units of a single one: 40 against 10 gives 4. The same
        // text must also state the ratio for tickets.
        ExpectSays("LOC_GACHA_FIVE_INFO", several.StandardCost.CostValue / one.StandardCost.CostValue);
        ExpectSays("LOC_GACHA_FIVE_INFO", several.TicketCost.CostValue / one.TicketCost.CostValue);
    }
    ExpectSays("LOC_MARKET_TODAY_TITLE", double(ShopUtilities::GetDailyStoreItems(0).size()));
    // A set, so that each interval is checked once, however many guests share it. The one text has
    // to state all of them: a ReturnsAfter of 28 requires a 4.
    std::set<int> weeks;
    for (const auto& [pid, guest] : ContentLayer::GetTableContents<ContentSeasonalEventData>())
        weeks.insert(guest->ReturnsAfter / 7);
    for (const int each : weeks) ExpectSays("LOC_MONTHEVENT_TIMELEFT", each);
    // Both ends of the permitted hours must appear in the same text.
    ExpectSays("LOC_PN_NIGHT", PushNotificationSystem::MinHour);
    ExpectSays("LOC_PN_NIGHT", PushNotificationSystem::MaxHour);
}

// "Two of fire", "Three boxes to tick", "'Modest' means below 60."
TEST_F(TrueWordsTest, NoticesStateHowManyCreaturesTheyRequire) {
    // The TrackingID of a task is also the id of its text.
    for (const auto& [pid, task] : ContentLayer::GetTableContents<ContentTBChallengeData>())
        ExpectSays(task->TrackingID, task->MonstersRequired);
    const auto& drafts = ContentLayer::GetTableContents<ContentTBDraftData>();
    const auto archive =
        std::ranges::find(drafts, "archive_name", [](const auto& row) { return row.second->TrackingID; });
    // Without this draft there is nothing to compare, and the lines below would dereference the
    // end.
    ASSERT_NE(archive, drafts.end());
    ExpectSays("archive_info", double(archive->second->ChallengePIDS.size()));
    // "MaxTeamRating," has 14 characters, so substr(14) leaves the limit: "MaxTeamRating,60" gives
    // "60". The English letter must contain it in digits. Tasks with other parameters are passed
    // over.
    for (const unsigned pid : archive->second->ChallengePIDS)
        if (const auto* task = ContentLayer::GetDataObject<ContentTBChallengeData>(pid);
            task && task->Parameters.starts_with("MaxTeamRating,"))
            EXPECT_NE(Text("archive_letter").find(task->Parameters.substr(14)), std::string::npos) << task->Parameters;
}
