/*
 * Turns the readable sources of combat effects into the lists that the game loads, and checks them
 * on the way. PublishEffects works in two passes. In the first, EffectWriter converts each row,
 * spreading short forms such as "Percent": [10, 28] over the levels, while Index collects the rows
 * by name. The second pass needs the complete Index, because effects name each other across files:
 * it looks for loops and for effects that are named but do nothing. Mistakes are reported rather
 * than ending the run, and the second pass is left out if the first one reported any.
 */
#include "effects.h"

#include <cmath>
#include <map>

#include "combat/effects/modifier_kinds.h"
#include "content/catalogue/items.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/sound_event.h"
#include "content/types/vocabulary.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "shape.h"

namespace builder {
namespace {

// One source of effects. Sources may share a path, and their rows then end up in one published
// list.
struct File {
    const char* path;
    const char* source;
    int levels;      // number of levels: grades of creatures, or rarities of runes
    int beyond = 0;  // number of further levels: each level that a special gains counts like one more grade
};
// The levels matter only for lists of two numbers, which Values() spreads: [10, 28] becomes 10
// values in leaders.json, 13 in specials.json and 5 in runes.json.
constexpr File kFiles[] = {{"config/combat_effects.json", "combat/effects.json", 10},
                           {"config/combat_effects.json", "combat/orbs.json", 1},
                           {"config/combat_effects_special.json", "combat/specials.json", 10, 3},
                           {"config/combat_effects_leader.json", "combat/leaders.json", 10},
                           {"config/combat_effects_consumable.json", "combat/consumables.json", 1},
                           {"config/combat_effects_rune.json", "combat/runes.json", 5}};
// Read here only to look up the phases of modifiers. The table itself is published through
// catalogue.cpp.
constexpr const char* kModifiers = "combat/modifiers.json";

// Effects that the game's code starts itself, and that must do something.
constexpr const char* kStartedByCode[] = {"Orb_Fire",
                                          "Orb_Water",
                                          "Orb_Earth",
                                          "Orb_Light",
                                          "Orb_Dark",
                                          "Orb_All",
                                          "DangerZone",
                                          "Heal",
                                          "ProtagonistSpecialMale",
                                          "ProtagonistSpecialFemale"};

// A way to write how strong a modifier is: the member in the source, and the ValueTypeName that
// the game gets for it.
struct Strength {
    const char *member, *value_type;
    double least, most;  // anything beyond these limits must be a mistake
};
// "Percent": 25 becomes the ValueTypeName "Percentage" with the Value 25. The limits apply to
// numbers as they are written in the source, and include both ends. "Effect" takes the name of an
// effect, which is checked as a name instead.
constexpr Strength kStrengths[] = {{"Percent", "Percentage", -100, 10'000},
                                   {"Number", "Number", -100'000, 100'000},
                                   {"OfHealth", "HealthMax", 0, 1000},
                                   {"Effect", "String", 0, 0}};

// The sign has to stand between spaces as a word of its own, since Match() compares whole words.
constexpr std::pair<const char*, const char*> kComparisons[] = {
    {"=", "Equals"},   {">", "GreaterThan"},      {">=", "GreaterThanOrEqual"},
    {"<", "LessThan"}, {"<=", "LessThanOrEqual"}, {"!=", "NotEqual"}};

// Returns an empty text if the word is a value of the enum, otherwise the problem with a
// suggestion for the spelling.
template <class E>
std::string Problem(const std::string& word) {
    return engine::ParseEnum<E>(word)
               ? ""
               : "\"" + word + "\" isn't a valid value" + engine::DidYouMean(word, engine::EnumOf<E>().Names());
}

// Converts one row at a time. Write() notes the file and place first, and all other methods rely
// on these for their reports and for the number of levels.
class EffectWriter {
public:
    EffectWriter(Sources& sources, const Names& names) : kinds_(sources.Rows(kModifiers)), names_(names) {}

    Json Write(const Row& row, const File& file) {
        file_ = &file;
        place_ = row.name;
        Check<game::EffectType>("", row.name);
        Json effect = {{"EffectTypeName", row.name}};
        effect.update(row.value);
        // Must come after the update, which brings this member in from the row.
        effect.erase("Element");  // only used to fill in {Element} in the same row
        CheckTemplate(effect, "Animation");
        // value() gives an empty list if the row has no modifiers, so the loop doesn't run and the
        // row gets no "Modifiers" member. Using [] in the condition would add one.
        for (size_t i = 0; i < effect.value("Modifiers", Json::array()).size(); ++i) {
            place_ = row.name + ".Modifiers[" + std::to_string(i) + "]";
            effect["Modifiers"][i] = Modifier(effect["Modifiers"][i]);
        }
        return Of<game::CombatEffectData>()(effect, std::string(file.source) + ": " + row.name, false);
    }

private:
    void Refuse(const std::string& member, const std::string& problem) const {
        Report(file_->source, member.empty() ? place_ : place_ + "." + member, problem);
    }
    template <class E>
    void Check(const std::string& member, const std::string& word) const {
        if (const std::string problem = Problem<E>(word); !problem.empty()) Refuse(member, problem);
    }

    // A member that is absent or empty is fine. The source gives the bare name, such as "card",
    // while the known assets are listed as "templates/card".
    void CheckTemplate(const Json& record, const char* member) const {
        const std::string name = record.value(member, "");
        if (!name.empty() && !names_.assets.contains("templates/" + name))
            Refuse(member, "there is no template \"" + name + "\"");
    }

    void Expect(const char* member, double value, double least, double most) const {
        if (value < least || value > most)
            Refuse(member, "expected " + engine::ToText(least) + " to " + engine::ToText(most) + ", found " +
                               Json(value).dump());
    }

    // Returns a value for each level, or a single one for all levels. [10, 28] grows evenly from the first level to the
    // last one, rounded to whole numbers.
    std::vector<double> Values(const Json& modifier, const char* member, double fallback) const {
        if (!modifier.contains(member)) return {fallback};
        const Json& value = modifier[member];
        if (value.is_number()) return {value.get<double>()};
        if (!value.is_array() || value.empty()) {
            Refuse(member, "expected a number, or a list of them, found " + value.dump());
            return {fallback};
        }
        std::vector<double> values;
        for (const Json& item : value) values.push_back(item.get<double>());
        // Exactly two numbers mean a range. Longer lists, and lists of one, already hold a value
        // for each level and stay as they are.
        if (values.size() != 2) return values;
        const double first = values[0], last = values[1];
        values.clear();
        // In specials.json, [10, 28] grows by 2 a level: 10 at the first, 28 at the tenth, then
        // 30, 32 and 34 for the levels beyond. The divisor leaves out those further levels, so the
        // second number always belongs to the last regular one. With a single level it would be 0,
        // hence the max; only the first number is used then.
        for (int level = 0; level < file_->levels + file_->beyond; ++level)
            values.push_back(std::round(first + (last - first) * level / std::max(1, file_->levels - 1)));
        return values;
    }

    // Works on a copy, and returns it in the form that the game reads.
    Json Modifier(Json modifier) const {
        const std::string type = modifier.value("Type", ""), scope = modifier.value("Scope", "");
        Check<game::ModifierType>("Type", type);
        CheckScope(type, scope);
        if (modifier.contains("ApplicationSoundFXOverride"))
            Check<game::SoundEvent>("ApplicationSoundFXOverride", modifier["ApplicationSoundFXOverride"]);
        CheckTemplate(modifier, "ApplicationFXOverride");
        if (modifier.contains("FlyingNumberTypeName"))
            Check<game::FlyingNumberType>("FlyingNumberTypeName", modifier["FlyingNumberTypeName"]);

        // Must run before the members are erased below, since it reads them. It also sets
        // ValueTypeName in the modifier.
        modifier["Levels"] = Levels(modifier, type);
        if (modifier.contains("While"))
            for (const Json& condition : modifier["While"]) modifier["Matches"].push_back(Match(condition));
        // These exist only in the source. What they say is now in ValueTypeName, Levels and
        // Matches.
        for (const char* member : {"Percent", "Number", "OfHealth", "Effect", "Turns", "Chance", "While"})
            modifier.erase(member);
        return modifier;
    }

    // Asks the game's own function what the scope means, so that this check can't disagree with
    // the game.
    void CheckScope(const std::string& type, const std::string& scope) const {
        const game::ModifierScope known =
            game::CombatEffectsDataTable::GetModifierScopeTypeFromData({.Type = type, .Scope = scope});
        // An unknown type has been reported already, and nothing can be said about where it acts,
        // so the second check skips it. For known types, modifiers of the board need the scope
        // DropCollection, and all others need a different one.
        const auto kind = engine::ParseEnum(type, game::ModifierType::Invalid);
        if (known == game::ModifierScope::None)
            Refuse("Scope", "there is no scope \"" + scope + "\"");
        else if (kind != game::ModifierType::Invalid &&
                 game::IsBoardModifier(kind) != (known == game::ModifierScope::DropCollection))
            Refuse("Scope", "\"" + type + "\" doesn't act on \"" + scope + "\"");
    }

    Json Levels(Json& modifier, const std::string& type) const {
        // Without any strength, the modifier still gets one level, with the value 0.
        std::vector<double> values = {0};
        std::string text;
        for (const auto& [member, value_type, least, most] : kStrengths) {
            if (!modifier.contains(member)) continue;
            // The first strength sets ValueTypeName below, so a second one finds it here. A source
            // that writes ValueTypeName itself can't have any of the strengths either.
            if (modifier.contains("ValueTypeName")) Refuse(member, "a modifier can have only one strength");
            modifier["ValueTypeName"] = value_type;
            // The name goes into StringValue, and Value stays 0.
            if (modifier[member].is_string()) {
                text = modifier[member];
                Check<game::EffectType>(member, text);
            } else {
                values = Values(modifier, member, 0);
                for (const double value : values) Expect(member, value, least, most);
            }
            // The source gives a percentage and the game gets a fraction: 50 becomes 0.5. This
            // comes after the limits have been checked, which are percentages too. The string_view
            // is needed to compare the text instead of the pointers.
            if (std::string_view(member) == "OfHealth")
                for (double& value : values) value /= 100;
        }
        const Json turns = modifier.value("Turns", Json(0));
        if (turns.is_number() && turns != 0 && (turns < 2 || turns > 100))
            Refuse("Turns", "expected 2 to 100 turns, or \"battle\"");
        // -1 stands for the whole battle. 0, also used when "Turns" is absent, means that the
        // modifier doesn't last, and then no Lifetime is written.
        const int lifetime = turns == "battle" ? -1 : engine::ToInt(turns.get<double>());
        if (lifetime != 0) CheckPhase(type);

        const std::vector<double> chances = Values(modifier, "Chance", 100);
        Json levels = Json::array();
        // The longer list decides the number of levels, and the shorter one repeats its last
        // value: "Percent": [10, 28] with "Chance": 50 gives each level a chance of 50. Values()
        // never returns an empty list, so size() - 1 can't wrap around.
        for (size_t i = 0; i < std::max(values.size(), chances.size()); ++i) {
            const double value = values[std::min(i, values.size() - 1)];
            const int chance = engine::ToInt(chances[std::min(i, chances.size() - 1)]);
            // A growing chance must leave room for the levels beyond. In specials.json, [50, 95]
            // reaches 100, 105 and 110 there, and the last two are reported.
            Expect("Chance", chance, 1, 100);
            Json level = {{"Value", value}};
            if (!text.empty()) level["StringValue"] = text;
            if (lifetime != 0) level["Lifetime"] = lifetime;
            if (chance != 100) level["ApplicationChance"] = chance;
            levels.push_back(std::move(level));
        }
        return levels;
    }

    // Checks that a lasting modifier has a phase in which it acts.
    void CheckPhase(const std::string& type) const {
        // A type that has no row in the table is treated like one whose PhaseName is empty.
        for (const Row& kind : kinds_.rows)
            if (kind.name == type && !kind.value.value("PhaseName", "").empty()) return;
        Refuse("Turns", "\"" + type + "\" has no PhaseName in " + kModifiers + ", so it acts only once");
    }

    // Reads a condition such as "Rarity Self >= Rare": what is compared, of which creature, and how.
    Json Match(const std::string& condition) const {
        std::vector<std::string> words = engine::Split(condition, ' ');
        // "Rarity Self >= Rare" gives GreaterThanOrEqual, and the sign is then removed, which
        // leaves three words. "Rarity Self Rare" has no sign and means Equals.
        std::string comparison = "Equals";
        for (const auto& [sign, name] : kComparisons)
            if (words.size() == 4 && words[2] == sign) comparison = name;
        if (words.size() == 4) words.erase(words.begin() + 2);
        // Fills up a condition that is too short with empty words, so that the indexes below
        // exist.
        words.resize(3);
        Check<game::ModifierMatchType>("While", words[0]);
        Check<game::ModifierMatchScope>("While", words[1]);
        // What the last word may be depends on what is compared. Types without a case here have
        // their value passed on unchecked, and an unknown type ends up there too, after its report
        // above.
        switch (engine::ParseEnum(words[0], game::ModifierMatchType::Invalid)) {
            case game::ModifierMatchType::Element:
                Check<game::ElementType>("While", words[2]);
                break;
            case game::ModifierMatchType::Category:
                Check<game::MonsterCategory>("While", words[2]);
                break;
            case game::ModifierMatchType::Rarity:
            case game::ModifierMatchType::ActiveRarity:
                Check<game::ContentRarity>("While", words[2]);
                break;
            case game::ModifierMatchType::Rune:
                Check<game::RuneType>("While", words[2]);
                break;
            default:
                break;
        }
        return {{"ModiferMatchType", words[0]},
                {"ModifierMatchScope", words[1]},
                {"ModifierMatchOperator", comparison},
                {"ModifierMatchValue", words[2]}};
    }

    // The table is held by the writer itself, but the names are only referred to, so they must
    // outlive it.
    const Table kinds_;
    const Names& names_;
    const File* file_ = nullptr;
    std::string place_;
};

// All existing effects, by name.
class Index {
public:
    void Add(const Row& row, const char* file) {
        // The first effect with a name stays in the index. A later one is only reported.
        const auto [known, is_new] = effects_.emplace(row.name, &row);
        if (!is_new) Report(file, row.name, "there is another effect with this name");
    }

    bool IsEmpty() const { return effects_.empty(); }

    // Returns whether the effect, or one inside of it, has modifiers. The depth is limited, since a faulty effect may
    // contain itself.
    bool DoesSomething(const std::string& name, int depth = 0) const {
        const auto found = effects_.find(name);
        // A name that isn't in the index does nothing. The effect itself has depth 0, so modifiers
        // count down to ten levels below it.
        if (found == effects_.end() || depth > 10) return false;
        if (!found->second->value.value("Modifiers", Json::array()).empty()) return true;
        for (const Json& child : found->second->value.value("ChildEffectNames", Json::array()))
            if (DoesSomething(child, depth + 1)) return true;
        return false;
    }
    // Follows the children down and returns true once a name comes up again on the same way. Each
    // branch has its own copy of the parents, so two children that share a third effect aren't
    // taken for a loop. The search ends because each step adds a new name to the way.
    bool HasItself(const std::string& name, std::vector<std::string> parents = {}) const {
        if (engine::Contains(parents, name)) return true;
        parents.push_back(name);
        const auto found = effects_.find(name);
        if (found == effects_.end()) return false;
        for (const Json& child : found->second->value.value("ChildEffectNames", Json::array()))
            if (HasItself(child, parents)) return true;
        return false;
    }
    void Expect(const std::string& name, std::string_view file, const std::string& place) const {
        if (!DoesSomething(name)) Report(file, place, "the effect \"" + name + "\" doesn't exist, or does nothing");
    }

private:
    // Points to rows in the tables of PublishEffects, which must therefore outlive the index and
    // stay unchanged.
    std::map<std::string, const Row*> effects_;
};

void CheckNamed(Sources& sources, const Index& effects) {
    // No row names these effects, so the report has no place to give.
    for (const char* name : kStartedByCode) effects.Expect(name, "combat/effects.json", "");
    const auto check = [&](const char* file, const char* member) {
        // Members that a row leaves out aren't checked, so a creature needs neither a special nor
        // an ability.
        for (const Row& row : sources.Rows(file).rows)
            if (row.value.contains(member)) effects.Expect(row.value[member], file, row.name + "." + member);
    };
    check("creatures.json", "SpecialID");
    check("creatures.json", "AbilityID");
    check("items/consumables.json", "AssociatedCombatEffect");
    check("items/runes.json", "EffectName");
}

}  // namespace

void PublishEffects(Sources& sources, const Names& names, Publication& publication) {
    EffectWriter writer(sources, names);
    std::vector<Table> tables;
    // Reads all tables before the first row is indexed, since the index keeps pointers to their
    // rows.
    for (const File& file : kFiles) tables.push_back(sources.Rows(file.source));
    Index effects;
    std::map<std::string, Json> published;
    // Taken after the tables are read, so that only reports about converting and indexing the rows
    // count below.
    const int reports_before = ReportCount();
    for (size_t i = 0; i < tables.size(); ++i) {
        // effects.json and orbs.json share a path. try_emplace returns the list that is already
        // there for the second one, so the orbs are added to it instead of replacing it.
        Json& list = published.try_emplace(kFiles[i].path, Json::array()).first->second;
        ForRows(tables[i], [&](const Row& row) {
            effects.Add(row, kFiles[i].source);
            list.push_back(writer.Write(row, kFiles[i]));
        });
    }
    for (const auto& [path, list] : published) publication.AddText(path, {{"Effects", list}});
    // A faulty row would otherwise lead to further reports from the effects that name it.
    if (effects.IsEmpty() || ReportCount() != reports_before) return;  // no effects yet, or faulty ones
    for (const Table& table : tables)
        ForRows(table, [&](const Row& row) {
            if (effects.HasItself(row.name)) Report(table.name, row.name, "this effect contains itself");
            for (const Json& child : row.value.value("ChildEffectNames", Json::array()))
                effects.Expect(child, table.name, row.name + ".ChildEffectNames");
        });
    // Comes last, as it looks up names from creatures, consumables and runes in the finished
    // index.
    CheckNamed(sources, effects);
}

}  // namespace builder
