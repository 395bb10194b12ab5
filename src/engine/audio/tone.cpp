/*
 * Computes the samples of a Tone from the notes written in its voices. Each voice is read into
 * notes with a start and a pitch; every different note is rendered once and added wherever it
 * occurs. The sum of all voices then goes through the room, a fade at the end unless it loops, and
 * a limit for the peak. ToneLength sets the size of the buffer beforehand. Descriptions should
 * pass ToneProblem first, because rendering converts lengths to sizes without checking for
 * negative ones, and leaves out unknown waves and notes silently.
 */
#include "engine/audio/tone.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <sstream>
#include <string_view>

#include "engine/audio/room.h"

namespace engine {
namespace {

constexpr float kLongest = 300;  // seconds
constexpr size_t kBlock = 64;    // frames
constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// A sound is a sum of pure tones: each a multiple of the note's frequency, with its loudness, and dying away so many
// times faster than the note. Slightly unequal multiples are what makes a bell a bell.
struct Partial {
    float multiple, loudness, fading;
};
struct Wave {
    std::string_view name;
    std::vector<Partial> partials;
};
const std::array kWaves = {
    Wave{"bell", {{1, 1, 1}, {2, 0.3f, 1.6f}, {3.01f, 0.18f, 2.4f}, {5.43f, 0.06f, 4.5f}}},
    Wave{"pluck", {{1, 1, 1}, {2, 0.45f, 1.6f}, {3, 0.24f, 2.4f}, {4, 0.13f, 3.4f}, {5, 0.07f, 4.5f}, {6, 0.04f, 6}}},
    Wave{"wood", {{1, 1, 1}, {3.93f, 0.22f, 4}, {9.2f, 0.05f, 9}}},
    Wave{"soft", {{1, 0.7f, 1}, {1.004f, 0.4f, 1}, {2, 0.18f, 1.3f}, {3, 0.05f, 1.8f}}},
    Wave{"reed", {{1, 0.8f, 1}, {3, 0.25f, 1.2f}, {5, 0.1f, 1.5f}, {7, 0.05f, 1.9f}}},
    Wave{"sine", {{1, 1, 1}}},
    Wave{"noise", {}},
};

struct Note {
    float start = 0;         // seconds
    float from = 0, to = 0;  // Hz; they differ when it slides
};

const Wave* FindWave(std::string_view name) {
    const auto found = std::ranges::find(kWaves, name, &Wave::name);
    return found == kWaves.end() ? nullptr : &*found;
}

// "F#4" in Hz.
std::optional<float> ReadPitch(std::string_view text) {
    // The place of a letter is its distance from C in semitones, with blanks for the black keys: D
    // is 2, F is 5, B is 11. A blank in the text must be refused, as it would be found here too.
    constexpr std::string_view letters = "C D EF G A B";
    const size_t letter = text.empty() || text[0] == ' ' ? letters.npos : letters.find(text[0]);
    if (letter == letters.npos) return {};
    int key = int(letter);
    text.remove_prefix(1);
    if (text.starts_with('#') || text.starts_with('b')) {
        key += text[0] == '#' ? 1 : -1;
        text.remove_prefix(1);
    }
    if (text.size() != 1 || text[0] < '0' || text[0] > '9') return {};
    key += 12 * (text[0] - '0');
    constexpr int a4 = 57;
    // Each semitone multiplies the frequency by the twelfth root of 2. "F#4" is 5 + 1 + 48 = 54,
    // three below A4, which gives about 370 Hz.
    return 440 * std::exp2(float(key - a4) / 12);
}

std::optional<Note> ReadNote(std::string_view text) {
    const size_t slide = text.find('>');
    const auto from = ReadPitch(text.substr(0, slide));
    // Only the first ">" divides the text, so "C4>E4>G4" is unreadable, as "E4>G4" is no pitch.
    const auto to = slide == text.npos ? from : ReadPitch(text.substr(slide + 1));
    if (!from || !to) return {};
    return Note{.from = *from, .to = *to};
}

struct Melody {
    std::vector<Note> notes;
    int steps = 0;
    std::string unreadable;  // the first word that is no note
};

Melody ReadMelody(const ToneVoice& voice) {
    Melody melody;
    std::istringstream words(voice.notes);
    // Every word takes up a step, even silence or an unreadable one, so the others keep their
    // places. With a step of 0.12, "C5 . E5" has three steps, and E5 starts at 0.24 s. The notes
    // end up in the order of their starts, which ToneLength relies on.
    for (std::string word; words >> word; ++melody.steps) {
        if (word == ".") continue;
        std::istringstream together(word);
        for (std::string text; std::getline(together, text, '+');) {
            std::optional<Note> note = ReadNote(text);
            if (!note && melody.unreadable.empty()) melody.unreadable = text;
            if (!note) continue;
            note->start = float(melody.steps) * voice.step;
            melody.notes.push_back(*note);
        }
    }
    return melody;
}

float NoteLength(const ToneVoice& voice) {
    // Doesn't depend on the step, so a note may ring on while the next ones play.
    return voice.attack + voice.hold + voice.decay;
}

// Pitch and loudness change in steps of a block; within one, this is all that differs from note to note.
struct Moment {
    float frequency;  // Hz
    float fading;     // factor from frame to frame: a thousandth is left when the decay is over
};

Moment MomentOf(const ToneVoice& voice, const Note& note, float time, float fading) {
    // A slide takes one step and then stays at its target. The lower limit avoids a division by
    // zero when the step is 0.
    const float slid = std::min(time / std::max(voice.step, 0.001f), 1.0f);
    const bool fades = time >= voice.attack + voice.hold;
    // The pitch slides by equal ratios, as the ear hears it: halfway from C4 to C5 it is at F#4.
    // Since exp(-6.9) is about 0.001, a partial with a fading of 2 is down to a thousandth after
    // half the decay.
    return {.frequency = note.from * std::pow(note.to / note.from, slid),
            .fading = fades ? std::exp(-6.9f * fading / (std::max(voice.decay, 0.001f) * kSampleRate)) : 1};
}

// A pointer that turns and shrinks; its height is the tone.
void AddPartial(std::vector<float>& sound, const ToneVoice& voice, const Note& note, const Partial& partial) {
    // Starting at height 0 lets the tone begin without a jump.
    float x = partial.loudness, y = 0;
    for (size_t block = 0; block < sound.size(); block += kBlock) {
        const Moment now = MomentOf(voice, note, float(block) / kSampleRate, partial.fading);
        const float angle = kTurn * now.frequency * partial.multiple / kSampleRate;
        if (angle > kTurn * 0.45f) return;  // above what can be heard; it would come back as a low tone
        // Turning and shrinking are one multiplication, so sine and cosine are needed only once a
        // block instead of once a frame.
        const float turn_x = now.fading * std::cos(angle), turn_y = now.fading * std::sin(angle);
        for (size_t i = block; i < std::min(block + kBlock, sound.size()); ++i) {
            sound[i] += y;
            // The new y still needs the old x, so x must not be overwritten yet.
            const float next_x = x * turn_x - y * turn_y;
            y = x * turn_y + y * turn_x;
            x = next_x;
        }
    }
}

// Noise through two low passes, which the note's pitch opens.
void AddNoise(std::vector<float>& sound, const ToneVoice& voice, const Note& note) {
    // The fixed start gives the same noise each time, so a description always renders to the same
    // samples.
    uint32_t random = 1;
    float loudness = 3, first = 0, second = 0;
    for (size_t block = 0; block < sound.size(); block += kBlock) {
        const Moment now = MomentOf(voice, note, float(block) / kSampleRate, 1);
        // The share of the difference that a filter makes up in each frame. At 1 the noise passes
        // unchanged; more would overshoot.
        const float open = std::min(kTurn * now.frequency / kSampleRate, 1.0f);
        for (size_t i = block; i < std::min(block + kBlock, sound.size()); ++i) {
            // Overflow is intended: unsigned numbers wrap around. Read as signed and divided by
            // 2^31, the result lies between -1 and 1.
            random = random * 1664525 + 1013904223;
            first += open * (float(int32_t(random)) / 2147483648.0f - first);
            second += open * (first - second);
            sound[i] += second * loudness;
            loudness *= now.fading;
        }
    }
}

std::vector<float> RenderNote(const ToneVoice& voice, const Wave& wave, const Note& note) {
    std::vector<float> sound(size_t(NoteLength(voice) * kSampleRate));
    if (wave.partials.empty()) AddNoise(sound, voice, note);
    for (const Partial& partial : wave.partials) AddPartial(sound, voice, note, partial);

    // No sound may begin or end with a jump: that is heard as a click.
    const size_t attack = size_t(std::max(voice.attack, 0.001f) * kSampleRate);
    const size_t end = std::min(sound.size(), size_t(0.005f * kSampleRate));
    // The factor rises from 0, and the loop below does the same from the last frame backwards.
    // Both stop at the length of the sound, which can be shorter than the minimum attack or the 5
    // ms at the end.
    for (size_t i = 0; i < std::min(attack, sound.size()); ++i) sound[i] *= float(i) / float(attack);
    for (size_t i = 0; i < end; ++i) sound[sound.size() - 1 - i] *= float(i) / float(end);
    return sound;
}

// What goes beyond the end is lost, or comes back at the start of a loop.
void AddAt(std::vector<float>& out, size_t at, const std::vector<float>& sound, float volume, bool loop) {
    for (const float height : sound) {
        if (at == out.size() && !loop) return;
        // In a loop of 2 s, a note of 0.5 s that starts at 1.8 s puts its last 0.3 s at the
        // beginning. A note longer than the loop goes round several times.
        if (at == out.size()) at = 0;
        out[at++] += height * volume;
    }
}

void AddVoice(std::vector<float>& out, const ToneVoice& voice, bool loop) {
    const Wave* wave = FindWave(voice.wave);
    const Melody melody = ReadMelody(voice);
    // In a loop, a voice repeats after its own steps: one of 4 steps in a loop of 8 equally long
    // ones is added twice. Otherwise the length of the buffer makes the loop below run once for
    // each note.
    const size_t melody_length = loop ? size_t(float(melody.steps) * voice.step * kSampleRate) : out.size();
    // With a length of 0 the loop over the starts would never advance.
    if (!wave || melody_length == 0) return;

    std::map<std::pair<float, float>, std::vector<float>> rendered;  // most melodies come back to the same few notes
    for (const Note& note : melody.notes) {
        // The start isn't part of the key, because RenderNote doesn't use it.
        std::vector<float>& sound = rendered[{note.from, note.to}];
        if (sound.empty()) sound = RenderNote(voice, *wave, note);
        for (size_t start = size_t(note.start * kSampleRate); start < out.size(); start += melody_length)
            AddAt(out, start, sound, voice.volume, loop);
    }
}

void FadeOutEnd(Samples& samples) {
    const size_t count = std::min(samples.size(), size_t(0.05f * kSampleRate));
    for (size_t i = 0; i < count; ++i) {
        SoundFrame& frame = samples[samples.size() - 1 - i];
        const float left_over = float(i) / float(count);
        frame = {frame.left * left_over, frame.right * left_over};
    }
}

void LimitPeak(Samples& samples) {
    constexpr float most = 0.9f;
    // Starting at the limit leaves quieter sounds as they are, with a factor of 1. A peak of 1.8
    // halves every frame, on both sides alike, so the balance stays.
    float peak = most;
    for (const SoundFrame& frame : samples) peak = std::max({peak, std::abs(frame.left), std::abs(frame.right)});
    for (SoundFrame& frame : samples) frame = {frame.left * most / peak, frame.right * most / peak};
}

}  // namespace

std::string ToneProblem(const Tone& tone) {
    if (tone.voices.empty()) return "it has no voices";
    for (const ToneVoice& voice : tone.voices) {
        if (!FindWave(voice.wave)) return "unknown wave \"" + voice.wave + "\"";
        const Melody melody = ReadMelody(voice);
        if (!melody.unreadable.empty()) return "unknown note \"" + melody.unreadable + "\"";
        const float shortest = std::min({voice.step, voice.attack, voice.hold, voice.decay});
        if (shortest < 0 || ToneLength(tone) > kLongest) return "a length is negative or too large";
    }
    // This happens when a tone that doesn't loop has only silence, or when every step of a loop is
    // 0.
    return ToneLength(tone) > 0 ? "" : "it has no length";
}

float ToneLength(const Tone& tone) {
    float length = 0;
    for (const ToneVoice& voice : tone.voices) {
        const Melody melody = ReadMelody(voice);
        // Only the steps count in a loop, since whatever rings longer goes back to its start.
        // Otherwise the last note decides: "E5 G5 C6" with a step of 0.08, an attack of 0.004 and
        // a decay of 0.9 takes 0.16 + 0.904 = 1.064 s, plus the tail of the room.
        if (tone.loop) length = std::max(length, float(melody.steps) * voice.step);
        if (!tone.loop && !melody.notes.empty())
            length = std::max(length, melody.notes.back().start + NoteLength(voice) + RoomTail(tone.room));
    }
    return length;
}

Samples RenderTone(const Tone& tone) {
    std::vector<float> dry(size_t(ToneLength(tone) * kSampleRate));
    for (const ToneVoice& voice : tone.voices) AddVoice(dry, voice, tone.loop);
    Samples samples = InRoom(dry, tone.room, tone.loop);
    // A loop must not fade, or there would be a gap each time it starts again.
    if (!tone.loop) FadeOutEnd(samples);
    // Comes last, because the room can still change the peak.
    LimitPeak(samples);
    return samples;
}

}  // namespace engine
