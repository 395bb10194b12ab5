#pragma once
// Listens to sounds for those who can't: the check of the assets, and the tool "listen".

#include <string>
#include <string_view>

#include "engine/audio/sound_clip.h"

namespace engine {

class Folder;

struct Heard {
    float seconds = 0;
    float peak = 0;      // 1 is the highest that there is
    float loudness = 0;  // LUFS, on the whole
    float loudest = 0;   // LUFS, of its loudest fifth of a second
    float seam = 0;      // of a loop: the corner where it begins again, beside the sharpest that it has elsewhere
    float end = 0;       // of others: how high it begins or ends, beside its peak
    bool is_loop = false;
};

Heard Listen(SoundClip& clip);
Heard Listen(const Recording& recording, bool is_loop);
Recording PartOf(const Recording& recording, float start, float length);  // seconds

// Silent, cut off, far too loud, or with a click where it begins or ends. Empty when nothing is wrong.
std::string FaultOf(const Heard& heard);

// A piece that turns into another one has as many bars. Empty when it does, or has no twin.
std::string FaultAsTwin(std::string_view name);

void CheckSounds(const Folder& folder);  // loads and hears them all; a log line for each fault

}  // namespace engine
