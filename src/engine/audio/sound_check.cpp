/*
 * Measures finished sounds and turns the numbers into messages about faults. CheckSounds loads the
 * sounds, has the clips made a few ahead, and passes each through MeasureSound and FaultOf, then
 * through FindTwinFault, which compares scores instead of samples. MeasureSound fills either the
 * seam or the end, depending on whether the sound is a loop, and FaultOf relies on the other
 * staying 0.
 */
#include "engine/audio/sound_check.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/render.h"
#include "engine/audio/sound_table.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace engine {
namespace {

float Height(const SoundFrame& frame) {
    return std::max(std::abs(frame.left), std::abs(frame.right));
}

// Returns how sharply the wave bends at a place. A click is a corner that is sharper than those in the rest of the
// sound.
float CornerAt(const Samples& sound, size_t place) {
    // The places wrap around, so the first frame follows the last one, as in a loop. Heights of
    // 0.1, 0.2, 0.3 lie on a line and give 0, but 0.1, 0.2, 0.1 give 0.2.
    const size_t count = sound.size();
    const SoundFrame before = sound[(place + count - 1) % count], now = sound[place],
                     after = sound[(place + 1) % count];
    return Height({before.left - 2 * now.left + after.left, before.right - 2 * now.right + after.right});
}

float Seam(const Samples& sound) {
    std::vector<float> corners(sound.size());
    for (size_t i = 0; i < sound.size(); ++i) corners[i] = CornerAt(sound, i);
    // Must be read before nth_element reorders the corners. Of 44100 corners, 44 come after
    // `sharp`, so a few hard attacks don't hide a click. A seam of 0.06 against 0.02 gives 3, more
    // than FaultOf allows.
    const float seam = std::max(corners.front(), corners.back());
    const auto sharp = corners.begin() + long(corners.size() * 999 / 1000);
    std::ranges::nth_element(corners, sharp);
    return seam / std::max(*sharp, 1e-4f);
}

}  // namespace

SoundMeasurement MeasureSound(SoundClip& clip) {
    return MeasureSound(clip.Data().Get(), !clip.Family().empty());
}

SoundMeasurement MeasureSound(const Recording& recording, bool is_loop) {
    Samples sound(recording.frames.size());
    std::ranges::transform(recording.frames, sound.begin(), Restore);
    SoundMeasurement heard{.seconds = float(sound.size()) / float(recording.rate), .is_loop = is_loop};
    // The peak stays 0, so FaultOf calls such a sound silent.
    if (sound.size() < 3) return heard;
    for (const SoundFrame& frame : sound) heard.peak = std::max(heard.peak, Height(frame));
    LoudnessMeter meter(recording.rate);
    meter.Measure(sound);
    heard.loudness = meter.Loudness();
    heard.loudest = meter.LoudestMoment();
    if (heard.is_loop)
        heard.seam = Seam(sound);
    else
        heard.end = std::max(Height(sound.front()), Height(sound.back())) / std::max(heard.peak, 1e-4f);
    return heard;
}

// Times beyond the end are cut to it, so a late start gives an empty recording. Times must not be
// negative, as frame numbers are unsigned.
Recording PartOf(const Recording& recording, float start, float length) {
    const auto at = [&](float seconds) {
        return recording.frames.begin() +
               long(std::min(recording.frames.size(), size_t(seconds * float(recording.rate))));
    };
    return {{at(start), at(start + length)}, recording.rate};
}

std::string FaultOf(const SoundMeasurement& heard) {
    if (heard.peak < 0.01f || heard.loudest < -45) return "is silent";
    if (heard.peak > 0.97f) return "is cut off: it is too loud for its kind";
    if (heard.loudest > -9) return "is far too loud";
    if (heard.seam > 2) return "clicks where it begins again";
    if (heard.end > 0.05f) return "clicks where it begins or ends";
    return "";
}

std::string FindTwinFault(std::string_view name) {
    // Counts bars instead of seconds, so the tempo doesn't matter. With 8 steps of 0.5 beats per
    // bar, 24 seconds at 120 bpm are 48 beats, or 12 bars.
    const auto bars = [](const Score& score) {
        const float beats = float(score.bar) * score.step;
        return beats > 0 ? std::lround(Perform(score).length * score.bpm / 60 / beats) : 0;
    };
    const auto own = FindWrittenSound(name);
    if (!own || own->score.twin.empty()) return "";
    const auto other = FindWrittenSound(own->score.twin);
    if (!other) return HasSound(own->score.twin) ? "" : "has no twin " + own->score.twin;
    const long count = bars(own->score), wanted = bars(other->score);
    return count == wanted ? "" : "has " + ToText(count) + " bars, and its twin " + ToText(wanted);
}

void CheckSounds(const Folder& folder) {
    LoadSounds(folder);
    std::vector<std::shared_ptr<SoundClip>> clips;
    for (const std::string& name : SoundNames())
        if (const auto clip = FindSound(name)) clips.push_back(clip);
    for (size_t i = 0; i < clips.size(); ++i) {
        // The job threads work on the next clips while this one is measured. Releasing each clip
        // afterwards keeps finished recordings from piling up in memory.
        for (size_t next = i; next < std::min(i + 8, clips.size()); ++next) clips[next]->Prepare();
        const std::string fault = FaultOf(MeasureSound(*clips[i]));
        for (const std::string& each : {fault, FindTwinFault(clips[i]->Name())})
            if (!each.empty()) LogWarning("Sound " + clips[i]->Name() + " " + each);
        clips[i]->ReleaseData();
    }
}

}  // namespace engine
