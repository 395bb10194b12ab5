#pragma once
// Measures sounds and finds technical faults, for the check of the assets and for the tool "listen".

#include <string>
#include <string_view>

#include "engine/audio/sound_clip.h"

namespace engine {

class Folder;

struct SoundMeasurement {
    float seconds = 0;
    float peak = 0;      // 1 is the maximum
    float loudness = 0;  // LUFS, on average
    float loudest = 0;   // LUFS, of its loudest fifth of a second
    float seam = 0;      // of a loop: how sharply its wave bends where it repeats, relative to its other sharp bends
    float end = 0;       // of other sounds: level at the beginning or end, relative to the peak
    bool is_loop = false;
};

SoundMeasurement MeasureSound(SoundClip& clip);
SoundMeasurement MeasureSound(const Recording& recording, bool is_loop);
Recording PartOf(const Recording& recording, float start, float length);  // seconds

// Says whether a sound is silent, clipped, far too loud or clicks at its beginning or end. Empty if it is fine.
std::string FaultOf(const SoundMeasurement& heard);

// Returns a message if the piece has a twin that is missing or has a different number of bars, otherwise "".
std::string FindTwinFault(std::string_view name);

void CheckSounds(const Folder& folder);  // loads and measures the sounds in SoundNames(), and logs faults

}  // namespace engine
