#pragma once
// What is heard at one event of the game: one of several clips, a little louder or softer, higher or lower each time.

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
    std::string Name;   // of the event; of a sound in a bundle, any
    std::string Paths;  // clips with commas between them. In a bundle: "any/bundle/clip"
    std::string AudioChannel, SoundGroup, Playlist;
    float Priority = 0;
    float VolMin = 0, VolMax = 0;                // both 0: 1
    float PitchMin = 0, PitchMax = 0;            // the same
    float RandomTimeMin = 0, RandomTimeMax = 0;  // seconds between two sounds of the landscape
    std::string BehaviourOverride;               // of its channel
    std::string States;                          // screens that need its clips, "Map|Hub"; none: they are always there
    std::string SeasonalPathOverride;            // "clips|from|until"
    std::string LoadType;
    // By the number of a part of the land, or -1 in the arena: the clips that are heard there instead. They take turns.
    engine::OrderedMap<int, std::vector<std::string>> Parts;

    DESCRIBE(AudioObjectData,
             fields(Name, Paths, AudioChannel, SoundGroup, Playlist, Priority, VolMin, VolMax, PitchMin, PitchMax,
                    RandomTimeMin, RandomTimeMax, BehaviourOverride, States, SeasonalPathOverride, LoadType, Parts))
};

class AudioObject final : public engine::Mortal {
public:
    // A clip as this event uses it. Long ones are made when they are played, and kept for a minute after their end.
    struct AudioClipWrapper final : engine::Mortal {
        explicit AudioClipWrapper(std::shared_ptr<engine::SoundClip> clip);

        std::shared_ptr<engine::SoundClip> Clip;
        bool ManualLoad = false;
        bool Loaded = false;
        TimerManager::TimerHandle UnloadHandle;

        void OnPlay(bool looping);  // about to be played
        void OnLoopEnd();           // nobody else knows when that is

    private:
        void KeepFor(float seconds);
        void Release();

        int loops_ = 0;  // that are heard
    };

    explicit AudioObject(const AudioObjectData& row);

    SoundEvent Type;                 // Count for what is in a bundle
    std::string Name;                // only of that
    std::vector<std::string> Paths;  // of the place where the player is
    AudioChannel Channel;
    SoundGroup Group;
    AudioPlaylistType Playlist;
    AudioBehaviour BehaviourOverride;
    AudioLoadType LoadType;
    float Priority, VolMin, VolMax, PitchMin, PitchMax, RandomTimeMin, RandomTimeMax;
    std::vector<std::string> LoadedStates;
    bool Unload = false;  // the screen that needed it was left
    bool Persistent = false;
    std::vector<std::unique_ptr<AudioClipWrapper>> Clips;

    bool IsValid() const;
    bool IsNeededBy(std::string_view state) const;

    // Every load counts one user; the clips go with the last one. Those in bundles arrive later.
    void LoadClips();
    void UnloadClips();
    void GoTo(int part);      // from now on it sounds as it does there
    void TakeTurn(int part);  // the next of those clips that take turns there. Kept for the next evening

    // Drawn anew each time.
    float GetVolume() const;
    float GetPitch() const;
    AudioClipWrapper* GetClip();  // the next one; null when there is none

private:
    static std::vector<std::string> CalculatePaths(const AudioObjectData& row);
    void AddClips();
    void DropClips();
    engine::Async<void> LoadFromBundle(std::string clip, std::string bundle);

    const std::vector<std::string> usual_paths_;
    const engine::OrderedMap<int, std::vector<std::string>> parts_;
    AudioClipWrapper* LastClip = nullptr;
    size_t CurrClipIdx = 0;
    int users_ = 0;
    int unloads_ = 0;  // counts them: a clip that arrives after its unloading goes back
};

}  // namespace game
