#include "engine/audio/render.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/room.h"

namespace engine {
namespace {

constexpr float kLongest = 300;  // seconds

void Add(SoundFrame& to, SoundFrame from, float left, float right) {
    to.left += from.left * left;
    to.right += from.right * right;
}

Instrument InstrumentOf(const ScoreVoice& voice, const Instruments& instruments) {
    Instrument instrument = instruments.at(voice.instrument);
    for (InstrumentPart& part : instrument) {
        if (voice.attack >= 0) part.attack = voice.attack;
        if (voice.decay >= 0) part.decay = voice.decay;
    }
    return instrument;
}

// How long the room is heard after a sound: the softer it answers, the sooner it is lost.
float RoomTail(const Score& score) {
    if (score.room <= 0) return 0;
    const float decibels = 45 + 20 * std::log10(std::min(score.room, 1.0f));
    return score.room_time * std::max(decibels, 0.0f) / 60;
}

float LengthOf(const Score& score, const Performance& performance, const Instruments& instruments) {
    if (score.loop) return performance.length;
    float length = 0;
    for (const PlayedVoice& voice : performance.voices) {
        const Instrument instrument = InstrumentOf(voice.manner, instruments);
        for (const PlayedNote& played : voice.notes)
            length = std::max(length, played.start + RingingTime(instrument, played.note));
    }
    return length + RoomTail(score);
}

// What goes beyond the end is lost, or comes back at the start of a loop.
void AddAt(Samples& out, size_t at, const Samples& sound, float left, float right, bool loop) {
    for (const SoundFrame& frame : sound) {
        if (at >= out.size() && !loop) return;
        if (at >= out.size()) at = 0;
        Add(out[at++], frame, left, right);
    }
}

void PlayVoice(Samples& out, const PlayedVoice& voice, const Instruments& instruments, bool loop) {
    const Instrument instrument = InstrumentOf(voice.manner, instruments);
    std::map<Note, Samples> sounds;  // most melodies come back to the same few notes
    const float left = std::sqrt(1 - voice.manner.pan), right = std::sqrt(1 + voice.manner.pan);
    for (const PlayedNote& played : voice.notes) {
        Samples& sound = sounds[played.note];
        if (sound.empty()) sound = PlayNote(instrument, played.note);
        AddAt(out, size_t(played.start * kSampleRate), sound, played.loudness * left, played.loudness * right, loop);
    }
}

// Runs a filter over a sound. That of a loop has heard its end before it begins.
template <class Filter>
void Run(Samples& samples, bool loop, Filter filter) {
    const size_t before = loop ? std::min(samples.size(), size_t(4 * kSampleRate)) : 0;
    for (size_t i = samples.size() - before; i < samples.size(); ++i) filter(samples[i]);
    for (SoundFrame& frame : samples) frame = filter(frame);
}

// Nothing below what a small loudspeaker can do; softer above what is pleasant.
class Taste {
public:
    explicit Taste(float bright) : open_(1 - std::exp(-2 * std::numbers::pi_v<float> * bright / kSampleRate)) {}
    SoundFrame operator()(SoundFrame in) {
        return {Next(in.left, low_.left, out_.left), Next(in.right, low_.right, out_.right)};
    }

private:
    float Next(float in, float& low, float& out) const {
        low += 0.006f * (in - low);
        return out += open_ * (in - low - out);
    }
    float open_;
    SoundFrame low_, out_;
};

void FadeOutEnd(Samples& samples) {
    const size_t count = std::min(samples.size(), size_t(0.05f * kSampleRate));
    for (size_t i = 0; i < count; ++i) {
        SoundFrame& frame = samples[samples.size() - 1 - i];
        const float left_over = float(i) / float(count);
        frame = {frame.left * left_over, frame.right * left_over};
    }
}

}  // namespace

std::vector<std::string> ScoreProblems(const Score& score, const Instruments& instruments) {
    const Performance performance = Perform(score);
    std::vector<std::string> problems = performance.problems;
    for (const PlayedVoice& voice : performance.voices)
        if (const std::string& name = voice.manner.instrument; name.empty())
            problems.push_back("voice " + voice.name + ": has no instrument");
        else if (!instruments.Contains(name))
            problems.push_back("voice " + voice.name + ": there is no instrument \"" + name + "\"");
    if (!problems.empty()) return problems;
    const float length = LengthOf(score, performance, instruments);
    if (length <= 0 || length >= kLongest) problems.push_back("it has no length, or is too long");
    return problems;
}

float ScoreLength(const Score& score, const Instruments& instruments) {
    return LengthOf(score, Perform(score), instruments);
}

Samples Render(const Score& score, const Instruments& instruments) {
    const Performance performance = Perform(score);
    const auto length = size_t(LengthOf(score, performance, instruments) * kSampleRate);
    Samples dry(length), wet(length), own(length);
    for (const PlayedVoice& voice : performance.voices) {
        std::ranges::fill(own, SoundFrame());
        PlayVoice(own, voice, instruments, score.loop);
        const float factor = FromDecibels(voice.manner.level - 20 - LoudnessWhileHeard(own));
        for (size_t k = 0; k < length; ++k) {
            Add(dry[k], own[k], factor, factor);
            Add(wet[k], own[k], factor * voice.manner.room, factor * voice.manner.room);
        }
    }
    if (score.room > 0) {
        Run(wet, score.loop, [room = Room(score.room_time)](SoundFrame in) mutable { return room.Next(in); });
        for (size_t k = 0; k < length; ++k) Add(dry[k], wet[k], score.room, score.room);
    }
    Run(dry, score.loop, Taste(score.bright));
    const float factor = FromDecibels(score.level - (score.loop ? Loudness(dry) : LoudestMoment(dry)));
    for (SoundFrame& frame : dry) frame = {Pressed(frame.left * factor), Pressed(frame.right * factor)};
    if (!score.loop) FadeOutEnd(dry);
    return dry;
}

float Pressed(float height) {
    const float over = std::abs(height) - 0.5f;
    return over <= 0 ? height : std::copysign(0.5f + 0.45f * std::tanh(over / 0.45f), height);
}

}  // namespace engine
