#pragma once
// The tables of the game's sounds: what is heard at each event, and how many at a time.

#include "engine/base/ordered_map.h"
#include "engine/core/object.h"
#include "ui/audio/audio_object.h"

namespace game {

// A row of the table of channels.
struct AudioChannelData {
    std::string Name;
    int Max = 0;  // sounds that it plays at a time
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
    engine::OrderedMap<std::string, std::unique_ptr<AudioObject>> ExternalAudioObjects;  // in bundles, by name
    engine::OrderedMap<AudioChannel, AudioChannelDef> ChannelDefinitions;
    bool IsAudioTableLoaded = false, IsChannelTableLoaded = false;

    engine::Routine LoadTableData();
    engine::Routine LoadAudioTable();
    engine::Routine LoadChannelTable();

    // Null where the tables have none.
    AudioObject* GetAudioObject(SoundEvent ev) const;
    AudioObject* GetExternalAudioObject(const std::string& ev) const;
    const AudioChannelDef* GetChannelDefinition(AudioChannel channel) const;

    void Prepare(SoundEvent ev) const;  // loads the sound, which will be needed soon
    // The player is in this part of the land, or will be soon. Some events have sounds of their own there.
    static constexpr int kArena = -1;  // lies in none
    void GoTo(int part);

    // The clips of a screen come when it is entered. They are marked when it is left, and those that no other screen
    // has claimed by then go a little later.
    void LoadObjectsForState(std::string_view state);
    void MarkClipsForUnload(std::string_view state);
    void UnloadObjectsForState(std::string_view state);

    DESCRIBE(AudioTable, base(engine::Component))
};

}  // namespace game
