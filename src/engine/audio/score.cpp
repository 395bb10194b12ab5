#include "engine/audio/score.h"

#include <nlohmann/json.hpp>
#include <ranges>
#include <utility>

#include "engine/base/spelling.h"
#include "engine/data/reader.h"

namespace engine {
namespace {

// A voice can stand there as no more than its notes.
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

// All strains take over what the piece says. So what nobody knows is told here, once, and goes no further.
void LeaveOutUnknown(Json& written, const TypeInfo& type, const std::string& where,
                     std::vector<std::string>& problems) {
    for (size_t i = written.size(); i-- > 0;) {
        const std::string name = std::next(written.begin(), long(i)).key();
        if (type.FindField(name)) continue;
        const std::string meant = DidYouMean(name, std::views::transform(type.Fields(), &Field::key));
        problems.push_back(where + "there is no \"" + name + "\"" + meant);
        written.erase(name);
    }
}
void LeaveOutUnknown(Json& voices, const std::string& where, std::vector<std::string>& problems) {
    for (auto& [name, voice] : voices.items())
        if (IsVoice(name) && voice.is_object())
            LeaveOutUnknown(voice, TypeOf<ScoreVoice>(), "voice " + name + where, problems);
}

// Voices of the piece, and what the strain changes: complete ones.
Json VoicesOf(const Json& strain, const Json& voices) {
    Json all = voices;
    for (const auto& [name, change] : strain.items()) {
        const auto usual = voices.find(name);
        const bool plays_no_more = usual != voices.end() && usual->is_null();
        if (IsVoice(name) && !plays_no_more) ChangeScore(all[name], change);
    }
    Json playing = Json::object();
    for (const auto& [name, voice] : all.items())
        if (!voice.is_null()) playing[name].merge_patch(AsVoice(voice));  // which leaves out what is null in it
    return playing;
}

}  // namespace

void ChangeScore(Json& written, const Json& change) {
    if (written.is_null() || change.is_null() || (!written.is_object() && !change.is_object())) {
        written = change;
        return;
    }
    if (!written.is_object() || !change.is_object()) {
        written = AsVoice(written);
        return ChangeScore(written, AsVoice(change));
    }
    if (change.contains("notes")) written.erase("pattern");
    if (change.contains("pattern")) written.erase("notes");
    for (const auto& [name, value] : change.items()) ChangeScore(written[name], value);
}

Score ReadScore(const Json& description, std::string_view source) {
    Json written = Json::object();
    ChangeScore(written, description);
    std::vector<std::string> problems;
    LeaveOutUnknown(written, TypeOf<Score>(), "", problems);
    Json voices = MembersOf(written, "voices"), strains = MembersOf(written, "strains");
    LeaveOutUnknown(voices, ": ", problems);
    written["voices"] = VoicesOf({}, voices);

    Json known = Json::object();
    for (auto& [name, own] : strains.items()) {
        if (own.is_null()) {
            written["strains"].erase(name);
            continue;
        }
        LeaveOutUnknown(own, ", strain " + name + ": ", problems);
        Json strain = own;
        if (const auto like = own.find("like"); like != own.end()) {
            const auto earlier = like->is_string() ? known.find(like->get<std::string>()) : known.end();
            if (earlier == known.end())
                problems.push_back("strain " + name + ": no strain before it has the name " + like->dump());
            else
                ChangeScore(strain = *earlier, own);
        }
        known[name] = strain;
        Json complete = {{"voices", VoicesOf(strain, voices)}, {"chords", written.value("chords", Json::array())}};
        for (const char* field : {"chords", "level"})
            if (strain.contains(field)) complete[field] = strain[field];
        written["strains"][name] = std::move(complete);
    }

    Exchange reading{.form = Form::Scene, .source = std::string(source)};
    Score score;
    Reader in(written, reading);
    Codec<Score>::Read(score, in);
    score.problems = std::move(problems);
    return score;
}

}  // namespace engine
