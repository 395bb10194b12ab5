/*
 * Fills maps of sounds and channels from two JSON files, then answers lookups from them, which
 * give null until the rows are in. Sounds in bundles have a map of their own, which the changes of
 * screen and of the part of the land don't touch. For a screen, clips are loaded, marked and then
 * unloaded; the mark is kept in the sound itself, and an unload skips sounds without it.
 */
#include "ui/audio/audio_table.h"

#include "content/tables/table_file.h"
#include "engine/audio/audio.h"

namespace game {
namespace {

using engine::Routine;

constexpr const char* kAudioTableJsonName = "client/audio_table.json";
constexpr const char* kChannelTableJsonName = "client/channel_table.json";

template <class Row>
struct Rows {
    std::vector<Row> Table;
    DESCRIBE(Rows, fields(Table))
};

template <class Map, class Key>
auto FindIn(const Map& map, const Key& key) {
    const auto* found = map.Find(key);
    return found ? found->get() : nullptr;
}

}  // namespace

AudioChannelDef::AudioChannelDef(const AudioChannelData& row)
    : Type(engine::ParseEnum(row.Name, AudioChannel::Invalid)),
      Behaviour(engine::ParseEnum(row.Behaviour, AudioBehaviour::Invalid)),
      Max(row.Max),
      IgnoreListenerPause(row.IgnoreListenerPause) {}

Routine AudioTable::LoadTableData() {
    co_await LoadAudioTable();
    co_await LoadChannelTable();
}

Routine AudioTable::LoadAudioTable() {
    // The flag is set only after a successful parse, so a failed load can be tried again, while a
    // call after a success doesn't replace objects whose pointers were handed out.
    if (IsAudioTableLoaded) co_return;
    const std::string text = co_await ReadTableFile(kAudioTableJsonName);
    const auto rows = engine::FromJson<Rows<AudioObjectData>>(text, kAudioTableJsonName);
    if (!rows) co_return;
    for (const AudioObjectData& row : rows->Table) {
        auto object = std::make_unique<AudioObject>(row);
        if (!object->IsValid()) continue;
        // Sounds in bundles share the type SoundEvent::Count, so only the name tells them apart.
        // Of two rows with the same key, the later one wins.
        if (object->LoadType == AudioLoadType::AssetBundles)
            ExternalAudioObjects[object->Name] = std::move(object);
        else
            AudioObjects[object->Type] = std::move(object);
    }
    IsAudioTableLoaded = true;
}

Routine AudioTable::LoadChannelTable() {
    if (IsChannelTableLoaded) co_return;
    const std::string text = co_await ReadTableFile(kChannelTableJsonName);
    const auto rows = engine::FromJson<Rows<AudioChannelData>>(text, kChannelTableJsonName);
    if (!rows) co_return;
    // An unknown name or behaviour parses to Invalid; such a row, or one with Max 0, is left out.
    for (const AudioChannelData& row : rows->Table)
        if (const AudioChannelDef definition(row); definition.IsValid())
            ChannelDefinitions[definition.Type] = definition;
    IsChannelTableLoaded = true;
}

AudioObject* AudioTable::GetAudioObject(SoundEvent ev) const {
    return FindIn(AudioObjects, ev);
}

AudioObject* AudioTable::GetExternalAudioObject(const std::string& ev) const {
    return FindIn(ExternalAudioObjects, ev);
}

const AudioChannelDef* AudioTable::GetChannelDefinition(AudioChannel channel) const {
    return ChannelDefinitions.Find(channel);
}

void AudioTable::Prepare(SoundEvent ev) const {
    const AudioObject* object = GetAudioObject(ev);
    if (!object || object->LoadType != AudioLoadType::Resources) return;
    for (const std::string& path : object->Paths)
        if (const auto clip = engine::FindSound(path)) engine::Audio::Prepare(*clip);
}

void AudioTable::GoTo(int part) {
    for (const auto& [ev, object] : AudioObjects) object->GoTo(part);
}

// ---- The clips of screens ----

void AudioTable::LoadObjectsForState(std::string_view state) {
    for (const auto& [ev, object] : AudioObjects) {
        if (!object->IsNeededBy(state)) continue;
        // Clearing the mark rescues shared clips: with States "Map|Hub", loading Hub after Map was
        // marked makes the unload of Map skip this sound.
        object->Unload = false;
        // LoadClips() counts its calls, so a second one here would keep the clips alive after the
        // single UnloadClips() below.
        if (object->Clips.empty()) object->LoadClips();
    }
}

void AudioTable::MarkClipsForUnload(std::string_view state) {
    for (const auto& [ev, object] : AudioObjects)
        if (object->IsNeededBy(state)) object->Unload = true;
}

void AudioTable::UnloadObjectsForState(std::string_view state) {
    for (const auto& [ev, object] : AudioObjects)
        if (object->Unload && object->IsNeededBy(state)) object->UnloadClips();
}

}  // namespace game
