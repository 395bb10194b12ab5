#include "engine/audio/render.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <numbers>
#include <utility>

#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/room.h"

namespace engine {
namespace {

constexpr float kLongest = 300;               // seconds
constexpr size_t kSection = 4 * kSampleRate;  // frames

std::atomic<bool> is_stopped = false;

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

// A voice, of which any section can be heard. That of a loop has been played before: its end sounds on in its start.
class Part {
public:
    Part(const PlayedVoice& voice, const Instruments& instruments, size_t loop)
        : instrument_(InstrumentOf(voice.manner, instruments)), loop_(long(loop)) {
        constexpr float left_over = 0.05f;  // seconds: more than rounding takes
        for (const PlayedNote& played : voice.notes)
            notes_.push_back({.note = &played.note,
                              .start = long(played.start * kSampleRate),
                              .length = long((RingingTime(instrument_, played.note) + left_over) * kSampleRate),
                              .left = played.loudness * std::sqrt(1 - voice.manner.pan),
                              .right = played.loudness * std::sqrt(1 + voice.manner.pan)});
    }

    // False when nothing sounds there; then the section stays as it was.
    bool Play(Samples& section, size_t from) {
        if (is_stopped) return false;
        bool sounds = false;
        for (const Ringing& note : notes_)
            for (long start = note.start - long(from); start + note.length > 0; start -= loop_) {
                if (start < long(section.size())) {
                    if (!std::exchange(sounds, true)) std::ranges::fill(section, SoundFrame());
                    AddAt(section, start, note);
                }
                if (loop_ == 0) break;
            }
        for (auto sound = sounds_.begin(); sound != sounds_.end();)
            sound = std::exchange(sound->second.was_heard, false) ? std::next(sound) : sounds_.erase(sound);
        return sounds;
    }

private:
    struct Ringing {
        const Note* note;
        long start, length;  // frames
        float left, right;
    };
    struct Sound {
        Samples samples;
        bool was_heard = false;  // in this section
    };

    void AddAt(Samples& section, long start, const Ringing& note) {
        Sound& sound = sounds_[*note.note];
        if (sound.samples.empty()) sound.samples = PlayNote(instrument_, *note.note);
        sound.was_heard = true;
        const long end = std::min(long(section.size()), start + long(sound.samples.size()));
        for (long i = std::max(start, 0L); i < end; ++i)
            Add(section[size_t(i)], sound.samples[size_t(i - start)], note.left, note.right);
    }

    Instrument instrument_;
    long loop_;  // frames; 0: it isn't one
    std::vector<Ringing> notes_;
    std::map<Note, Sound> sounds_;  // most melodies come back to the same few notes
};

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

// All voices in their room, section by section: as a whole they would take more memory than the game has for music.
class Band {
public:
    Band(const Score& score, const Performance& performance, const Instruments& instruments, size_t length)
        : score_(score), length_(length), room_(score.room_time), taste_(score.bright) {
        for (const PlayedVoice& voice : performance.voices) {
            Player& player = players_.emplace_back(Part(voice, instruments, score.loop ? length : 0));
            player.loudness = FromDecibels(voice.manner.level - 20 - LoudnessOf(player.part));
            player.in_room = player.loudness * voice.manner.room;
        }
        if (score.loop) Play(length - std::min(length, kSection));  // the room has heard its end before it begins
    }

    // To be called for one section after the other.
    const Samples& Play(size_t from) {
        const size_t count = std::min(kSection, length_ - from);
        all_.assign(count, {});
        in_room_.assign(count, {});
        own_.resize(count);
        for (Player& player : players_) {
            if (!player.part.Play(own_, from)) continue;
            for (size_t i = 0; i < count; ++i) {
                Add(all_[i], own_[i], player.loudness, player.loudness);
                Add(in_room_[i], own_[i], player.in_room, player.in_room);
            }
        }
        if (score_.room > 0)
            for (size_t i = 0; i < count; ++i) Add(all_[i], room_.Next(in_room_[i]), score_.room, score_.room);
        for (SoundFrame& frame : all_) frame = taste_(frame);
        return all_;
    }

private:
    struct Player {
        Part part;
        float loudness = 1, in_room = 1;
    };

    float LoudnessOf(Part& part) {
        Ear ear;
        for (size_t from = 0; from < length_; from += kSection) {
            own_.resize(std::min(kSection, length_ - from));
            if (part.Play(own_, from))
                ear.Hear(own_);
            else
                ear.HearNothing(own_.size());
        }
        return ear.WhileHeard();
    }

    const Score& score_;
    const size_t length_;
    Room room_;
    Taste taste_;
    std::vector<Player> players_;
    Samples all_, in_room_, own_;
};

SoundFrame Scaled(SoundFrame frame, float factor) {
    return {frame.left * factor, frame.right * factor};
}

float HighestOf(const Samples& samples) {
    float highest = 0;
    for (const SoundFrame& frame : samples) highest = std::max({highest, std::abs(frame.left), std::abs(frame.right)});
    return highest;
}

void FadeOutEnd(Recording& recording) {
    const size_t count = std::min(recording.size(), size_t(0.05f * kSampleRate));
    for (size_t i = 0; i < count; ++i) {
        StoredFrame& frame = recording[recording.size() - 1 - i];
        frame = Store(Scaled(Restore(frame), float(i) / float(count)));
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

Recording Render(const Score& score, const Instruments& instruments) {
    const Performance performance = Perform(score);
    const auto length = size_t(LengthOf(score, performance, instruments) * kSampleRate);
    Band band(score, performance, instruments, length);

    // How loud it is on the whole shows at the end. Until then each section is stored as high as can be.
    Recording recording(length);
    std::vector<float> heights;
    Ear ear;
    for (size_t from = 0; from < length; from += kSection) {
        const Samples& section = band.Play(from);
        ear.Hear(section);
        const float height = heights.emplace_back(std::max(HighestOf(section), 1e-6f));
        for (size_t i = 0; i < section.size(); ++i) recording[from + i] = Store(Scaled(section[i], 1 / height));
    }
    const float factor = FromDecibels(score.level - (score.loop ? ear.Loudness() : ear.LoudestMoment()));
    for (size_t i = 0; i < length; ++i) {
        const SoundFrame frame = Scaled(Restore(recording[i]), heights[i / kSection] * factor);
        recording[i] = Store({Pressed(frame.left), Pressed(frame.right)});
    }
    if (!score.loop) FadeOutEnd(recording);
    return is_stopped ? Recording() : recording;
}

void StopRendering() {
    is_stopped = true;
}

float Pressed(float height) {
    const float over = std::abs(height) - 0.5f;
    return over <= 0 ? height : std::copysign(0.5f + 0.45f * std::tanh(over / 0.45f), height);
}

}  // namespace engine
