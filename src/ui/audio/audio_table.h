#pragma once
// The tables of the game's sounds: the clips of each event, and how many sounds each channel plays at a time.

#include "engine/base/ordered_map.h"
#include "engine/core/object.h"
#include "ui/audio/audio_object.h"

namespace game {

// A row of the table of channels.
struct AudioChannelData {
    std::string Name;
    int Max = 0;  // how many sounds the channel plays at a time
    std::string Behaviour;
    bool IgnoreListenerPause = false;

    DESCRIBE(AudioChannelData, fields(Name, Max, Behaviour, IgnoreListenerPause))
};

struct AudioChannelDef {
    AudioChannelDef() = default;
    explicit AudioChannelDef(const AudioChannelData& row);

    AudioChannel Type = AudioChannel::Invalid;
    AudioBehaviour Behaviour = AudioBehaviour::Invalid;
    int Max = 0;
    bool IgnoreListenerPause = false;

    bool IsValid() const { return Type != AudioChannel::Invalid && Behaviour != AudioBehaviour::Invalid && Max > 0; }
};

class AudioTable final : public engine::Component {
public:
    engine::OrderedMap<SoundEvent, std::unique_ptr<AudioObject>> AudioObjects;
    engine::OrderedMap<std::string, std::unique_ptr<AudioObject>> ExternalAudioObjects;  // sounds in bundles, by name
    engine::OrderedMap<AudioChannel, AudioChannelDef> ChannelDefinitions;
    bool IsAudioTableLoaded = false, IsChannelTableLoaded = false;

    engine::Routine LoadTableData();
    engine::Routine LoadAudioTable();
    engine::Routine LoadChannelTable();

    // Return null if the tables have no such entry.
    AudioObject* GetAudioObject(SoundEvent ev) const;
    AudioObject* GetExternalAudioObject(const std::string& ev) const;
    const AudioChannelDef* GetChannelDefinition(AudioChannel channel) const;

    void Prepare(SoundEvent ev) const;  // loads a sound that will be needed soon
    static constexpr int kArena = -1;   // the arena lies in no part of the land
    // Switches to the sounds of the part of the land where the player is, or will be soon. Most events sound the same
    // everywhere.
    void GoTo(int part);

    // A screen's clips are loaded while the screen loads, and marked when the next one has opened. A little later, the
    // marked clips are unloaded, unless another screen needs them by then.
    void LoadObjectsForState(std::string_view state);
    void MarkClipsForUnload(std::string_view state);
    void UnloadObjectsForState(std::string_view state);

    DESCRIBE(AudioTable, base(engine::Component))
};

}  // namespace game
