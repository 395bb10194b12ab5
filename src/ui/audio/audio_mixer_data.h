#pragma once
// The volume of one group of sounds. The player's setting is saved, even while the group is muted.

#include <string>

#include "engine/data/describe.h"
#include "ui/audio/vocabulary.h"

namespace game {

struct AudioMixerData {
    SoundGroup GroupType = SoundGroup::Invalid;
    std::string MixerGroup;  // the group's name in the engine; empty: the name of GroupType

    // Decibels; -80 is silence.
    float CurrentVolume = 0, PreviousVolume = 0;
    bool IsMuted = false;

    void SetVolume(float vol);  // 0 to 1
    void SetPitch(float pitch);
    void Reset();                  // back to normal volume and pitch: the engine keeps the last values across reloads
    float GetSavedVolume() const;  // 0 to 1
    // Return whether anything changed.
    bool Mute();
    bool Unmute();

    std::string GroupName() const;

private:
    void Apply(float decibels);

    DESCRIBE(AudioMixerData, fields(GroupType, MixerGroup))
};

}  // namespace game
