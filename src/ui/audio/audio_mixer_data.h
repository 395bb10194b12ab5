#pragma once
// How loud one group of sounds is. The player's choice is kept, also while the group is mute.

#include <string>

#include "engine/data/describe.h"
#include "ui/audio/vocabulary.h"

namespace game {

struct AudioMixerData {
    SoundGroup GroupType = SoundGroup::Invalid;
    std::string MixerGroup;  // by which the engine knows it; none: the name of its kind

    // Decibels; -80 is silence.
    float CurrentVolume = 0, PreviousVolume = 0;
    bool IsMuted = false;

    void SetVolume(float vol);  // 0 to 1
    void SetPitch(float pitch);
    void Reset();                  // as loud and fast as ever: the engine remembers what was set
    float GetSavedVolume() const;  // 0 to 1
    // Whether they changed anything.
    bool Mute();
    bool Unmute();

    std::string GroupName() const;

private:
    void Apply(float decibels);

    DESCRIBE(AudioMixerData, fields(GroupType, MixerGroup))
};

}  // namespace game
