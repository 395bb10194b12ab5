/*
 * Turns a score written in JSON into a Score whose strains have complete voices and chords.
 * ReadScore takes out invalid members and records them as problems, lays each strain over the
 * earlier one it is like and over the voices of the piece, and passes the result to the codec.
 * ChangeScore does the merging and keeps nulls as marks of removal, so that derived strains
 * inherit them until VoicesOf drops them.
 */
#include "engine/audio/score.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <ranges>
#include <utility>

#include "engine/base/contains.h"
#include "engine/base/spelling.h"
#include "engine/data/reader.h"

namespace engine {
namespace {

// A voice can be written as just its notes.
Json AsVoice(const Json& written) {
    return written.is_object() ? written : Json{{"notes", written}};
}

Json MembersOf(const Json& written, const char* name) {
    const auto found = written.find(name);
    return found != written.end() && found->is_object() ? *found : Json::object();
}

bool IsVoice(const std::string& name) {
    return name != "like" && name != "chords" && name != "level";
}

// "level" isn't here because WhatIsWanted gives it a range of its own before it looks at this
// list.
constexpr std::string_view kAlsoNegative[] = {"transpose", "pan", "attack", "decay"};

// Returns what kind of value the field needs, or null if `value` is valid.
const char* WhatIsWanted(const Field& field, const Json& value) {
    const auto is_text = [](const Json& item) { return item.is_string(); };
    const auto is_whole = [](const Json& item) { return item.is_number_integer(); };
    const auto is_list = [&](const auto& is_item) { return value.is_array() && std::ranges::all_of(value, is_item); };
    const auto wants = [&]<class T>(T) { return field.type == ValueTypeOf<T>(); };
    if (value.is_null()) return nullptr;
    if (wants(0.0f) && !value.is_number()) return "a number";
    if (wants(0) && !is_whole(value)) return "a whole number";
    if (field.key == "level") return std::abs(value.get<float>()) <= 100 ? nullptr : "from -100 to 100 decibels";
    if (wants(0.0f) || wants(0)) {
        if (value.get<float>() < 0 && !Contains(kAlsoNegative, field.key)) return "a number that isn't negative";
        // "bright" is in Hz, with a default of 8000, so it is exempt from the limit of 1000.
        return value.get<float>() <= 1000 || field.key == "bright" ? nullptr : "a smaller number";
    }
    if (wants(false)) return value.is_boolean() ? nullptr : "true or false";
    if (wants(std::string())) return is_text(value) ? nullptr : "a text";
    if (wants(std::vector<int>())) return is_list(is_whole) ? nullptr : "a list of whole numbers";
    if (wants(std::vector<std::string>())) return is_text(value) || is_list(is_text) ? nullptr : "a text, or several";
    return value.is_object() ? nullptr : "an object: { \"name\": ... }";
}

// Removes invalid members before the strains inherit them, so that each mistake is reported only once.
void LeaveOutWrong(Json& written, const std::string& name, const TypeInfo& type, const std::string& where,
                   std::vector<std::string>& problems) {
    const Field* field = type.FindField(name);
    const char* wanted = field ? WhatIsWanted(*field, written[name]) : nullptr;
    if (field && !wanted) return;
    problems.push_back(where + (field ? "\"" + name + "\" must be " + wanted
                                      : "there is no \"" + name + "\"" +
                                            DidYouMean(name, std::views::transform(type.Fields(), &Field::key))));
    written.erase(name);
}
// Collects the names first, because erasing a member would invalidate the iterator of a loop over
// items().
void LeaveOutWrong(Json& written, const TypeInfo& type, const std::string& where, std::vector<std::string>& problems) {
    std::vector<std::string> names;
    for (const auto& [name, value] : written.items()) names.push_back(name);
    for (const std::string& name : names) LeaveOutWrong(written, name, type, where, problems);
}
// Also takes strains, whose other fields it skips. Nulls stay, since VoicesOf needs them to
// silence voices. Short forms become objects first, so a voice written as 5 is reported for its
// "notes".
void LeaveOutWrong(Json& voices, const std::string& where, std::vector<std::string>& problems) {
    for (auto& [name, voice] : voices.items()) {
        if (!IsVoice(name) || voice.is_null()) continue;
        voice = AsVoice(voice);
        LeaveOutWrong(voice, TypeOf<ScoreVoice>(), "voice " + name + where, problems);
    }
}

// Returns the complete voices of a strain: those of the piece, with the changes of the strain.
Json VoicesOf(const Json& strain, const Json& voices) {
    Json all = voices;
    for (const auto& [name, change] : strain.items()) {
        const auto usual = voices.find(name);
        // A voice that the piece sets to null stays silent even if a strain, perhaps an inherited
        // one, still changes it.
        const bool plays_no_more = usual != voices.end() && usual->is_null();
        if (IsVoice(name) && !plays_no_more) ChangeScore(all[name], change);
    }
    Json playing = Json::object();
    for (const auto& [name, voice] : all.items())
        if (!voice.is_null()) playing[name].merge_patch(AsVoice(voice));  // removes members that are null
    return playing;
}

}  // namespace

void ChangeScore(Json& written, const Json& change) {
    // Null replaces anything and is replaced by anything, and two plain values have nothing to
    // merge. New members arrive here too, since written[name] below creates them as null.
    if (written.is_null() || change.is_null() || (!written.is_object() && !change.is_object())) {
        written = change;
        return;
    }
    // If the voice is {"instrument": "whistle", "pattern": "1 3"}, the change "G4 A4" becomes
    // {"notes": "G4 A4"}. The second call then erases the pattern, sets the notes and keeps the
    // whistle.
    if (!written.is_object() || !change.is_object()) {
        written = AsVoice(written);
        return ChangeScore(written, AsVoice(change));
    }
    // Erases only what was there before, so a change that has both members keeps both.
    if (change.contains("notes")) written.erase("pattern");
    if (change.contains("pattern")) written.erase("notes");
    for (const auto& [name, value] : change.items()) ChangeScore(written[name], value);
}

std::vector<std::string> FindUselessRemovals(const Json& change, const Json& before) {
    const Json strains = MembersOf(before, "strains"), own_strains = MembersOf(change, "strains");
    std::vector<std::string> known, problems;
    // Nulls in the change don't make a name known, or each removal would justify itself. Nulls in
    // `before` do, so dropping a voice again isn't reported.
    const auto add_known = [&](const Json& voices, bool is_earlier) {
        for (const auto& [name, voice] : voices.items())
            if (is_earlier || !voice.is_null()) known.push_back(name);
    };
    const auto check = [&](const Json& voices, const std::string& where) {
        for (const auto& [name, voice] : voices.items())
            if (voice.is_null() && IsVoice(name) && !Contains(known, name))
                problems.push_back(where + "there is no voice \"" + name + "\" to leave out" + DidYouMean(name, known));
    };
    add_known(MembersOf(before, "voices"), true);
    add_known(MembersOf(change, "voices"), false);
    for (const auto& [name, strain] : strains.items()) add_known(strain, true);
    for (const auto& [name, strain] : own_strains.items()) add_known(strain, false);

    check(MembersOf(change, "voices"), "");
    for (const auto& [name, strain] : own_strains.items())
        if (!strain.is_null())
            check(strain, "strain " + name + ": ");
        else if (!strains.contains(name))
            problems.push_back("there is no strain " + name + " to leave out");
    return problems;
}

Score ReadScore(const Json& description, std::string_view source) {
    // A description that is just a text or a list becomes {"notes": ...} here, and the check then
    // reports "notes", which Score doesn't have.
    Json written = Json::object();
    ChangeScore(written, description);
    std::vector<std::string> problems;
    LeaveOutWrong(written, TypeOf<Score>(), "", problems);
    Json voices = MembersOf(written, "voices"), strains = MembersOf(written, "strains");
    LeaveOutWrong(voices, ": ", problems);
    // `voices` keeps its nulls, because the strains below must know which voices the piece has
    // dropped.
    written["voices"] = VoicesOf({}, voices);

    // Holds the strains so far with all they inherited, but without the voices of the piece. Each
    // enters after its "like" is resolved, so it can't refer to itself or to a later one.
    Json known = Json::object();
    for (auto& [name, own] : strains.items()) {
        if (!own.is_object()) {
            if (!own.is_null())
                problems.push_back("strain " + name + ": must be an object with voices: { \"name\": ... }");
            written["strains"].erase(name);
            continue;
        }
        for (const char* field : {"chords", "level"})
            if (own.contains(field))
                LeaveOutWrong(own, field, TypeOf<ScoreStrain>(), "strain " + name + ": ", problems);
        LeaveOutWrong(own, ", strain " + name + ": ", problems);
        Json strain = own;
        if (const auto like = own.find("like"); like != own.end()) {
            const auto earlier = like->is_string() ? known.find(like->get<std::string>()) : known.end();
            if (earlier == known.end())
                problems.push_back("strain " + name + ": is like " + like->dump() + ", which isn't defined before it");
            else
                ChangeScore(strain = *earlier, own);
        }
        known[name] = strain;
        // For A2 in the example of score.h, `strain` has the tune of A with the cello at level -3,
        // and VoicesOf adds "slur" from the piece. The chords of the piece are used unless the
        // strain has its own.
        Json complete = {{"voices", VoicesOf(strain, voices)}, {"chords", written.value("chords", Json::array())}};
        for (const char* field : {"chords", "level"})
            if (strain.contains(field)) complete[field] = strain[field];
        written["strains"][name] = std::move(complete);
    }

    DataContext reading{.format = DataFormat::Scene, .source = std::string(source)};
    Score score;
    Reader in(written, reading);
    Codec<Score>::Read(score, in);
    score.problems = std::move(problems);
    return score;
}

}  // namespace engine
