/*
 * Walks down the JSON of a record and reports texts and numbers that name something that doesn't
 * exist. CheckWords goes over the members of a value and hands them to CheckValue, which takes
 * arrays item by item, sends objects back to CheckWords, and leaves the rest to CheckRow or
 * CheckText. What a member must name is decided by its key, which Find looks up in constant tables
 * of rules; a member without a rule passes unchecked. The functions here keep no state: what
 * exists comes in with Names, and findings go out through Report.
 */
#include "words.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "content/bundles/bundle_loader.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/items.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/util/object_type.h"
#include "data/vocabulary.h"
#include "engine/base/text.h"
#include "meta/stats.h"
#include "ui/feature_controller.h"
#include "ui/sound_event.h"

namespace builder {
namespace {

// The rules are found by the member's name. Where that means different things, the file or the "$type" stands before
// it.
template <class Rule>
using Rules = std::unordered_map<std::string_view, Rule>;

// Returns null if there is no rule. The narrower rule wins: "Type" in items/runes.json finds
// "items/runes.json.Type", while "Type" in a file without such an entry finds nothing, as there is
// no plain "Type".
template <class Rule>
const Rule* Find(const Rules<Rule>& rules, const std::string& scope, const std::string& key) {
    // The tables are keyed by views of literals, so the joined text may be a temporary: it is
    // needed only until the search ends.
    auto found = rules.find(scope + "." + key);
    if (found == rules.end()) found = rules.find(key);
    return found == rules.end() ? nullptr : &found->second;
}

// ---- Members of enumerations, and kinds of rewards ----

using Words = std::vector<std::string_view>;

// Gives each enumeration a plain function of the same signature, so that kWords can hold pointers
// to them beside ObjectKinds.
template <class E>
Words MembersOf() {
    return engine::EnumOf<E>().Names();
}
Words ObjectKinds() {
    // Counts from 1, so kind 0 is never offered. The loop ends with NewGachaTicket: a kind with a
    // higher number would be missing from the choices until this limit is raised.
    Words kinds;
    for (int kind = 1; kind <= game::ZXObjectType::NewGachaTicket; ++kind) {
        const std::string_view name = game::ZXObjectType::ToString(kind);
        if (game::ZXObjectType::FromString(name) == kind) kinds.push_back(name);  // not those that have retired
    }
    return kinds;
}

// Holds functions instead of finished lists, so a list is made when a text is checked against it,
// not while the program's constants are being set up.
const Rules<Words (*)()> kWords = {
    {"ElementType", MembersOf<game::ElementType>},
    {"CategoryType", MembersOf<game::MonsterCategory>},
    {"Affinty", MembersOf<game::MonsterCategory>},
    {"Profile", MembersOf<game::MonsterClass>},
    {"MonsterGrade", MembersOf<game::MonsterGrade>},
    {"RarityString", MembersOf<game::ContentRarity>},
    {"items/tokens.json.Rarity", MembersOf<game::ContentRarity>},
    {"items/runes.json.Type", MembersOf<game::RuneType>},
    {"items/mana_stones.json.Type", MembersOf<game::ElementType>},
    {"SpecialID", MembersOf<game::EffectType>},
    {"AbilityID", MembersOf<game::EffectType>},
    {"AssociatedCombatEffect", MembersOf<game::EffectType>},
    {"EffectName", MembersOf<game::EffectType>},
    {"LeagueCategory", MembersOf<game::LeagueCategory>},
    {"FallbackLeagueCategory", MembersOf<game::LeagueCategory>},
    {"FeatureRequired", MembersOf<game::Feature>},
    {"Stat", MembersOf<game::StatType>},
    {"shop/first_purchases.json.Condition", MembersOf<game::PAUConversionCondition>},
    {"shop/first_purchases.json.Operator", MembersOf<game::ConditionalOperator>},
    {"LoadType", MembersOf<game::AssetBundleLoadType>},
    {"PurchaseCostType", ObjectKinds},
    {"PromotionCostType", ObjectKinds},
    {"RemovalCostType", ObjectKinds},
    {"shop/faction_packs.json.ObjectType", ObjectKinds},
    {"ActivationSFX", MembersOf<game::SoundEvent>},
    {"AmbientBG", MembersOf<game::SoundEvent>},
    {"MusicBG", MembersOf<game::SoundEvent>},
    {"BattleMusic", MembersOf<game::SoundEvent>},
};

// The text must match a member exactly, including capitals. The choices are added to the message
// if there are at most 40; longer lists would bury the fault itself.
void CheckChoice(const Words& words, const std::string& choice, const std::string& file, const std::string& place) {
    if (std::ranges::find(words, choice) != words.end()) return;
    const bool is_short = words.size() <= 40;
    Report(file, place,
           "there is no \"" + choice + "\" to choose here" + (is_short ? ", only " + engine::Join(words, ", ") : ""));
}

// ---- Texts, loot tables and the like ----

struct Named {
    // Points to one of the sets in Names, not to a set of a certain object, so the rules can be
    // constants although the names arrive later as a parameter.
    std::unordered_set<std::string> Names::*known;
    std::string_view what;
};
constexpr Named kText = {&Names::texts, "text"}, kLoot = {&Names::loot, "loot table"},
                kBlocks = {&Names::blocks, "table of blocks"};

// "Value" is too common a key to stand alone, so it has a rule only within objects whose "$type"
// is TableReferenceRollableObject.
const Rules<Named> kNames = {
    {"InterfaceName", kText},
    {"InterfaceDescription", kText},
    {"InterfaceLabel", kText},
    {"InterfaceNameShort", kText},
    {"AdditionalLocations", kText},
    {"ActivationTextTop", kText},
    {"ActivationTextBottom", kText},
    {"Tooltip", kText},
    {"LeagueName", kText},
    {"NodeName", kText},
    {"Loc", kText},
    {"DescriptionLoc", kText},
    {"prefix_id", kText},
    {"suffix_id", kText},
    {"FirstTimeRewards", kLoot},
    {"SecondaryRewards", kLoot},
    {"CommonRewards", kLoot},
    {"SummonTableID", kLoot},
    {"TableReferenceRollableObject.Value", kLoot},
    {"MainSpawnTableName", kBlocks},
};

// In which atlas a picture is looked for when it doesn't say so.
const Rules<std::string_view> kPictures = {
    {"InterfaceImageName", ""}, {"BackgroundImageName", ""}, {"IconID", "common_currency_atlas/"}};

void CheckName(const Named& named, const std::string& name, const std::string& file, const std::string& place,
               const Names& names) {
    if (!(names.*named.known).contains(name))
        Report(file, place, "there is no " + std::string(named.what) + " \"" + name + "\"");
}

void CheckPicture(const std::string& picture, const std::string& file, const std::string& place, const Names& names) {
    // Without a slash, rfind returns npos, and adding 1 wraps it to 0. Otherwise this is the
    // length of the atlas name with its slash: 22 for "common_currency_atlas/" and whatever
    // follows. That matches the form in which Names lists an atlas, so a picture is reported only
    // if its atlas is listed and the picture isn't.
    const size_t slash = picture.rfind('/') + 1;
    if (slash == 0 || !names.pictures.contains(picture.substr(0, slash))) return;  // it comes with the game itself
    if (!names.pictures.contains(picture)) Report(file, place, "there is no picture \"" + picture + "\"");
}

// ---- Rows of other tables, by their numbers ----

constexpr std::string_view kCreatures = "creatures.json", kEggs = "items/eggs_and_tickets.json";

// The values are names of tables as HasRow takes them. "PID" and "_PID" are different keys here,
// and their table depends on the "$type" of the object around them.
const Rules<std::string_view> kRows = {
    {"CollectionConfigs", "board/boards.json"},
    {"MonsterTokens", kCreatures},
    {"SeasonalMonster", kCreatures},
    {"ChallengeMonster", kCreatures},
    {"PromoMonsterPID", kCreatures},
    {"LinkedGachas", "shop/hatcheries.json"},
    {"OpposingFaction", "factions.json"},
    {"EggPID", kEggs},
    {"GachaTicketPID", kEggs},
    {"MonsterRollableObject.PID", kCreatures},
    {"ConsumableRollableObject._PID", "items/consumables.json"},
    {"ManaStoneRollableObject._PID", "items/mana_stones.json"},
    {"RuneRollableObject._PID", "items/runes.json"},
    {"BoosterRollableObject._PID", "items/boosters.json"},
    {"IncubatorRollableObject._PID", "items/incubators.json"},
};

void CheckRow(std::string_view table, std::string_view number, const std::string& file, const std::string& place,
              const Names& names) {
    // Text that isn't a number becomes -1, which counts on no table having a row with that number.
    // The message then shows the text itself, unless ThingWith has something to say about the
    // number.
    const int64_t pid = engine::ParseNumber<int64_t>(number).value_or(-1);
    if (names.rows.HasRow(table, pid)) return;
    const std::string found = names.rows.ThingWith(pid);
    Report(file, place,
           "expected a row of " + std::string(table) + ", found " + (found.empty() ? std::string(number) : found));
}

// ---- Rewards: "SoftCurrency,100|Egg,1,601096407" ----

struct Item {
    // Counted from 0, where 0 is the kind. In "Egg,1,601096407" the row's number is at 2, after
    // the amount; a Monster or an Incubator has it at 1, directly after the kind.
    size_t place;  // of its number, between the commas
    std::string_view table;
};
const std::unordered_map<int, Item> kItems = {
    {game::ZXObjectType::Consumable, {2, "items/consumables.json"}},
    {game::ZXObjectType::ManaStone, {2, "items/mana_stones.json"}},
    {game::ZXObjectType::Rune, {2, "items/runes.json"}},
    {game::ZXObjectType::Booster, {2, "items/boosters.json"}},
    {game::ZXObjectType::Egg, {2, kEggs}},
    {game::ZXObjectType::NewGachaTicket, {2, kEggs}},
    {game::ZXObjectType::Monster, {1, kCreatures}},
    {game::ZXObjectType::Incubator, {1, "items/incubators.json"}},
};

void CheckRewards(const std::string& rewards, const std::string& file, const std::string& place, const Names& names) {
    // Rewards may stand on lines of their own as well as between bars. Empty ones are dropped, so
    // a line break at the end does no harm and parts[0] below always has something in it.
    for (const std::string& reward : engine::Split(engine::Replace(rewards, "\n", "|"), '|', engine::Empty::Drop)) {
        const std::vector<std::string> parts = engine::Split(reward, ',');
        const int kind = game::ZXObjectType::FromString(engine::Trim(parts[0]));
        const auto item = kItems.find(kind);
        // Kinds without a row, such as SoftCurrency, need just the kind and an amount, so their
        // last part is 1.
        const size_t last = item == kItems.end() ? 1 : item->second.place;
        // "Egg,1" has two parts but needs a third at 2, so it is incomplete. The size is tested
        // first, as parts[1] may not exist.
        const bool complete = parts.size() > last && engine::ParseNumber<unsigned>(engine::Trim(parts[1]));
        if (kind == game::ZXObjectType::Invalid || !complete) {
            Report(file, place, "\"" + reward + "\" is no reward, as \"Key,2\" and \"Egg,1,@warm_egg\" are");
        } else if (item != kItems.end()) {
            // Reached only when the reward is complete, so parts[last] exists.
            CheckRow(item->second.table, engine::Trim(parts[last]), file, place, names);
        }
    }
}

// ---- All of them ----

void CheckText(const std::string& scope, const std::string& key, const std::string& text, const std::string& file,
               const std::string& place, const Names& names) {
    // An empty text names nothing, so it is no mistake, even where a choice from an enumeration is
    // expected.
    if (text.empty()) return;
    if (const auto* words = Find(kWords, scope, key)) CheckChoice((*words)(), text, file, place);
    // One text may hold several names with bars between them; each is looked up and reported
    // separately.
    if (const Named* named = Find(kNames, scope, key))
        for (const std::string& name : engine::Split(text, '|')) CheckName(*named, name, file, place, names);
    if (const std::string_view* atlas = Find(kPictures, scope, key))
        CheckPicture(std::string(*atlas) + text, file, place, names);
    // Compares the whole key, so FirstTimeRewards and its like, which name loot tables, don't end
    // up here.
    if (key == "Rewards") CheckRewards(text, file, place, names);
}

void CheckValue(const std::string& scope, const std::string& key, const Json& value, const std::string& file,
                const std::string& place, const Names& names) {
    if (value.is_array()) {
        // Items keep the key and the place of their array, so a list of numbers under
        // "LinkedGachas" follows the same rule as a single one. A message therefore doesn't tell
        // which item is meant.
        for (const Json& item : value) CheckValue(scope, key, item, file, place, names);
    } else if (value.is_object()) {
        // The object gets a scope of its own there: its "$type" or the file, never the type of the
        // object around it.
        CheckWords(value, file, place, names);
    } else if (const std::string_view* table = Find(kRows, scope, key); table && !value.is_null()) {
        // A row's number may be written as a JSON number or as a string; both become text for
        // CheckRow. Null means no row and is passed over.
        CheckRow(*table, value.is_string() ? value.get<std::string>() : value.dump(), file, place, names);
    } else if (value.is_string()) {
        CheckText(scope, key, value.get<std::string>(), file, place, names);
    }
}

}  // namespace

void CheckWords(const Json& value, const std::string& file, const std::string& place, const Names& names) {
    // The meaning of "Reward" depends on "RewardType" beside it, which CheckText can't see, so it
    // is handled here, where both are at hand. Without a type it is read as a list of rewards;
    // with types other than these two it isn't checked.
    if (value.is_object() && value.contains("Reward") && value["Reward"].is_string()) {
        const std::string reward = value["Reward"].get<std::string>(), type = value.value("RewardType", "RewardString");
        const std::string here = place + ".Reward";
        if (type == "Rollable") CheckName(kLoot, reward, file, here, names);
        if (type == "RewardString") CheckRewards(reward, file, here, names);
    }
    // Only objects can be asked for "$type", hence the test: the value may also be an array.
    const std::string scope = value.is_object() ? value.value("$type", file) : file;
    // The place grows by one key on each level, such as "row.Outer.Inner", so a message leads to
    // the exact member.
    for (const auto& [key, member] : value.items())
        CheckValue(scope, key, member, file, place.empty() ? key : place + "." + key, names);
}

}  // namespace builder
