/*
 * Builds the two sound tables for the client, one of events and one of channels, from the rows of
 * the sources. PublishSounds() loads the game's own sounds first, because the checks of clips
 * compare with what the engine then knows. An event is completed with default values, checked,
 * given numbers for the parts of the land and converted with the game's class; the voices of
 * creatures are computed and join the same list. Faults that are reported don't keep the tables
 * from being handed to the publication.
 */
#include "sounds.h"

#include <map>
#include <ranges>

#include "content/types/state_type.h"
#include "engine/audio/sound_table.h"
#include "engine/base/cipher.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "shape.h"
#include "ui/audio/audio_table.h"

namespace builder {
namespace {

constexpr const char* kEvents = "sound/events.json";
constexpr const char* kChannels = "sound/channels.json";

// The endings of the names of a creature's sounds: in the game, and in assets/sounds/creatures.json.
constexpr std::pair<const char*, const char*> kMoments[] = {{"_att_regular", "attack"},
                                                            {"_att_critical", "critical"},
                                                            {"_att_special", "special"},
                                                            {"_going_ko", "ko"},
                                                            {"_going_victorious", "victory"}};

// A missing or empty member passes, so callers need no test for optional ones. If the member isn't
// a string, value() throws, and Try() within ForRows() turns that into a report on the row.
template <class E>
void CheckMember(const char* file, const std::string& place, const Json& row, const char* key) {
    const std::string name = row.value(key, "");
    if (!name.empty() && !engine::ParseEnum<E>(name))
        Report(file, place + "." + key,
               "the game has no \"" + name + "\"" + engine::DidYouMean(name, engine::EnumOf<E>().Names()));
}

bool are_sounds_known = true;  // false if LoadSounds() has found a fault; then unknown names aren't reported

void LoadGameSounds(const engine::Folder& game) {
    are_sounds_known = engine::LoadSounds(game);
    if (!are_sounds_known) Report("assets/sounds", "", "some of these files can't be used, see above");
    std::vector<std::string> silent = engine::SoundNames();
    // Leaves the names that the engine lists but can't find a sound for; they share one report.
    std::erase_if(silent, [](const std::string& name) { return engine::FindSound(name) != nullptr; });
    if (!silent.empty()) Report("assets/sounds", "", "can't be played, see above: " + engine::Join(silent, ", "));
}

void CheckClip(const std::string& place, const std::string& clip) {
    if (are_sounds_known && !engine::HasSound(clip))
        Report(kEvents, place, "there is no sound \"" + clip + "\"" + engine::DidYouMean(clip, engine::SoundNames()));
}

// Checks the sounds of an event, and the screens that need them.
void CheckClips(const std::string& place, const Json& event) {
    // "a,b" is checked as "a" and "b"; empty pieces are dropped.
    for (const std::string& clip : engine::Split(event.value("Paths", ""), ',', engine::Empty::Drop))
        CheckClip(place + ".Paths", clip);
    // Screens come from the game's state types, so they are checked even if the sounds couldn't be
    // loaded.
    for (const std::string& screen : engine::Split(event.value("States", ""), '|', engine::Empty::Drop))
        if (!game::State::Type::Find(screen))
            Report(kEvents, place + ".States", "there is no screen \"" + screen + "\"");
}

// An event can have other sounds in parts of the land. The sources name these parts; this writes their numbers instead,
// which the game needs.
void NumberParts(const std::string& place, const Table& parts, Json& event) {
    if (!event.contains("Parts")) return;
    std::map<std::string, int> numbers = {{"arena", game::AudioTable::kArena}};
    for (const Row& part : parts.rows) numbers[part.name] = part.value.value("PID", 0);
    Json numbered = Json::object();
    for (const auto& [name, clips] : event["Parts"].items()) {
        const auto number = numbers.find(name);
        if (number == numbers.end()) {
            Report(kEvents, place + ".Parts",
                   parts.file + " has no \"" + name + "\"" + engine::DidYouMean(name, std::views::keys(numbers)));
            // Without a number there is no key to write, so this part is left out and the next one
            // is checked.
            continue;
        }
        // The names in a JSON object are texts, so the number 12 becomes "12".
        Json& list = numbered[engine::ToText(number->second)];
        // A single clip can be written without a list: "a" becomes ["a"].
        list = clips.is_array() ? clips : Json::array({clips});
        if (list.empty()) Report(kEvents, place + ".Parts." + name, "this list has no sounds");
        for (const Json& clip : list)  // values of other types are reported when the row is written
            if (clip.is_string()) CheckClip(place + ".Parts." + name, clip.get<std::string>());
    }
    // Replaced only now, because the loop above walks through the old object.
    event["Parts"] = std::move(numbered);
}

// The events are grouped by channel in their file, so the name of a group becomes the AudioChannel
// of its rows.
void AddEvents(Sources& sources, Json& rows) {
    const Table parts = sources.Rows("map/subchapters.json");
    for (const Table& channel : sources.Tables(kEvents))
        ForRows(channel, [&](const Row& row) {
            const std::string place = channel.PlaceOf(row);
            Json event = {{"Name", row.name}, {"AudioChannel", channel.name}, {"LoadType", "Resources"}};
            // The row's own members win over the three values above, so a row can name another
            // channel.
            event.update(row.value);
            CheckMember<game::SoundEvent>(kEvents, place, event, "Name");
            CheckMember<game::AudioChannel>(kEvents, place, event, "AudioChannel");
            CheckMember<game::SoundGroup>(kEvents, place, event, "SoundGroup");
            CheckMember<game::AudioPlaylistType>(kEvents, place, event, "Playlist");
            CheckClips(place, event);
            // Has to come before the conversion below, which must already see numbers in place of
            // names.
            NumberParts(place, parts, event);
            rows.push_back(Of<game::AudioObjectData>()(event, std::string(kEvents) + ": " + place, false));
        });
}

// Adds the sounds of all creatures. Those of one kind share a voice, but some have it a little higher or lower.
void AddVoices(const Table& monsters, Json& rows) {
    for (const Row& row : monsters.rows) {
        const std::string id = row.value.value("MonsterID", "");
        // The hash of the ID picks one of seven steps, so a creature keeps its pitch from build to
        // build: remainder 0 gives 0.94, 3 gives 1.00 and 6 gives 1.06.
        const float pitch = 0.94f + 0.02f * float(engine::Fnv1a32(id) % 7);
        // If a creature has none of these three members, its attack is
        // package/voices/creature_Beast_Inert_DPS_attack.
        const std::string kind = "creature_" + row.value.value("CategoryType", "Beast") + "_" +
                                 row.value.value("ElementType", "Inert") + "_" + row.value.value("Profile", "DPS") +
                                 "_";
        // These rows are built in their final form and don't pass through Of().
        for (const auto& [ending, moment] : kMoments)
            rows.push_back({{"Name", "sfx_" + id + ending},
                            {"Paths", "package/voices/" + kind + moment},
                            {"AudioChannel", "MonsterVO"},
                            {"SoundGroup", "Monsters"},
                            {"PitchMin", pitch - 0.02f},
                            {"PitchMax", pitch + 0.02f},
                            {"LoadType", "AssetBundles"}});
    }
}

}  // namespace

void PublishSounds(Sources& sources, const engine::Folder& game, Publication& publication) {
    LoadGameSounds(game);
    Json events = Json::array(), channels = Json::array();
    AddEvents(sources, events);
    AddVoices(sources.Rows("creatures.json"), events);
    // Unlike an event, a channel doesn't get its Name from the name of the row.
    ForRows(sources.Rows(kChannels), [&](const Row& row) {
        CheckMember<game::AudioChannel>(kChannels, row.name, row.value, "Name");
        CheckMember<game::AudioBehaviour>(kChannels, row.name, row.value, "Behaviour");
        channels.push_back(Of<game::AudioChannelData>()(row.value, std::string(kChannels) + ": " + row.name, false));
    });
    publication.AddText("client/audio_table.json", {{"Table", events}});
    publication.AddText("client/channel_table.json", {{"Table", channels}});
}

}  // namespace builder
