// What content records calculate from the texts in their files.
#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/object_type.h"
#include "data/records/record_test.h"

using namespace game;

namespace {

class ContentRecordsTest : public RecordTest {
protected:
    // Loads the rows into a table, and returns its first record.
    template <class T>
    static const T& Load(const std::string& rows) {
        auto& table = ContentLayer::Instance()->AddTable<T>();
        table.PopulateTableInternal(R"({"DataList":[)" + rows + "]}", "test");
        // Returns the table's own record, not a copy, so a test sees what later calls calculate in
        // it.
        return *table.ContentData.At(0).second;
    }
    static void AddText(const std::string& id, const std::string& text) {
        LocalisationManager::Instance()->CachedData[id] = {.ENGLISH = text, .ID = id};
    }
};

}  // namespace

TEST_F(ContentRecordsTest, NameIsLocalisedAndItsIdIsKept) {
    AddText("egg_name", "Warm egg");
    const auto& egg =
        Load<ContentSubCurrencyData>(R"({"PID":5,"InterfaceName":"egg_name"},{"PID":6,"InterfaceName":"x"})");
    EXPECT_EQ(egg.InterfaceName, "Warm egg");
    // The text replaces the key in InterfaceName, so the key survives only in TrackingID.
    EXPECT_EQ(egg.TrackingID, "egg_name");
    // There is no text for "x", so the key itself is shown.
    EXPECT_EQ(ContentLayer::GetDataObject(6)->InterfaceName, "x");
}

TEST_F(ContentRecordsTest, RecordIsAvailableBetweenItsTwoDates) {
    // A date without a zone is read in the local zone, while one with a Z is UTC. 01:00 in Berlin
    // is 00:00 UTC in January, so the pack is on offer for just ten seconds.
    const engine::TimeZoneOverride zone("Europe/Berlin");
    const auto& pack = Load<ContentFreemiumData>(
        R"({"PID":1,"AvailableFrom":"2024-01-02 01:00","AvailableUntil":"2024-01-02T00:00:10Z"},{"PID":2,"AvailableFrom":"soon"})");
    const double start = engine::DateTime::From(2024, 1, 2).TotalSeconds();  // 01:00 in Berlin
    // Both ends are excluded: the pack is unavailable at second 0 and at second 10. The remaining
    // time is counted to the end date even before the start, which gives 10 at second 0.
    for (const auto& [seconds, available] : {std::pair(0, false), {1, true}, {9, true}, {10, false}}) {
        SetTime(start + seconds);
        EXPECT_EQ(pack.Available(), available) << seconds;
        EXPECT_EQ(pack.TimeRemaining(), 10 - seconds);
    }
    // "soon" can't be read as a date, and the record is then not restricted at all.
    EXPECT_TRUE(ContentLayer::GetDataObject(2)->Available());
}

TEST_F(ContentRecordsTest, ChallengeAndEventUseTheSameTimeZone) {
    const engine::TimeZoneOverride zone("Europe/Berlin");
    const auto& event = Load<ContentChallengeEventData>(
        R"({"PID":1,"AvailableFrom":"2024-01-02 01:00","Challenges":[
            {"PID":1,"AvailableFrom":"2024-01-02 01:00"},{"PID":2,"OpensOnDay":3},{"PID":3,"AvailableFrom":"soon"}]})");
    EXPECT_EQ(event.Challenges[0].AvailableBegin, event._AvailableBegin);
    // Days are counted from 1, so day 3 begins two days, or 172800 seconds, after the start of the
    // event.
    EXPECT_EQ(event.Challenges[1].AvailableBegin, event._AvailableBegin + 2 * 86400);
    // An unreadable date gives 0 here and not the start of the event.
    EXPECT_EQ(event.Challenges[2].AvailableBegin, 0);
}

TEST_F(ContentRecordsTest, APromotionReplacesThePrice) {
    const auto& pack = Load<ContentFreemiumData>(
        R"({"PID":1,"PurchaseCostType":"HardCurrency","PurchaseCostValue":30,
            "PromotionCostType":"SoftCurrency","PromotionCostValue":20},
           {"PID":2,"PromotionActive":true,"PromotionCostType":"SoftCurrency","PromotionCostValue":20})");
    // The first pack has a promotion price but no PromotionActive, so its usual price of 30 holds.
    // The second has the flag and costs 20.
    EXPECT_EQ(pack.GetCostType(), ZXObjectType::HardCurrency);
    EXPECT_EQ(pack.GetCostValue(7), 30);
    EXPECT_EQ(ContentLayer::GetDataObject(2)->GetCostType(), ZXObjectType::SoftCurrency);
    EXPECT_EQ(ContentLayer::GetDataObject(2)->GetCostValue(7), 20);
}

TEST_F(ContentRecordsTest, CreatureWithoutABundleIsLoadedFromThePackage) {
    const auto& monster = Load<ContentMonsterData>(
        R"({"PID":1,"PrefabResourcePath":"mizzle","InfoScale":0,"ElementType":"Water","Profile":"Tank","MonsterGrade":"C_Plus"},
           {"PID":2,"PrefabResourcePath":"mizzle","AssetBundleName":"creatures","ElementType":"water"})");
    // Only a creature without an AssetBundleName gets the folder in front of its path. The second
    // one names a bundle and keeps "mizzle" as it is.
    EXPECT_EQ(monster.PrefabResourcePath, "Prefabs/Monsters/mizzle");
    // A scale of 0 is replaced by 1.
    EXPECT_EQ(monster.InfoScale, 1);
    EXPECT_EQ(monster.Element, ElementType::Water);
    EXPECT_EQ(monster.Class, MonsterClass::Tank);
    EXPECT_EQ(monster.BaseGrade, MonsterGrade::C_Plus);
    const auto* other = ContentLayer::GetDataObject<ContentMonsterData>(2);
    EXPECT_EQ(other->PrefabResourcePath, "mizzle");
    // Names of elements must match in case: "water" isn't "Water", so the element is None.
    EXPECT_EQ(other->Element, ElementType::None);
}

TEST_F(ContentRecordsTest, CreatureListsThePlacesWhereItIsFound) {
    AddText("A1_C2", "Low Marsh");
    AddText("COL_BONUS_CAVERN", "{0} (bonus)");
    AddText("well", "Old Well");
    Load<ContentGachaData>(R"({"PID":70,"InterfaceName":"well"})");
    Load<ContentTBDraftData>(R"({"PID":80,"InterfaceName":"the miller's 1st draft"})");
    const auto& monster = Load<ContentMonsterData>(R"({"PID":1,"AdditionalLocations":"well"})");
    // ProcessLocationString calculates LocationString anew from ObtainedFrom and
    // AdditionalLocations. Both fields can be changed through a const record.
    const auto found = [&](const std::string& places) {
        monster.ObtainedFrom = places;
        monster.ProcessLocationString();
        return monster.LocationString;
    };
    // Additional locations come first, and they are listed even if ObtainedFrom is empty.
    EXPECT_EQ(found(""), "Old Well");
    // The text is read as pairs of a kind and a number, and the "|" at the end does no harm.
    // Cavern 2 takes its name from the text "A1_C2". Gacha 70 is "Old Well", which is listed
    // already, so both mentions are dropped. The draft's name gets a capital after each space and
    // also after a digit, hence "1St".
    EXPECT_EQ(found("Cavern|2|Gacha|70|Gacha|70|Draft|80|"), "Old Well, Low Marsh, The Miller's 1St Draft");
    // There is no gacha 71, and "x" is no number, so both pairs are skipped. The bonus cavern puts
    // "Low Marsh" in the place of {0}.
    EXPECT_EQ(found("Gacha|71|Cavern|x|CavernBonus|2"), "Old Well, Low Marsh (bonus)");
    EXPECT_EQ(found("Cavern|2|Gacha"), "Old Well, Low Marsh (bonus)");  // not a list of pairs: the previous text stays
}

TEST_F(ContentRecordsTest, EachAdditionalIncubatorCostsMore) {
    // Parts that are no number are dropped, so "10|x||25" leaves the prices 10 and 25. An index
    // below the list gives the first price, and one beyond it the last.
    const auto& incubator = Load<ContentIncubatorData>(R"({"PID":1,"Costs":"10|x||25"})");
    for (const auto& [which, price] : {std::pair(-1, 10), {0, 10}, {1, 25}, {9, 25}})
        EXPECT_EQ(incubator.GetCostValue(which), price);
}

TEST_F(ContentRecordsTest, BundleItemsAreListedInItemsOrElseInRewards) {
    Load<ContentRuneData>(R"({"PID":3})");
    Load<ContentFreemiumData>(R"({"PID":4})");
    const auto pids = [](unsigned bundle) {
        std::vector<unsigned> numbers;
        // BundleItems holds pointers to records of different tables, here a rune and a pack, so
        // only their PIDs are compared.
        for (const auto* item : ContentLayer::GetDataObject<ContentBundleData>(bundle)->BundleItems)
            numbers.push_back(item->PID);
        return numbers;
    };
    // PID_STR replaces the PID if it is a number, which allows 4000000000, more than a signed int
    // can hold. With "-" the PID stays 6.
    Load<ContentBundleData>(
        R"({"PID":5,"PID_STR":"4000000000","Items":"4\n3|99","Rewards":{"RewardType":2,"Reward":"3"}},
           {"PID":6,"PID_STR":"-","Rewards":{"RewardType":2,"Reward":"3"}},
           {"PID":7,"Rewards":{"RewardType":0,"Reward":"3"}})");
    // Items can be separated by a line break or by "|", and they keep their order. 99 has no
    // record and is left out. As Items isn't empty, the reward isn't added.
    EXPECT_EQ(pids(4000000000), (std::vector<unsigned>{4, 3}));
    EXPECT_EQ(pids(6), std::vector<unsigned>{3});
    // The reward names rune 3, but with RewardType 0 it isn't taken as an item.
    EXPECT_TRUE(pids(7).empty());
}

TEST_F(ContentRecordsTest, EnumsAndLimitsAreCalculatedFromTheStoredFields) {
    // Without an associated record the field holds the largest 32-bit unsigned number, and not 0.
    EXPECT_EQ(Load<ContentCharacterData>(R"({"PID":1})")._AssociatedPID, 4294967295);
    // Equal limits would leave no range, so the upper one becomes the largest int.
    EXPECT_EQ(Load<ContentLeagueData>(R"({"MinTrophies":2000,"MaxTrophies":2000})").MaxTrophies, 2147483647);
    EXPECT_EQ(Load<ContentTokensData>(R"({"Rarity":"Rare"})").RarityEnum, ContentRarity::Rare);
    EXPECT_EQ(Load<ContentGachaTicketData>(R"({"TicketType":"GachaTicket"})")._TicketType, ZXObjectType::GachaTicket);

    Load<ContentRuneData>(
        R"({"PID":3,"Type":"Health","RarityString":"Rare"},{"PID":4,"Type":"Health","RarityString":"Rare"})");
    // Runes 3 and 4 both fit, and the first is returned. If none fits, the result is 0.
    EXPECT_EQ(ContentRuneData::GetRunePID(RuneType::Health, ContentRarity::Rare), 3);
    EXPECT_EQ(ContentRuneData::GetRunePID(RuneType::Power, ContentRarity::Rare), 0);
}

TEST_F(ContentRecordsTest, RuneStrengthDependsOnItsRarity) {
    // A rune's rarity selects the level of its effect. The fractions show that values are cut off
    // and not rounded: 1.9 becomes 1, and 2.9 becomes 2.
    CombatModifierInstanceData plain{.ValueTypeName = "Number", .Levels = {{.Value = 1.9f}, {.Value = 2.9f}}};
    CombatModifierInstanceData suited{
        .ValueTypeName = "Percentage", .Matches = {{"Element"}, {"Category"}}, .Levels = {{.Value = 30}}};
    CombatEffectsDataTable::Instance()->CombatEffects[EffectType::RuneHealingSpawn].Modifiers = {plain, suited};
    CombatEffectsDataTable::Instance()->CombatEffects[EffectType::RuneSpecialCharge].Modifiers = {plain};
    Load<ContentRuneData>(R"({"PID":1,"EffectName":"RuneHealingSpawn"},
        {"PID":2,"EffectName":"RuneSpecialCharge","RarityString":"Mythical"},{"PID":3})");

    // Rune 1 has no rarity and uses the first level, with 30 from the modifier that has Matches.
    // Rune 2 is Mythical and gets the second level, the last there is. Rune 3 has no effect, which
    // gives zeros but still counts as a percentage.
    const std::tuple<unsigned, int, int, bool> cases[] = {{1, 1, 30, true}, {2, 2, 0, false}, {3, 0, 0, true}};
    for (const auto& [pid, value, for_category, percentage] : cases) {
        // These starting values differ from the results for rune 3, so the check fails if
        // GetEffectInfo returns without setting them.
        int strength = -1, affinity = -1;
        bool is_percentage = false;
        ContentLayer::GetDataObject<ContentRuneData>(pid)->GetEffectInfo(strength, affinity, is_percentage);
        EXPECT_EQ(std::tuple(strength, affinity, is_percentage), std::tuple(value, for_category, percentage)) << pid;
    }
}

TEST_F(ContentRecordsTest, ChallengeRequiresOneToThreeCreatures) {
    const auto& first = Load<ContentTBChallengeData>(
        R"({"PID":1,"MonstersRequired":0,"Parameters":"Element,Fire,2\nRarity,4\nClass"},{"PID":2,"MonstersRequired":7})");
    // The number is kept between 1 and 3: 0 becomes 1, and 7 becomes 3.
    EXPECT_EQ(first.MonstersRequired, 1);
    EXPECT_EQ(ContentLayer::GetDataObject<ContentTBChallengeData>(2)->MonstersRequired, 3);

    // The third part of "Element,Fire,2" is the threshold. "Class" has no value and is dropped, so
    // three lines give two parameters.
    Stats::ParamBase fire = Stats::Element(ElementType::Fire);
    fire.ParamThreshold = 2;
    EXPECT_EQ(first._Parameters, (std::vector<Stats::ParamBase>{fire, Stats::Rarity(4)}));
    first._Parameters.clear();
    // Builds the list from the text again. It was emptied first, so two entries can only come from
    // this call.
    first.ResetParams();
    EXPECT_EQ(first._Parameters.size(), 2);
}

TEST_F(ContentRecordsTest, ASummonIsCheaperOnceTheSeasonIsOver) {
    const auto& season = Load<ContentSeasonalEventData>(
        R"({"PID":1,"AvailableUntil":"2024-01-02T00:00:00Z","SummonCost":100,"SeasonEndCostDiscont":30})");
    const double end = engine::DateTime::From(2024, 1, 2).TotalSeconds();
    SetTime(end - 1);
    EXPECT_EQ(season.EvaluatedSummonCost(), 100);
    // The lower price, 30 off 100, applies from the very second in AvailableUntil.
    SetTime(end);
    EXPECT_EQ(season.EvaluatedSummonCost(), 70);
}

// Quests have a table of their own now, but records of this kind can still be read.
TEST_F(ContentRecordsTest, QuestOfTheOlderKindCanBeRead) {
    AddText("hatch", "Hatch {0} eggs");
    const auto& quest = Load<ContentQuestData>(
        R"({"PID":7,"InterfaceDescription":"hatch","Type":"Weekly","Threshold":1200,"Parameters":"Level|5","Rewards":"SoftCurrency,50"})");
    // The threshold takes the place of {0} as plain digits, without a separator for thousands.
    EXPECT_EQ(quest.InterfaceDescription, "Hatch 1200 eggs");
    EXPECT_EQ(quest._QuestType, QuestGroupType::Weekly);
    // The row names no statistic, so the type is Invalid and not some valid default.
    EXPECT_EQ(quest._StatType, StatType::Invalid);
    ASSERT_EQ(quest._Parameters.size(), 1u);
    EXPECT_EQ(quest._Parameters[0].Value, 5);
    const std::vector<RewardData> rewards = quest._Rewards();
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_EQ(rewards[0].Quantity, 50);
    // The source of a reward is made from "Quest_" and the PID.
    EXPECT_EQ(rewards[0].TrackingSourceData, "Quest_7");
}

TEST_F(ContentRecordsTest, SeasonOfTheHousesLastsAMonth) {
    // One hour before the end of the year, so 3600 seconds remain, and the next season belongs to
    // 2025.
    SetTime((engine::DateTime::From(2024, 12, 31, 23, 0)).TotalSeconds());
    EXPECT_EQ(ContentFactionData::GetCurrentSeasonID(), "2024December");
    EXPECT_EQ(ContentFactionData::GetPreviousSeasonID(), "2024November");
    EXPECT_EQ(ContentFactionData::GetNextSeasonID(), "2025January");
    EXPECT_EQ(ContentFactionData::GetSeasonTimeRemaining(), 3600);
    EXPECT_EQ(ContentFactionData::GetSeasonStartTime("2024March"), engine::DateTime::From(2024, 3, 1));
    // An unknown month counts as January of the given year. Without any month, as in "2024", the
    // result is an empty date.
    EXPECT_EQ(ContentFactionData::GetSeasonStartTime("2024Marsh"), engine::DateTime::From(2024, 1, 1));
    EXPECT_EQ(ContentFactionData::GetSeasonStartTime("2024"), engine::DateTime());
}
