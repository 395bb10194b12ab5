/*
 * Checks records of JSON content and reports what is missing, out of range or unknown, without
 * changing anything. CheckMembers() is the way in: it first runs the checks that concern a record
 * as a whole, then gives its members to CheckMember(). That function unpacks lists and values for
 * groups of players until it reaches a single value, and sends nested records back to
 * CheckMembers(). For a single value, FindRule() picks the rule from kRules by the record's scope
 * and the member's name. Faults go to Report() and checking continues, so one run can show many of
 * them.
 */
#include "rules.h"

#include "content/bundles/bundle_loader.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "content/tables/challenges_data_table.h"
#include "content/types/effect_type.h"
#include "content/types/modifier_type.h"
#include "content/types/object_type.h"
#include "content/types/sound_event.h"
#include "content/types/vocabulary.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/feature_controller.h"
#include "data/rules/stats.h"
#include "engine/base/text.h"
#include "rule_kinds.h"
#include "tutorial/tutorial_data.h"

namespace builder {
namespace {

// These paths are compared with the names of files as they are, so they must match exactly.
// rule_kinds.cpp has a constant of its own for the eggs, which has to change together with this
// one.
constexpr std::string_view kMonsters = "creatures.json", kEggs = "items/eggs_and_tickets.json";

// kRules copies these rules while it is built, so they must stay above it: constants of one file
// are initialised from top to bottom. The longest time is 366 days, which is 31,622,400 seconds.
const Rule kCost = Number(1, 1'000'000), kShare = Number(0, 1), kTime = Number(0, 366 * 24 * 3600.0);

// The first matching key applies: "file.Member" or "$type.Member", where a name means different things; then the
// member's name; then "*" with the last words of the name, the longest first. Numbers without a rule must be from 0 to
// 4294967295.
const std::unordered_map<std::string_view, Rule> kRules = {
    // Amounts. If something is free, its price is left out, and its currency is Free.
    {"*Cost", kCost},
    {"*CostValue", kCost},
    {"*CostAmount", kCost},
    {"Costs", kCost},
    {"*Level", Number(1, 100)},
    {"BattleRatingLevelRollableConditonal.Level", MemberOf<game::BattleRatingLevel>()},
    {"BattleRatingLevelRollableWeightConditonal.Level", MemberOf<game::BattleRatingLevel>()},
    {"*Levels", Number(1, 100)},
    {"EnemyStrength", Number(0.1, 10)},
    {"EnemyHealth", Number(0.1, 10)},
    {"AICollectionLevel", Number(0, 9)},
    {"*XP", Number(0, 1'000'000)},
    {"BaseRequiredXP", Number(1, 1'000'000)},
    {"SpecialRequired", Number(1, 1000)},
    {"*Weight", Number(0, 1'000'000)},
    {"DangerZoneWeight", Anything()},
    {"*Chance", kShare},
    {"FreezeColumnChance", Number(0, 100)},
    {"DropPercentage", kShare},
    {"DropChancePerNode", kShare},
    {"*Split", kShare},
    {"*Divider", Number(0.001, 1'000'000)},
    {"*Multiplier", Number(0, 1000)},
    {"*Time", kTime},
    {"TimeInSeconds", kTime},
    {"Duration", kTime},
    {"shop/subscriptions.json.Duration", Number(24 * 3600, 366 * 24 * 3600.0)},  // it pays by the day
    {"CompletionAmount", Number(1, 1'000'000)},
    {"IncubationTime", Number(1, 366 * 24 * 3600.0)},
    {"TriggerTime", Anything()},
    {"AvailableFrom", Date()},
    {"AvailableUntil", Date("AvailableFrom")},
    {"AvaliableStart", Date()},
    {"AvaliableEnd", Date("AvaliableStart")},
    {"story/tutorials.json.Index", Number(0, 1000)},  // a bit in every player's record

    // The board, as far as the screen has room for it
    {"ColumnCount", Number(3, 9)},
    {"RowCount", Number(4, 12)},
    {"MinItemsSpawned", Number(0, 9)},
    {"MaxItemsSpawned", Number(1, 9)},
    {"InitialMinSpawnRows", Number(0, 12)},
    {"InitialMaxSpawnRows", Number(0, 12)},
    {"MaxSpawnPerColumn", Number(0, 12)},
    {"SquarePatternLength", Number(2, 9)},

    // Members that can be negative
    {"RatingTweak", Anything()},
    {"*Override", Anything()},
    {"VariantParentPID", Anything()},

    // Members of enumerations
    {"ElementType", MemberOf<game::ElementType>()},
    {"CategoryType", MemberOf<game::MonsterCategory>()},
    {"Affinty", MemberOf<game::MonsterCategory>()},
    {"Profile", MemberOf<game::MonsterClass>()},
    {"MonsterGrade", MemberOf<game::MonsterGrade>()},
    {"Grade", MemberOf<game::MonsterGrade>()},
    {"RarityString", MemberOf<game::ContentRarity>()},
    {"items/tokens.json.Rarity", MemberOf<game::ContentRarity>()},
    {"items/runes.json.Type", MemberOf<game::RuneType>()},
    {"items/mana_stones.json.Type", MemberOf<game::ElementType>()},
    {"SpecialID", MemberOf<game::EffectType>()},
    {"AbilityID", MemberOf<game::EffectType>()},
    {"AssociatedCombatEffect", MemberOf<game::EffectType>()},
    {"EffectName", MemberOf<game::EffectType>()},
    {"combat/modifiers.json.TypeName", MemberOf<game::ModifierType>()},
    {"StackTypeName", MemberOf<game::ModifierStackType>()},
    {"PhaseName", MemberOf<game::ModifierLifetimePhase>()},
    {"*SoundFX", MemberOf<game::SoundEvent>()},
    {"*SoundFXNegative", MemberOf<game::SoundEvent>()},
    {"LeagueCategory", MemberOf<game::LeagueCategory>()},
    {"FallbackLeagueCategory", MemberOf<game::LeagueCategory>()},
    {"FeatureRequired", MemberOf<game::Feature>()},
    {"drafts/drafts.json.DraftType", MemberOf<game::DraftType>()},
    {"drafts/drafts.json.Difficulty", MemberOf<game::DraftDifficulty>()},
    {"drafts/drafts.json.Day", MemberOf<game::DayOfWeek>()},
    {"Stat", MemberOf<game::StatType>()},
    {"shop/first_purchases.json.Condition", MemberOf<game::PAUConversionCondition>()},
    {"shop/first_purchases.json.Operator", MemberOf<game::ConditionalOperator>()},
    {"LoadType", MemberOf<game::AssetBundleLoadType>()},
    {"ActivationSFX", MemberOf<game::SoundEvent>()},
    {"AmbientBG", MemberOf<game::SoundEvent>()},
    {"MusicBG", MemberOf<game::SoundEvent>()},
    {"BattleMusic", MemberOf<game::SoundEvent>()},
    {"PurchaseCostType", KindOfReward()},
    {"PromotionCostType", KindOfReward()},
    {"RemovalCostType", KindOfReward()},
    {"shop/faction_packs.json.ObjectType", KindOfGoods()},
    {"challenge_type", MemberOf<game::ChallengeType>()},
    {"AmbientRandomSounds", MemberOf<game::SoundEvent>()},
    {"Region", MemberOf<game::Region>()},
    {"Avatar", MemberOf<game::Avatar>()},
    {"TeamA", Rivals()},
    {"TeamB", Rivals()},
    {"TeamC", Rivals()},

    // Lessons
    {"TriggerTypeString", MemberOf<game::TutorialTriggerType>()},
    {"TriggerParameter", Moment()},
    {"InputAllowedObjectName", Touchable()},
    {"ConditionRequired", MemberOf<game::TutorialCondition>()},
    {"CompletionTypeString", MemberOf<game::TutorialCompletionType>()},
    {"CompletionParameter", Moment()},

    // Texts of the game
    {"InterfaceName", TextId()},
    {"InterfaceDescription", TextId()},
    {"InterfaceLabel", TextId()},
    {"InterfaceNameShort", TextId()},
    {"AdditionalLocations", TextId()},
    {"ActivationTextTop", TextId()},
    {"ActivationTextBottom", TextId()},
    {"Tooltip", TextId()},
    {"LeagueName", TextId()},
    {"NodeName", TextId()},
    {"Loc", TextId()},
    {"DescriptionLoc", TextId()},
    {"letters.json.Sender", TextId()},
    {"letters.json.Words", TextId()},
    {"AdditionalInfo", TextId()},
    {"Letter", TextId()},
    {"Writer", TextId()},
    {"EventName", TextId()},
    {"EventTitle", TextId()},
    {"EventDescription", TextId()},
    {"EventEndsIn", TextId()},
    {"News", TextId()},
    {"EventChallengeLocked", TextId()},
    {"EventLastChanceDescription", TextId()},
    {"EventLastChanceDescriptionNone", TextId()},
    {"ChallengeTitle", TextId()},
    {"events/challenges.json.Description", TextId()},
    {"prefix_id", TextId()},
    {"suffix_id", TextId()},
    {"TitleLoc", TextId()},
    {"RollLabel", TextId()},
    {"RollInfo", TextId()},
    {"InterfaceSubtitle", TextId()},
    {"PromoDescription", TextId()},

    // Pictures and colours
    {"*ImageName", Picture()},
    {"characters.json.InterfaceImageName", Anything()},  // unused: characters are shown by their templates
    {"IconID", Picture("common_currency_atlas")},
    {"texts_in_pictures.json.English", Picture("monster_thumbnails_atlas")},
    {"texts_in_pictures.json.German", Picture("monster_thumbnails_atlas")},
    {"Color", Color()},
    {"letters.json.Face", Body()},
    {"factions.json.Leader", Speaker()},
    {"drafts/challenges.json.Parameters", Criteria()},
    {"player/achievements.json.Parameters", Details()},
    {"player/achievements.json.Prerequisites", Details()},
    {"drafts/drafts.json.Prerequisites", RowOf("drafts/drafts.json")},
    {"MonstersRequired", Number(1, 3)},
    {"Body", BodyInWords()},

    // Templates, scenes and bundles
    {"ChestPrefab", Template()},
    {"RewardChest", Template()},
    {"PopupPrefab", Template()},
    {"config/client.json.Prefab", Template()},
    {"characters.json.PrefabResourcePath", Template()},
    {"WorldMapResourcePath", Template()},
    {"CombatBGAssetName", Template()},
    {"EventBackground", Template()},
    {"NavIcon", Template()},
    {"*ApplicationFX", Template()},
    {"HubSceneName", Scene()},
    {"HubBundleName", Bundle()},
    {"ImageBundleName", Bundle()},
    {"bundles_ahead.json.Bundles", Bundle()},

    // Loot, and what falls onto boards
    {"FirstTimeRewards", LootTable()},
    {"SecondaryRewards", LootTable()},
    {"CommonRewards", LootTable()},
    {"SummonTableID", LootTable()},
    {"RollTableName", LootTable()},
    {"ObjectType", KindOfEntry()},
    {"ObjectID", ItemOfEntry()},
    {"RollCount", Number(1, 1000)},
    {"TableReferenceRollableObject.Value", LootTable()},
    {"MainSpawnTableName", BlockTable()},
    {"board/blocks.json.ObjectID", Block()},
    {"*BlockIncrement", Number(1, 1000)},
    {"SpawnTable", FixedBlocks()},
    {"SpawnTableOverrideInternal", FixedBlocks()},
    {"FriendlingTable", FriendlingTable()},
    {"Rewards", Rewards()},
    {"Reward", ContainerOfReward()},
    {"PushNotificationReward", Rewards()},
    {"config/client.json.Days", MonthsRewards()},

    // Rows of other tables, by their numbers
    {"letters.json.AfterBattle", MainBattle()},
    {"BattleCompleteConditional.Node", MainBattle()},
    {"CollectionConfigs", RowOf("board/boards.json")},
    {"ChallengePIDS_STR", RowOf("drafts/challenges.json")},
    {"MonsterTokens", RowOf(kMonsters)},
    {"SeasonalMonster", RowOf(kMonsters)},
    {"ChallengeMonster", RowOf(kMonsters)},
    {"PromoMonsterPID", RowOf(kMonsters)},
    {"LinkedGachas", RowOf("shop/hatcheries.json")},
    {"OpposingFaction", RowOf("factions.json")},
    {"EggPID", RowOf(kEggs)},
    {"GachaTicketPID", RowOf(kEggs)},
    {"MonsterRollableObject.PID", RowOf(kMonsters)},
    {"MonsterTokenRollableObject.PID", RowOf(kMonsters)},
    {"_ContentPIDs", RowOf("items/mana_stones.json")},
    {"ConsumableRollableObject._PID", RowOf("items/consumables.json")},
    {"ConsumableRangeRollableObject._PID", RowOf("items/consumables.json")},
    {"ManaStoneRangeRollableObject._PID", RowOf("items/mana_stones.json")},
    {"RuneRangeRollableObject._PID", RowOf("items/runes.json")},
    {"ManaStoneRollableObject._PID", RowOf("items/mana_stones.json")},
    {"RuneRollableObject._PID", RowOf("items/runes.json")},
    {"BoosterRollableObject._PID", RowOf("items/boosters.json")},
    {"IncubatorRollableObject._PID", RowOf("items/incubators.json")},
};

// A record that has the member `of` also needs `member`. Otherwise it would be useless, or incomplete on the screen.
struct Need {
    // Compared with the whole path of the file, and not with the $type of a record.
    std::string_view file;
    // With "PID" as `of`, the need applies to whole rows of the file, while nested records without
    // a PID are left alone.
    const char *of, *member;
};
// One file can have several entries, and all that match are checked. Where a file mixes different
// things, `of` picks the right ones: in the file of eggs and tickets, only a record with an
// IncubationTime needs a Reward.
constexpr Need kNeeds[] = {{"creatures.json", "PID", "SpecialID"},
                           {"creatures.json", "PID", "ElementType"},
                           {"creatures.json", "PID", "RarityString"},
                           {"board/boards.json", "PID", "ColumnCount"},
                           {"board/boards.json", "PID", "RowCount"},
                           {kEggs, "IncubationTime", "Reward"},
                           {"quests.json", "QuestType", "CompletionAmount"},
                           {"player/achievements.json", "Stat", "Threshold"},
                           {"arena/trophy_road.json", "Rewards", "TrophiesRequired"},
                           // Without these, a screen would show something incomplete
                           {kEggs, "SubCurrencyType", "IconID"},
                           {"factions.json", "OpposingFaction", "Leader"},
                           {"events/seasons.json", "EventName", "SeasonalMonster"},
                           {"events/challenges.json", "EventName", "ChallengeMonster"},
                           {"drafts/drafts.json", "DraftType", "BackgroundImageName"},
                           {"drafts/drafts.json", "DraftType", "InterfaceImageName"},
                           {"shop/hatcheries.json", "StandardRoll", "BackgroundImageName"},
                           {"shop/banners.json", "PromoDescription", "PromoMonsterPID"},
                           {"shop/packs.json", "RewardType", "Reward"},
                           {"shop/packs.json", "ItemsInPack", "PurchaseCostType"},
                           {"shop/faction_packs.json", "PurchaseCostValue", "ObjectType"}};

// Members whose values must add up to 1.
struct Shares {
    std::string_view file;
    // The first of these also gives the place that a report shows, since the fault belongs to all
    // of them together.
    std::vector<const char*> members;
};
// For example, 0.3, 0.5 and 0.2 are accepted, while 0.3, 0.5 and 0.1 are reported because they add
// up to 0.9.
const Shares kShares[] = {{"creatures.json", {"AtkSplit", "HealthSplit", "AbilitySplit"}}};

// Lists that need a value for each grade, or for each rarity.
struct Count {
    // Matched by the name alone, in whichever file or nested record it turns up, so another list
    // with this name would need the same length.
    std::string_view member;
    size_t count;
    std::string_view of;
};
constexpr size_t kGrades = size_t(game::MonsterGrade::MAX), kRarities = 5;
constexpr Count kCounts[] = {
    {"ConvertRepGradeModifiers", kGrades, "grade"},    {"ConvertRepRarityModifiers", kRarities, "rarity"},
    {"EggRepRarityModifiers", kRarities, "rarity"},    {"ReputationToTokenModifiers", kRarities, "rarity"},
    {"DonationMinimumsByRarity", kRarities, "rarity"}, {"XPRarityFactors", kRarities, "rarity"},
};

// Tries the most exact name first. For "BackgroundImageName" in drafts/drafts.json there is no
// entry with the file and none with the bare name, so the endings follow: "*BackgroundImageName"
// fails, and "*ImageName" is found at i = 10. In characters.json, "InterfaceImageName" has an
// entry with the file, which wins over that ending. The result points into kRules, which is
// constant, so it stays valid; it is null if nothing matches.
const Rule* FindRule(const std::string& scope, std::string_view key) {
    const auto find = [](const std::string& name) {
        const auto found = kRules.find(name);
        return found == kRules.end() ? nullptr : &found->second;
    };
    if (const Rule* rule = find(scope + "." + std::string(key))) return rule;
    if (const Rule* rule = find(std::string(key))) return rule;
    // Endings start at capital letters only, so "*Time" fits "IdleTime" but not "Sometime". Going
    // from left to right tries the longest ending first. The start of the name counts whatever its
    // case is, so "*Level" also fits a member that is just called "Level".
    for (size_t i = 0; i < key.size(); ++i)
        if (i == 0 || (key[i] >= 'A' && key[i] <= 'Z'))
            if (const Rule* rule = find("*" + std::string(key.substr(i)))) return rule;
    return nullptr;
}

// Calls itself until a single value is left. The scope and the key stay those of the outer member
// on the way down, so the values inside a list or a group get the rule of the member that holds
// them. The order of the branches matters: values for groups and lists with numbers as keys are
// objects too, and must be recognised before the branch for ordinary nested records.
void CheckMember(const std::string& scope, std::string_view key, const Member& member) {
    const Json& value = member.value;
    // Null counts as left out. Where a member must not be left out, CheckNeeds() or another check
    // of the whole record has to say so.
    if (value.is_null()) return;
    if (value.is_array()) {
        for (const Json& item : value) {
            // Adds the item's ID to the place that reports show.
            const std::string id = item.is_object() ? item.value("ID", "") : "";
            // An item with the ID "first" in the list "Steps" is reported as "Steps[first]". Items
            // without an ID share the place of the list.
            const std::string place = id.empty() ? member.place : member.place + "[" + id + "]";
            // The record stays the one that has the list, so that a rule such as
            // ContainerOfReward() still finds RewardType beside it.
            CheckMember(scope, key, {item, member.record, member.file, place, member.names});
        }
    } else if (value.is_object() && value.contains("Base")) {  // a value that differs between groups of players
        // For example, {"Base": 5, "Overrides": [{"Value": 8}]} is checked as 5 and then as 8,
        // both by the rule of this member.
        CheckMember(scope, key, {value["Base"], value, member.file, member.place, member.names});
        // Without "Overrides" there are no groups to check. A group without a "Value" gives null,
        // which passes.
        const Json groups = value.value("Overrides", Json::array());
        for (const Json& group : groups)
            CheckMember(scope, key, {group.value("Value", Json()), group, member.file, member.place, member.names});
    } else if (value.is_object() && !value.empty() && engine::ParseNumber<int>(value.begin().key())) {
        // The keys are numbers, so these are items of a list.
        for (const auto& [number, item] : value.items())
            CheckMember(scope, key, {item, value, member.file, member.place + "." + number, member.names});
    } else if (value.is_object()) {
        // A nested record gets the checks of a whole record as well, and a new scope: its own
        // $type, or else the file. The key that led to it no longer matters.
        CheckMembers(value, member.file, member.place, member.names);
    } else if (const Rule* rule = FindRule(scope, key)) {
        (*rule)(member);
    } else {
        // The upper end is the largest unsigned number of 32 bits. Texts and booleans without a
        // rule pass, so a misspelt name of a member isn't noticed here unless its value is a
        // number outside this range.
        static const Rule in_general = Number(0, 4294967295);
        if (value.is_number()) in_general(member);
    }
}

// An empty text counts as missing, just like an absent member. The test with contains() has to
// come before the access, because reading an absent key of a constant Json is undefined behaviour.
void CheckNeeds(const Json& record, const std::string& file, const std::string& place) {
    for (const Need& need : kNeeds)
        if (need.file == file && record.contains(need.of) &&
            (!record.contains(need.member) || record[need.member] == ""))
            Report(file, place + "." + need.member, "this is missing");
}

// Reports what is sold without a price, or for a film that wouldn't be shown: players would get it for nothing, as often
// as they like.
void CheckPrices(const Json& record, const std::string& file, const std::string& place) {
    using Kind = game::ZXObjectType;
    // Both members count as true if they are absent, so a record is checked unless it says that it
    // can't be bought.
    if (!record.value("AvailableShop", true) || !record.value("Purchasable", true)) return;
    for (const auto& [key, type] : record.items()) {
        if (!key.ends_with("CostType")) continue;
        // The currency can be written as a name or as its number; both lead to the same comparison
        // below.
        const int64_t currency = type.is_string() ? Kind::FromString(type.get<std::string>()) : type.get<int64_t>();
        // This reports the film but doesn't end the check of the record, as its other currencies
        // still need their prices.
        if (currency == Kind::Ad && record.value("$type", "") != "DailyStoreItemRollableMetaData")
            Report(file, place + "." + key, "players would get this without a film. Only today's offers can cost one");
        // None of these needs a price here. An unknown name gives Invalid, which is left to the
        // rule KindOfReward() that kRules has for the types of costs.
        if (currency == Kind::Free || currency == Kind::Ad || currency == Kind::Invalid) continue;
        const bool is_incubator = file == "items/incubators.json";  // has a list of prices: each purchase costs more
        // Cuts off "Type" and adds "Value": "PurchaseCostType" leads to "PurchaseCostValue".
        const std::string price = is_incubator ? "Costs" : key.substr(0, key.size() - 4) + "Value";
        // Only the presence of the price matters here. That it is at least 1 is ensured by kCost,
        // which kRules assigns to "Costs" and to names that end in "CostValue".
        if (!record.contains(price))
            Report(file, place + "." + price, "this is missing. Only things with the currency Free need no price");
    }
}

// Checks members such as "1,1,1", which have a number for each column.
void CheckColumns(const Json& board, const std::string& file, const std::string& place) {
    // Without its own ColumnCount a board has nothing to compare with; CheckNeeds() reports that
    // for boards with a PID.
    if (file != "board/boards.json" || !board.contains("ColumnCount")) return;
    for (const auto& [key, value] : board.items()) {
        // Counts the parts between commas: "1,1,1" gives 3, which is reported if the board has 7
        // columns. A single value gives 1 and passes below, whatever the number of columns. Since
        // the name of the member isn't looked at, a text with commas that means something else
        // can't be put into a board without an exception here.
        const size_t count = value.is_string() ? engine::Split(value.get<std::string>(), ',').size() : 1;
        if (count > 1 && board["ColumnCount"] != count)
            Report(file, place + "." + key,
                   "expected a number for each of the " + board["ColumnCount"].dump() + " columns, found " +
                       std::to_string(count));
    }
}

void CheckShares(const Json& record, const std::string& file, const std::string& place) {
    for (const Shares& shares : kShares) {
        // The PID marks a whole row, so nested records of the same file, which don't have the
        // shares, aren't reported.
        if (shares.file != file || !record.contains("PID")) continue;
        double sum = 0;
        // An absent share counts as 0, so leaving one out is noticed only if the others don't add
        // up to 1 by themselves.
        for (const char* member : shares.members) sum += record.value(member, 0.0);
        // Fractions such as 0.1 have no exact binary form, so a sum that is right on paper can
        // differ from 1 by a tiny amount. A comparison without this tolerance would report correct
        // records.
        if (std::abs(sum - 1) > 0.0001)
            Report(file, place + "." + shares.members.front(),
                   engine::Join(shares.members, ", ") + " must add up to 1, not " + engine::ToText(float(sum)));
    }
}

// Checks that "MinDrop" is no more than "MaxDrop", "QuantityMin" no more than "QuantityMax", and so on.
void CheckOrder(const Json& record, const std::string& file, const std::string& place) {
    for (const auto& [key, value] : record.items()) {
        // Looks for the first "Min" with a capital letter, anywhere in the name, so
        // "InitialMinSpawnRows" is paired with "InitialMaxSpawnRows".
        const size_t at = key.find("Min");
        if (at == key.npos || !value.is_number()) continue;
        // Works on a copy, as the key belongs to the record. If "Min" is only part of another
        // word, the new name isn't in the record and nothing is compared.
        const std::string most = std::string(key).replace(at, 3, "Max");
        // Both must be numbers, because Json would otherwise compare by type. Equal values are
        // accepted, which gives a range with a single value.
        if (record.contains(most) && record[most].is_number() && value > record[most])
            Report(file, place + "." + key,
                   value.dump() + " is more than " + most + ", which is " + record[most].dump());
    }
}

// Without the condition that it negates, a "NotConditional" would always hold.
void CheckNegation(const Json& condition, const std::string& file, const std::string& place) {
    // An absent Target and one that is null are treated alike, as value() turns the first into the
    // second.
    if (condition.value("$type", "") == "NotConditional" && condition.value("Target", Json()).is_null())
        Report(file, place + ".Target", "this is missing");
}

}  // namespace

// Called from outside for a record and by CheckMember() for nested ones. The place grows with the
// depth, for example "Rolls.Reward", and is empty for a record that has no name of its own to
// show.
void CheckMembers(const Json& value, const std::string& file, const std::string& place, const Names& names) {
    // The checks below read members by name, and value() throws on anything that isn't an object.
    if (!value.is_object()) return;
    // The $type takes the place of the file, so in a record that has one, an entry of kRules such
    // as "items/runes.json.Type" isn't found; it needs an entry with the $type. The checks of the
    // whole record below still go by the file.
    const std::string scope = value.value("$type", file);
    // These six only read the record and report, so their order affects nothing but the order of
    // the reports.
    CheckNeeds(value, file, place);
    CheckPrices(value, file, place);
    CheckColumns(value, file, place);
    CheckShares(value, file, place);
    CheckOrder(value, file, place);
    CheckNegation(value, file, place);
    for (const auto& [key, member] : value.items()) {
        const std::string here = place.empty() ? key : place + "." + key;
        // The size of a single number is 1 and that of null is 0, so these are reported as well if
        // they stand in place of the list. The values themselves are checked by CheckMember()
        // below.
        for (const Count& count : kCounts)
            if (count.member == key && member.size() != count.count)
                Report(file, here,
                       "expected " + std::to_string(count.count) + " values, one for each " + std::string(count.of) +
                           ", found " + std::to_string(member.size()));
        // Passes the whole record along with the member, because some rules depend on its
        // neighbours: Date() compares with an earlier date, and ItemOfEntry() needs the
        // ObjectType.
        CheckMember(scope, key, {member, value, file, here, names});
    }
}

}  // namespace builder
