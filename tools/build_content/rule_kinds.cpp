/*
 * Builds the checks that the table in rules.cpp assigns to members of records. The factories
 * capture a range, a list of words or a pointer to a set in Names, and return a callable that gets
 * the value, its record and the known names by way of Member. The callable splits the text into
 * parts and tests them, and it reports faults through Refuse() instead of returning a result, so
 * the caller goes on after a fault. Rules for rewards, items and counted details share
 * CheckReward(), CheckDetail() and CheckRow(), which lead from a kind to its table or rule.
 */
#include "rule_kinds.h"

#include <algorithm>

#include "bodies/plain.h"
#include "bundles.h"
#include "content/config/global_config.h"
#include "content/types/object_type.h"
#include "content/types/state_type.h"
#include "data/rules/stats.h"
#include "engine/base/colors.h"
#include "engine/base/contains.h"
#include "engine/base/date.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "loot/roll_table.h"

namespace builder {
namespace {

std::string Quoted(std::string_view text) {
    return "\"" + std::string(text) + "\"";
}

// Takes a pointer to a member of Names instead of a set, so the rule can be built before there are
// any names; the set comes from the Names that arrive with the member. Empty parts are dropped, so
// an empty text passes, and unknown names are reported one by one.
Rule NameIn(std::unordered_set<std::string> Names::* known, std::string kind) {
    return [=](const Member& member) {
        for (const std::string& name : engine::Split(member.Text(), '|', engine::Empty::Drop))
            if (const auto& all = member.names.*known; !all.contains(name))
                member.Refuse("there is no " + kind + " " + Quoted(name) + engine::DidYouMean(name, all));
    };
}

// The folder is put before the name for the lookup: "map" with the folder "scenes/" must be the
// asset "scenes/map".
Rule Asset(std::string folder, std::string kind) {
    return [=](const Member& member) {
        for (const std::string& name : engine::Split(member.Text(), ',', engine::Empty::Drop)) {
            if (member.names.assets.contains(folder + name)) continue;
            // Gathered only after a miss. The folder is cut off again, so that the suggestion has
            // the form in which the record has to write the name.
            std::vector<std::string> others;
            for (const std::string& asset : member.names.assets)
                if (asset.starts_with(folder)) others.push_back(asset.substr(folder.size()));
            member.Refuse("there is no " + kind + " " + Quoted(name) + engine::DidYouMean(name, others));
        }
    };
}

// By now a reference must be a number; other text becomes -1. If NumberOf() knows the text,
// somebody wrote a name without its @, and the report adds a suggestion that has it.
void CheckRow(std::string_view table, std::string_view number, const Member& member) {
    const int64_t pid = engine::ParseNumber<int64_t>(number).value_or(-1);
    if (member.names.rows.HasRow(table, pid)) return;
    std::string found = member.names.rows.ThingWith(pid);
    if (found.empty()) found = number;
    if (member.names.rows.NumberOf(number) >= 0) found += "; did you mean " + Quoted("@" + found) + "?";
    member.Refuse("expected a row of " + std::string(table) + ", found " + found);
}

// ---- Rewards ----

constexpr std::string_view kEggs = "items/eggs_and_tickets.json";

struct Item {
    size_t place;  // position of the item's number between the commas, from 0
    std::string_view table;
};
// The kinds that need a row of a table. In "Egg,1,601096407" the row is at place 2, after the
// amount; a creature or an incubator has its row at place 1 and no amount before it. The static
// table in rules.cpp may be built before this map, so a factory must not read it; only the
// returned callables do.
const std::unordered_map<int, Item> kItems = {
    {game::ZXObjectType::Consumable, {2, "items/consumables.json"}},
    {game::ZXObjectType::ManaStone, {2, "items/mana_stones.json"}},
    {game::ZXObjectType::Rune, {2, "items/runes.json"}},
    {game::ZXObjectType::Booster, {2, "items/boosters.json"}},
    {game::ZXObjectType::Egg, {2, kEggs}},
    {game::ZXObjectType::NewGachaTicket, {2, kEggs}},
    {game::ZXObjectType::Monster, {1, "creatures.json"}},
    {game::ZXObjectType::Incubator, {1, "items/incubators.json"}},
};

// For example, "Egg,1,601096407" finds place 2, so it needs three parts, takes 1 as the amount and
// looks up 601096407 in the table of eggs. "Key,2" has no entry in kItems, so last is 1 and 2 is
// the amount.
void CheckReward(const std::string& reward, const Member& member) {
    const std::vector<std::string> parts = engine::Split(reward, ',');
    const int kind = game::ZXObjectType::FromString(engine::Trim(parts[0]));
    const auto item = kItems.find(kind);
    const size_t last = item == kItems.end() ? 1 : item->second.place;
    // The size is tested first, because parts[1] here and parts[last] below must exist; last is 1
    // or 2. For a creature or an incubator this number is the row itself.
    const auto number = parts.size() > last ? engine::ParseNumber<unsigned>(engine::Trim(parts[1])) : std::nullopt;
    if (kind == game::ZXObjectType::Invalid || !number)
        return member.Refuse(Quoted(reward) + " isn't a reward; expected for example \"Key,2\" or \"Egg,1,@warm_egg\"");
    // Zero is refused only where parts[1] is an amount: for kinds without a table, and for those
    // whose row comes third.
    const bool is_amount = item == kItems.end() || last == 2;
    if (is_amount && *number == 0) member.Refuse(Quoted(reward) + " gives nothing");
    // A creature has exactly three parts, the last with a colon between level and grade. This
    // doesn't return, so a wrong row is reported as well.
    if (kind == game::ZXObjectType::Monster && (parts.size() != 3 || !engine::Contains(parts[2], ":")))
        member.Refuse(Quoted(reward) + " gives nothing without a level and a grade, such as \",1:0\" at the end");
    if (item != kItems.end()) CheckRow(item->second.table, engine::Trim(parts[last]), member);
}

// ---- Details of what is counted ----

// Checks the kind and the value in "Element|Fire". Returns false if the kind is unknown, or if the value should be a
// number and isn't. Reports other wrong values itself.
bool CheckDetail(const std::string& kind, const std::string& value, const Member& member) {
    using enum game::StatParamKind;
    // Built once, at the first call. A kind that isn't listed here is accepted as soon as
    // CreateParam() takes it.
    static const std::unordered_map<game::StatParamKind, Rule> kNames = {
        {Level, Number(1, 100)},
        {Rarity, Number(1, 5)},  // stars
        {Element, MemberOf<game::ElementType>()},
        {TeamElement, MemberOf<game::ElementType>()},
        {Block, MemberOf<game::BlockType>()},
        {Battle, MemberOf<game::BattleType>()},
        {Tier, MemberOf<game::BattleTier>()},
        {Category, MemberOf<game::MonsterCategory>()},
        {Class, MemberOf<game::MonsterClass>()},
        {Grade, MemberOf<game::MonsterGrade>()},
        {TeamCategory, MemberOf<game::MonsterCategory>()},
        {QuestCategory, MemberOf<game::QuestGroupType>()},
        {BoardEv, MemberOf<game::BoardEvent>()},
        {Scope, MemberOf<game::BattleScope>()},
        {RewardType, KindOfReward()},
    };
    try {
        const auto names = kNames.find(game::Stats::CreateParam(kind, value).Kind);
        // The value becomes a temporary Json text, which lives until this call ends. Number() can
        // check it too, since it parses text. The result is true even if the rule refuses the
        // value, so that the caller doesn't report it a second time.
        if (names != kNames.end()) names->second({value, member.record, member.file, member.place, member.names});
        return true;
    } catch (const std::invalid_argument&) {
        return false;
    }
}

}  // namespace

// A text comes back without the quotes that dump() would add, and the number 5 becomes "5", so
// rules can split and parse both alike.
std::string Member::Text() const {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// This differs from having no rule: an entry with it keeps CheckMember() from applying its general
// range, so negative numbers pass.
Rule Anything() {
    return [](const Member&) {};
}

Rule Number(double least, double most) {
    return [=](const Member& member) {
        // Bars become commas first, so "50|100" is checked as 50 and then 100. The first wrong
        // part ends the check, which gives one report for the whole text.
        for (const std::string& part : engine::Split(engine::Replace(member.Text(), "|", ","), ',')) {
            const auto number = engine::ParseNumber<double>(part);
            if (number && *number >= least && *number <= most) continue;
            return member.Refuse("expected " + engine::ToText(least) + " to " + engine::ToText(most) + ", found " +
                                 part);
        }
    };
}

Rule Date(std::string later_than) {
    return [=](const Member& member) {
        // An empty text passes, so a record can leave a date open.
        if (member.Text().empty()) return;
        const auto date = engine::ParseDate(member.Text(), engine::Zone::Utc);
        const bool has_year_first = member.Text().find('-') == 4;  // "01.02.2027" would be the second of January
        if (!date || !has_year_first)
            return member.Refuse(Quoted(member.Text()) + " isn't a date; expected for example \"2027-01-04\"");
        // If the other date can't be read, the comparison is skipped, as that member has a rule of
        // its own. An equal date is refused too.
        const auto start = engine::ParseDate(member.record.value(later_than, ""), engine::Zone::Utc);
        if (start && *date <= *start) member.Refuse("this must be later than " + later_than);
    };
}

// Keeps views of the words, not copies, so the names must live at least as long as the rule.
Rule Choice(std::vector<std::string_view> words) {
    return [=](const Member& member) {
        // Only texts are compared with the words; a number passes.
        if (!member.value.is_string()) return;
        for (const std::string& choice : engine::Split(member.Text(), '|', engine::Empty::Drop)) {
            if (engine::Contains(words, choice)) continue;
            std::string meant = engine::DidYouMean(choice, words);
            // Lists the words only if none is similar and there are at most 40, since a longer
            // list would swamp the report.
            if (meant.empty() && words.size() <= 40) meant = ", only " + engine::Join(words, ", ");
            member.Refuse(Quoted(choice) + " isn't a valid value" + meant);
        }
    };
}

Rule KindOfReward() {
    std::vector<std::string_view> kinds;
    // Goes through the kinds by number, so NewGachaTicket must stay the highest one; a kind after
    // it would be refused as unknown.
    for (int kind = 1; kind <= game::ZXObjectType::NewGachaTicket; ++kind) {
        const std::string_view name = game::ZXObjectType::ToString(kind);
        // Leaves out retired kinds: their name is "Invalid".
        if (game::ZXObjectType::FromString(name) == kind) kinds.push_back(name);
    }
    return Choice(std::move(kinds));
}

Rule KindOfGoods() {
    // The list of kinds is built once and kept in the callable. An unknown kind is reported by the
    // first check and isn't in kItems, so the second stays silent.
    return [kind = KindOfReward()](const Member& member) {
        kind(member);
        const bool are_several = kItems.contains(game::ZXObjectType::FromString(member.Text()));
        if (are_several && !member.record.contains("ObjectID")) member.Refuse("ObjectID must say which one");
    };
}

Rule KindOfEntry() {
    return [](const Member& member) {
        if (game::ZXRollType::FromString(member.Text()) == game::ZXRollType::Invalid)
            member.Refuse(Quoted(member.Text()) +
                          " isn't a type of entry; expected for example \"Base\", \"Table\" or \"Rune\"");
    };
}

Rule ItemOfEntry() {
    return [](const Member& member) {
        // The type in the same record decides on the table, by way of the kind of object that
        // belongs to it. An entry whose type has no table passes, and a wrong ObjectType is left
        // to KindOfEntry().
        const int type = game::ZXRollType::FromString(member.record.value("ObjectType", ""));
        const auto item = kItems.find(game::ZXObjectType::FromRollType(type));
        if (item != kItems.end()) CheckRow(item->second.table, member.Text(), member);
    };
}

Rule TextId() {
    return NameIn(&Names::texts, "text");
}
Rule LootTable() {
    return NameIn(&Names::loot, "loot table");
}
Rule BlockTable() {
    return NameIn(&Names::blocks, "table of blocks");
}
Rule Block() {
    return
        [block = MemberOf<game::BlockType>(), piece = Asset("templates/Prefabs/", "template")](const Member& member) {
            // ObjectType says what the name means: a block for "Base", or a template below
            // templates/Prefabs/ for "Prefab". With another type the name isn't checked.
            const std::string type = member.record.value("ObjectType", "");
            if (type == "Base") block(member);
            if (type == "Prefab") piece(member);
        };
}
Rule FixedBlocks() {
    return NameIn(&Names::fixed_blocks, "table of fixed blocks");
}
Rule FriendlingTable() {
    return NameIn(&Names::friendlings, "table of friendlings");
}

// Keeps a view of the path, so the path must outlive the rule, as a literal does.
Rule RowOf(std::string_view file) {
    return [=](const Member& member) {
        for (const std::string& number : engine::Split(member.Text(), '|')) CheckRow(file, number, member);
    };
}

Rule MainBattle() {
    return [](const Member& member) {
        const Sources& rows = member.names.rows;
        const int64_t number = engine::ParseNumber<int64_t>(member.Text()).value_or(-1);
        // Battles are spread over several files, so it is enough if one of them has the number.
        const bool is_battle =
            std::ranges::any_of(rows.Files("battles"), [&](const auto& file) { return rows.HasRow(file, number); });
        // Numbers from StartingSidePathID upwards are refused even if the battle exists.
        if (!is_battle || number >= game::GlobalConfig().StartingSidePathID)
            member.Refuse("expected a battle of the main road, found " + member.Text());
    };
}

Rule Picture(std::string atlas) {
    // The slash is added once, when the rule is built: with "common_currency_atlas", the text
    // "gem" is looked up as "common_currency_atlas/gem".
    if (!atlas.empty()) atlas += '/';
    return [=](const Member& member) {
        const std::string picture = atlas + member.Text();
        if (member.Text().empty() || member.names.pictures.contains(picture)) return;
        member.Refuse("there is no picture " + Quoted(picture) + engine::DidYouMean(picture, member.names.pictures));
    };
}

Rule Template() {
    return Asset("templates/", "template");
}
Rule Scene() {
    return Asset("scenes/", "scene");
}
Rule Bundle() {
    return Asset("bundles/", "bundle");
}
Rule Body() {
    return NameIn(&Names::bodies, "body");
}
Rule Speaker() {
    return NameIn(&Names::speakers, "speaker");
}

Rule Screen() {
    std::vector<std::string_view> screens;
    // The names come from the tags of the states, so a new screen is accepted here without a
    // change.
    for (const game::State::Type& screen : game::State::Type::Tags()) screens.push_back(screen.Name());
    return Choice(std::move(screens));
}

Rule Touchable() {
    return [](const Member& member) {
        const auto& objects = member.names.objects;
        // "All" and "Drag" are accepted as words of their own, before the names are looked up
        // among the objects.
        for (const std::string& name : engine::Split(member.Text(), '|', engine::Empty::Drop))
            if (name != "All" && name != "Drag" && !IsObject(objects, name))
                member.Refuse("there is no object " + Quoted(name) + engine::DidYouMean(name, objects));
    };
}

Rule Moment() {
    return [screen = Screen(), column = Touchable()](const Member& member) {
        for (const char* type : {"TriggerTypeString", "CompletionTypeString"})
            if (member.record.value(type, "").starts_with("State")) screen(member);
        if (member.record.value("CompletionTypeString", "") == "BattleColumnSelected") column(member);
    };
}

Rule Rivals() {
    return [](const Member& member) {
        for (const std::string& rival : engine::Split(member.Text(), '\n')) {
            const auto parts = engine::Split(rival, ',');
            // The size has to be tested first, because the other tests read parts[0] to parts[2].
            // "Rare,Any,12" passes through the separate test for "Any".
            if (parts.size() == 3 && engine::ParseEnum<game::ContentRarity>(parts[0]) &&
                (parts[1] == "Any" || engine::ParseEnum<game::ElementType>(parts[1])) &&
                engine::ParseNumber<unsigned>(parts[2]))
                continue;
            member.Refuse(
                Quoted(rival) +
                " isn't a creature of an opponent; expected for example \"Common,Fire,5\" or \"Rare,Any,12\"");
        }
    };
}

Rule Color() {
    return [](const Member& member) {
        const std::string color = member.Text();
        // ParseColor() is given the form with a hash sign: "0xFFE08A" becomes "#FFE08A".
        if (color.starts_with("0x") && engine::ParseColor("#" + color.substr(2))) return;
        member.Refuse(Quoted(color) + " isn't a colour; expected for example \"0xFFE08A\"");
    };
}

Rule BodyInWords() {
    return [](const Member& member) {
        std::string fault;
        // PlainBody() is called only to see whether it can read the words. The body is thrown
        // away, and fault holds what the report shows.
        if (member.Text().empty() || bodies::PlainBody(member.Text(), &fault)) return;
        member.Refuse("a body has no " + Quoted(fault) + "; src/bodies/plain.h lists what it can have");
    };
}

Rule Criteria() {
    return [](const Member& member) {
        const std::string lines = engine::Replace(member.Text(), "\n", "|");
        for (const std::string& wish : engine::Split(lines, '|', engine::Empty::Drop)) {
            // Empty parts are kept so that the places stay fixed: in "Element,,2" the value is
            // empty, and 2 doesn't move up to become the value.
            const auto parts = engine::Split(wish, ',', engine::Empty::Keep);
            if (parts.size() < 2 || parts.size() > 3 || !CheckDetail(parts[0], parts[1], member))
                member.Refuse(Quoted(wish) + " isn't a requirement; expected for example \"Element,Fire,2\"");
        }
    };
}

Rule Details() {
    return [](const Member& member) {
        const auto parts = engine::Split(member.Text(), '|', engine::Empty::Drop);
        // Walks over pairs of kind and value. The first test finds a kind without a value, as in
        // "Element|Fire|Tier" at i = 2, and it must come first because parts[i + 1] doesn't exist
        // then.
        for (size_t i = 0; i < parts.size(); i += 2)
            if (i + 1 == parts.size() || !CheckDetail(parts[i], parts[i + 1], member))
                member.Refuse(Quoted(member.Text()) +
                              " doesn't say what is counted; expected for example \"Element|Fire\"");
    };
}

Rule Rewards() {
    return [](const Member& member) {
        if (!member.value.is_string()) return;
        // Line breaks count as bars, so rewards can also be written one per line.
        const std::string lines = engine::Replace(member.Text(), "\n", "|");
        for (const std::string& reward : engine::Split(lines, '|', engine::Empty::Drop)) CheckReward(reward, member);
    };
}

Rule MonthsRewards() {
    return [](const Member& member) {
        for (const std::string& reward : engine::Split(member.Text(), '|', engine::Empty::Drop)) {
            const std::string kind = reward.substr(0, reward.find(','));
            // A reward with {0} has no row yet that could be looked up, so only its kind is
            // checked: "Monster" in "Monster,{0},1:0".
            if (!engine::Contains(reward, "{0}"))
                CheckReward(reward, member);
            else if (game::ZXObjectType::FromString(kind) == game::ZXObjectType::Invalid)
                member.Refuse("there is no kind of reward " + Quoted(kind));
        }
    };
}

Rule ContainerOfReward() {
    return [loot = LootTable(), rewards = Rewards()](const Member& member) {
        if (!member.value.is_string()) return;
        // A record without RewardType is taken to hold rewards as text. With a type other than
        // these two, nothing is checked here.
        const std::string type = member.record.value("RewardType", "RewardString");
        if (type == "Rollable") loot(member);
        if (type == "RewardString") rewards(member);
    };
}

}  // namespace builder
