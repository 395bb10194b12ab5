#pragma once
// The sound of one event. It can have several clips, and a volume and pitch that vary a little each time.

#include <memory>
#include <string>
#include <vector>

#include "content/types/sound_event.h"
#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"
#include "online/clock/timer_manager.h"
#include "ui/audio/vocabulary.h"

namespace engine {
class SoundClip;
}

namespace game {

// A row of the table of sounds.
struct AudioObjectData {
    std::string Name;   // the event; for a sound in a bundle, any name
    std::string Paths;  // clips, separated by commas; in a bundle: "folder/bundle/clip", where the folder is ignored
    std::string AudioChannel, SoundGroup, Playlist;
    float Priority = 0;
    float VolMin = 0, VolMax = 0;                // factor, drawn from this range; 1 if VolMax is 0
    float PitchMin = 0, PitchMax = 0;            // likewise
    float RandomTimeMin = 0, RandomTimeMax = 0;  // seconds between two plays of an ambient sound
    std::string BehaviourOverride;               // replaces the behaviour of the channel
    std::string States;                          // screens that need its clips, such as "Map|Hub"; empty: always loaded
    std::string SeasonalPathOverride;            // "clips|from|until"
    std::string LoadType;
    // Clips that replace Paths in some parts of the land, by the number of the part (-1: the arena). The clips of a
    // part take turns.
    engine::OrderedMap<int, std::vector<std::string>> Parts;

    DESCRIBE(AudioObjectData,
             fields(Name, Paths, AudioChannel, SoundGroup, Playlist, Priority, VolMin, VolMax, PitchMin, PitchMax,
                    RandomTimeMin, RandomTimeMax, BehaviourOverride, States, SeasonalPathOverride, LoadType, Parts))
};

class AudioObject final : public engine::RefTarget {
public:
    // A clip of this event. Long clips are loaded when they are needed, and released a minute after their end.
    struct AudioClipWrapper final : engine::RefTarget {
        explicit AudioClipWrapper(std::shared_ptr<engine::SoundClip> clip);

        std::shared_ptr<engine::SoundClip> Clip;
        bool ManualLoad = false;
        bool Loaded = false;
        TimerManager::TimerHandle UnloadHandle;

        void OnPlay(bool looping);  // must be called before each play
        void OnLoopEnd();           // must be called when a loop stops: the clip can't notice that

    private:
        void KeepFor(float seconds);
        void Release();

        int loops_ = 0;  // loops that are playing
    };

    explicit AudioObject(const AudioObjectData& row);

    SoundEvent Type;                 // SoundEvent::Count for sounds in bundles
    std::string Name;                // only set for sounds in bundles
    std::vector<std::string> Paths;  // for the part of the land where the player is
    AudioChannel Channel;
    SoundGroup Group;
    AudioPlaylistType Playlist;
    AudioBehaviour BehaviourOverride;
    AudioLoadType LoadType;
    float Priority, VolMin, VolMax, PitchMin, PitchMax, RandomTimeMin, RandomTimeMax;
    std::vector<std::string> LoadedStates;
    bool Unload = false;  // the player has left the screen that needed the clips
    bool Persistent = false;
    std::vector<std::unique_ptr<AudioClipWrapper>> Clips;

    bool IsValid() const;
    bool IsNeededBy(std::string_view state) const;

    // Each LoadClips() needs its own UnloadClips(); the last one drops the clips. Clips in bundles load in the
    // background, so they aren't there at once.
    void LoadClips();
    void UnloadClips();
    void GoTo(int part);      // switches to the clips of that part of the land
    void TakeTurn(int part);  // makes that part's next clip play from the next GoTo(part) on; saved

    // Return another random value each time, or 1 if the table gives no range.
    float GetVolume() const;
    float GetPitch() const;
    AudioClipWrapper* GetClip();  // picks the next clip; null if there is none

private:
    static std::vector<std::string> CalculatePaths(const AudioObjectData& row);
    void AddClips();
    void DropClips();
    engine::Async<void> LoadFromBundle(std::string clip, std::string bundle);

    const std::vector<std::string> usual_paths_;
    const engine::OrderedMap<int, std::vector<std::string>> parts_;
    AudioClipWrapper* LastClip = nullptr;
    size_t CurrClipIdx = 0;
    int users_ = 0;    // calls of LoadClips() minus calls of UnloadClips()
    int unloads_ = 0;  // number of unloads so far: a clip that arrives from a bundle after an unload is released
};

}  // namespace game
