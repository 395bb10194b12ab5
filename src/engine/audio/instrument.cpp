/*
 * Computes the samples of a note from the parts of an instrument. PlayNote splits the note into
 * strokes for each part, lets PlayPart render each stroke into a buffer of its own, and adds that
 * to the result at the time of the stroke. A part sums decaying tones, reads stored waves or
 * filters random numbers; Shape then applies volume and fades. Lengths are fixed by RingingTime
 * before anything is rendered, because they size the buffers and place the final fade. The
 * renderers work in blocks of kBlock frames and ask PitchAt for the pitch at the start of a block.
 */
#include "engine/audio/instrument.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

// Must stay a multiple of Ringing::kFramesAtOnce, since Ringing::AddTo fills a block in steps of
// that size.
constexpr size_t kBlock = 32;  // frames for which the pitch stays the same
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kThousandth = 6.9f;     // exp(-6.9) is a thousandth
constexpr float kAudibleDecay = 0.8f;   // share of the decay time after which a sound is inaudible
constexpr float kMaxFrequency = 11000;  // Hz; higher partials would only be hiss
constexpr float kLeastRelease = 0.01f;  // seconds; a note that ends abruptly is heard as a click

constexpr float kLongestBlow = 0.12f;  // maximum seconds for which the noise of a hand or mallet is held

class Dice {
public:
    float Next() {
        state_ = state_ * 1664525 + 1013904223;
        // The signed reading of the 32 bits spreads the results evenly between -1 and 1.
        return float(int32_t(state_)) / 2147483648.0f;
    }

private:
    uint32_t state_ = 12345;  // always the same, so that a sound is the same every time it is made
};

// The note that sounds at a certain time, if several are played in one breath. Index 0 is the first of them.
struct Turn {
    size_t index = 0;
    float from = 0, to = 0;  // Hz
    float since = 0;         // seconds since it began
    float slide = 0;         // seconds of the slide to it
};
Turn TurnAt(const Note& note, float time) {
    // The loop needs the turns in order of time, because each takes the target of the one before
    // as its start. With `to` = 440 and turns to 494 at 0.5 s and 523 at 1 s, the time 1.2 gives
    // index 2, from 494 to 523, since 0.2.
    Turn turn{.from = note.to, .to = note.to, .since = time};
    for (const Note::Turn& next : note.turns)
        if (next.at <= time) turn = {turn.index + 1, turn.to, next.to, time - next.at, next.slide};
    return turn;
}

float PitchAt(const InstrumentPart& part, const Note& note, float time) {
    if (part.fixed > 0) return part.fixed;
    if (const Turn turn = TurnAt(note, time); turn.index > 0) {
        // The share of the way still to go, from 1 to 0. Without a slide it shrinks exponentially
        // within a few milliseconds, so that the pitch doesn't jump. As an exponent of the ratio,
        // it makes equal times cover equal musical intervals.
        const float left =
            turn.slide > 0 ? 1 - std::min(turn.since / turn.slide, 1.0f) : std::exp(-turn.since / 0.006f);
        return turn.to * std::pow(turn.from / turn.to, left);
    }
    const float slid = std::min(time / std::max(note.slide, 0.001f), 1.0f);
    // In semitones, hence the division of the cents by 100. A drop of 3 starts the note at
    // 2^(3/12), about 1.19 times its pitch.
    const float higher = part.drop * std::exp(-time / part.drop_time) - part.scoop / 100 * std::exp(-time / 0.035f);
    return note.from * std::pow(note.to / note.from, slid) * std::exp2(higher / 12);
}

float DecayTime(const InstrumentPart& part, const Note& note) {
    const float hz = part.fixed > 0 ? part.fixed : note.from;
    // With a damp of 0.4, a note at 880 Hz rings 0.5^0.4, about 0.76 times as long as A4. The
    // limits keep very low and very high notes from ringing extremely long or short.
    return part.decay * std::pow(440 / std::clamp(hz, 60.0f, 4000.0f), part.damp);
}

float RingingTime(const InstrumentPart& part, const Note& note) {
    const float held = note.length + part.release;
    switch (part.source) {
        case SoundOrigin::Blown:
            return held;
        case SoundOrigin::Noise:
            return part.attack + note.length + part.decay * kAudibleDecay;
        case SoundOrigin::Struck:
            break;
    }
    // A struck part with a release stops at whichever comes first, the end of the held note or its
    // own decay; a release of 0 leaves only the decay.
    const float rings = DecayTime(part, note) * kAudibleDecay;
    return part.release > 0 ? std::min(held, rings) : rings;
}

float ReleaseTime(const InstrumentPart& part) {
    // Noise dies away by its own decay after the note, so its `release` is ignored and only the
    // short fade against clicks remains.
    return part.source == SoundOrigin::Noise ? kLeastRelease : std::max(part.release, kLeastRelease);
}

// ---- Struck ----

struct Partial {
    float multiple, loudness, fading;
};

std::vector<Partial> PartialsOf(const InstrumentPart& part, const Note& note) {
    std::vector<Partial> partials;
    for (const auto& [multiple, loudness, fading] : part.partials) partials.push_back({multiple, loudness, fading});
    if (part.pluck <= 0) return partials;
    // The partials of a string, up to 28 of them and below 7500 Hz. `stiff` stretches the higher
    // ones a little: the tenth lies at 10.06 times the pitch instead of 10. The sine is the share
    // of each partial at the plucked point: a string plucked at 0.5 has practically no even
    // partials.
    for (int n = 1; n <= 28 && note.from * float(n) < 7500; ++n) {
        const float stiff = std::sqrt(1 + 0.00012f * float(n * n));
        const float loudness = std::abs(std::sin(float(n) * kTurn / 2 * part.pluck)) / std::pow(float(n), part.tilt);
        const float fading = 1 + 0.32f * float(n - 1) + note.from * float(n) / 3000;
        partials.push_back({float(n) * stiff, loudness * 1.4f, fading});
    }
    return partials;
}

// A pure, decaying tone: the y coordinate of a point that circles the origin and approaches it. Eight consecutive
// samples are stored and rotated together, because the processor can do that at once.
class Ringing {
public:
    // Only the first sample is set here; SetPitch has to run before the first AddTo to fill in the
    // other seven. Starting at y = 0 lets the tone begin without a jump.
    Ringing(const Partial& partial, int rate) : partial_(partial), rate_(float(rate)) { x_[0] = partial.loudness; }

    void SetPitch(float hz, float decay) {
        const float own = hz * partial_.multiple;
        // The factor per frame that leaves a thousandth after decay / fading seconds: with a decay
        // of 1 s and a fading of 2, after half a second. A tone that is too high gets 0, which
        // puts its point on the origin, so that it is removed after the block and doesn't return
        // if the pitch falls.
        const float left_over = own > kMaxFrequency ? 0 : std::exp(-kThousandth * partial_.fading / (decay * rate_));
        const float step_x = left_over * std::cos(kTurn * own / rate_);
        const float step_y = left_over * std::sin(kTurn * own / rate_);
        // Continues from the current point, so that neither phase nor loudness jumps when the
        // pitch changes.
        float x = x_[0], y = y_[0];
        turn_x_ = 1, turn_y_ = 0;
        for (size_t k = 0; k < kFramesAtOnce; ++k) {
            x_[k] = x, y_[k] = y;
            Turn(x, y, step_x, step_y);
            // After eight rounds this is the rotation by eight frames, which AddTo applies to each
            // stored sample.
            Turn(turn_x_, turn_y_, step_x, step_y);
        }
    }

    void AddTo(std::array<float, kBlock>& heights) {
        for (size_t i = 0; i < kBlock; i += kFramesAtOnce)
            for (size_t k = 0; k < kFramesAtOnce; ++k) {
                heights[i + k] += y_[k];
                Turn(x_[k], y_[k], turn_x_, turn_y_);
            }
    }

    bool IsHeard() const {  // high partials die away long before the note does
        constexpr float least = 1e-5f;
        // Measures the distance from the origin, not y, which passes through zero in every turn
        // even while the tone is loud.
        return x_[0] * x_[0] + y_[0] * y_[0] > least * least;
    }

private:
    static constexpr size_t kFramesAtOnce = 8;

    static void Turn(float& x, float& y, float by_x, float by_y) {
        // Kept apart because the next line still needs the old x.
        const float next = x * by_x - y * by_y;
        y = x * by_y + y * by_x;
        x = next;
    }

    Partial partial_;
    float rate_;
    float x_[kFramesAtOnce] = {}, y_[kFramesAtOnce] = {}, turn_x_ = 1, turn_y_ = 0;
};

void AddStruck(Samples& out, const InstrumentPart& part, const Note& note, int rate) {
    std::vector<Ringing> tones;
    for (const Partial& partial : PartialsOf(part, note)) tones.emplace_back(partial, rate);
    const float decay = DecayTime(part, note);
    // If the pitch stays the same, SetPitch runs for the first block only, which saves a sine, a
    // cosine and an exponential for each tone and block.
    const bool moves = part.fixed == 0 && (note.from != note.to || part.drop != 0 || !note.turns.empty());
    for (size_t block = 0; block < out.size() && !tones.empty(); block += kBlock) {
        if (block == 0 || moves)
            for (const float hz = PitchAt(part, note, float(block) / float(rate)); Ringing & tone : tones)
                tone.SetPitch(hz, decay);
        std::array<float, kBlock> heights = {};
        for (Ringing& tone : tones) tone.AddTo(heights);
        // Dropping silent tones makes long notes cheaper. Once none is left the loop ends, and the
        // rest of `out` stays as it was.
        std::erase_if(tones, [](const Ringing& tone) { return !tone.IsHeard(); });
        const size_t end = std::min(block + kBlock, out.size());
        for (size_t i = block; i < end; ++i) {
            out[i].left += heights[i - block];
            out[i].right += heights[i - block];
        }
    }
}

// ---- Blown ----

float FormantGain(const InstrumentPart& part, float hz) {
    if (part.formants.empty()) return 1;
    float loudness = 0.04f;
    for (const auto& [centre, width, gain] : part.formants) {
        const float off = (hz - centre) / width;
        // A resonance gives its full gain at its centre and half of it one width away. The 0.04
        // above keeps harmonics between the resonances from vanishing.
        loudness += gain / (1 + off * off);
    }
    return loudness;
}

// Returns one period of the wave, at a fixed loudness and without harmonics above 8000 Hz.
constexpr size_t kTurnSize = 1024;
std::vector<float> OneTurn(const InstrumentPart& part, float hz) {
    std::vector<float> harmonics;
    float power = 0;
    for (int n = 1; n <= 40 && hz * float(n) < 8000; ++n) {
        if (!part.harmonics.empty() && size_t(n) > part.harmonics.size()) break;
        const float own = part.harmonics.empty() ? std::pow(float(n), -part.tilt) : part.harmonics[size_t(n - 1)];
        const float loudness = harmonics.emplace_back(own * FormantGain(part, hz * float(n)));
        power += loudness * loudness;
    }
    std::vector<float> turn(kTurnSize + 1);  // the last value repeats the first, for interpolation
    for (size_t n = 0; n < harmonics.size(); ++n) {
        // Dividing by the root of the summed squares gives every wave the same power, however many
        // harmonics it has. The tiny addend avoids a division by zero if all are silent. The
        // starting phases grow with the square of n, so that the harmonics don't all peak
        // together.
        const float loudness = harmonics[n] / std::sqrt(power + 1e-9f), start = float(n * n) * 0.35f;
        for (size_t i = 0; i <= kTurnSize; ++i)
            turn[i] += loudness * std::sin(kTurn * float(n + 1) * float(i) / float(kTurnSize) + start);
    }
    return turn;
}

class Breath {
public:
    explicit Breath(int rate) : steps_(kSampleRate / rate) {}
    float Next() {
        for (int step = 0; step < steps_; ++step) {
            // `high_` follows the random values quickly and `low_` follows it slowly. Their
            // difference lacks both the sharpest hiss and the deep rumble.
            high_ += 0.22f * (dice_.Next() - high_);
            low_ += 0.04f * (high_ - low_);
        }
        return 3 * (high_ - low_);
    }

private:
    const int steps_;  // random values per frame: two at half the rate, or the noise would sound different
    Dice dice_;
    float high_ = 0, low_ = 0;
};

// The waves of all notes in one breath.
using Waves = std::vector<std::vector<float>>;

// Adds one of the players of a note. Each has a place between left (-1) and right (1). The further from the middle, the
// more it is out of tune.
void AddPlayer(Samples& out, const InstrumentPart& part, const Note& note, const Waves& waves, int player, int rate) {
    const float place = part.players == 1 ? 0 : 2 * float(player) / float(part.players - 1) - 1;
    // The squares of both sides add up to 2 / players for any place, so neither the place nor the
    // number of players changes the total power.
    const float to_left = std::sqrt((1 - 0.84f * place) / float(part.players));
    const float to_right = std::sqrt((1 + 0.84f * place) / float(part.players));
    // Players start at different points of the wave, or they would begin as one louder player.
    float at = std::fmod(float(player) * 0.37f, 1.0f) * float(kTurnSize);
    Breath breath(rate);
    for (size_t block = 0; block < out.size(); block += kBlock) {
        const float time = float(block) / float(rate);
        const Turn turn = TurnAt(note, time);
        const float fresh = std::min(turn.since / 0.02f, 1.0f);  // the previous wave gradually turns into this one
        // Index 0 has no predecessor, so it stands in for its own.
        const std::vector<float>&wave = waves[turn.index], &before = waves[turn.index - (turn.index > 0)];

        // Vibrato sets in after 0.18 s and is full at 0.53 s. Without vibrato this is 0, which
        // also switches off the pulsing of the loudness below.
        const float grown = part.vibrato > 0 ? std::clamp((time - 0.18f) / 0.35f, 0.0f, 1.0f) : 0;
        const float swing = std::sin(kTurn * 5.1f * time + float(player)) * grown;
        const float cents = place * part.detune + swing * part.vibrato;
        const float turns = PitchAt(part, note, time) * std::exp2(cents / 1200) / float(rate);
        // At most half a period per frame, so the single subtraction at the end of the loop is
        // enough to bring `at` back into the table.
        const float step = std::min(turns, 0.5f) * float(kTurnSize);
        const size_t end = std::min(block + kBlock, out.size());
        for (size_t i = block; i < end; ++i) {
            const auto index = size_t(at);
            const float between = at - float(index);
            // `index + 1` may be kTurnSize, which is why the table has one value more than a
            // period.
            float height = wave[index] + between * (wave[index + 1] - wave[index]);
            if (turn.index > 0 && fresh < 1) height = before[index] + fresh * (height - before[index]);
            height *= 1 + 0.08f * swing;
            if (part.breath > 0) height += part.breath * breath.Next();
            out[i].left += height * to_left;
            out[i].right += height * to_right;
            at += step;
            if (at >= float(kTurnSize)) at -= float(kTurnSize);
        }
    }
}

void AddBlown(Samples& out, const InstrumentPart& part, const Note& note, int rate) {
    const auto wave = [&](float hz) { return OneTurn(part, part.fixed > 0 ? part.fixed : hz); };
    // One wave for the first note and one for each turn, in the order that TurnAt counts them. The
    // higher end of a slide decides which harmonics fit, so that none passes the limit on the way.
    Waves waves = {wave(std::max(note.from, note.to))};
    for (const Note::Turn& turn : note.turns) waves.push_back(wave(turn.to));
    for (int player = 0; player < part.players; ++player) AddPlayer(out, part, note, waves, player, rate);
}

// ---- Noise ----

// Keeps a band of the noise, or everything below a frequency.
class NoiseFilter {
public:
    // Less resistance means a narrower band: a `narrow` of 0.7 gives 0.65, and 1 gives 0.05. Since
    // a narrow band also rings louder, Next multiplies its result by the resistance.
    explicit NoiseFilter(float narrow) : is_band_(narrow > 0), resist_(is_band_ ? 2 * (1 - narrow) + 0.05f : 1.4f) {}
    float Next(float in, float open) {
        // `low_` has to move first: the line after it subtracts the new value.
        low_ += open * band_;
        band_ += open * (in - low_ - resist_ * band_);
        return is_band_ ? 1.2f * resist_ * band_ : 2 * low_;
    }

private:
    bool is_band_;
    float resist_, low_ = 0, band_ = 0;
};

void AddNoise(Samples& out, const InstrumentPart& part, const Note& note, int rate) {
    Dice dice;
    NoiseFilter left(part.narrow), right(part.narrow);
    const float fading = std::exp(-kThousandth / (std::max(part.decay, 0.001f) * float(rate)));
    float loudness = 1;
    for (size_t block = 0; block < out.size(); block += kBlock) {
        const float time = float(block) / float(rate);
        // Uses kSampleRate instead of `rate`, because the inner loop runs the filters that often
        // per second at either rate. The limit of 9000 Hz keeps the coefficient in the range where
        // the filter doesn't run away.
        const float open = 2 * std::sin(kTurn / 2 * std::min(PitchAt(part, note, time), 9000.0f) / kSampleRate);
        const bool fades = time > part.attack + note.length;
        const size_t end = std::min(block + kBlock, out.size());
        for (size_t i = block; i < end; ++i) {
            SoundFrame noise;
            // Both sides draw from the same dice in turn and so get different numbers, which makes
            // the noise sound wide. Only the result of the last step is kept.
            for (int step = 0; step < kSampleRate / rate; ++step)  // see Breath::steps_
                noise = {left.Next(dice.Next(), open), right.Next(dice.Next(), open)};
            out[i].left += loudness * noise.left;
            out[i].right += loudness * noise.right;
            if (fades) loudness *= fading;
        }
    }
}

// ---- Notes ----

// Fades a note in and out smoothly, and makes it swell if it should.
void Shape(Samples& sound, const InstrumentPart& part, const Note& note, int rate) {
    const float attack = std::max(part.attack, 0.001f) * float(rate), release = ReleaseTime(part) * float(rate);
    const float held = note.length * float(rate);
    for (size_t i = 0; i < sound.size(); ++i) {
        float loudness = part.volume;
        // Half a cosine wave: 0 at the first frame, 0.5 in the middle of the attack and 1 at its
        // end.
        if (float(i) < attack) loudness *= 0.5f - 0.5f * std::cos(kTurn / 2 * float(i) / attack);
        // Reaches 0 exactly at the last frame, so the sound ends without a click wherever
        // RingingTime cut it.
        const float rest = float(sound.size() - 1 - i) / release;
        if (rest < 1) loudness *= rest * rest;
        // Grows from 0.45 to 1.45 times the loudness while the note is held, then stays there.
        if (note.swells) loudness *= 0.45f + std::min(float(i) / held, 1.0f);
        sound[i].left *= loudness;
        sound[i].right *= loudness;
    }
}

void PlayPart(const InstrumentPart& part, const Note& note, int rate, Samples& sound) {
    // Clears the buffer, since the functions below only add to it.
    sound.assign(size_t(std::max(RingingTime(part, note), kLeastRelease) * float(rate)), {});
    switch (part.source) {
        case SoundOrigin::Struck:
            AddStruck(sound, part, note, rate);
            break;
        case SoundOrigin::Blown:
            AddBlown(sound, part, note, rate);
            break;
        case SoundOrigin::Noise:
            AddNoise(sound, part, note, rate);
            break;
    }
    Shape(sound, part, note, rate);
}

// Only blown parts play several notes in one breath. Others start each note separately, unless a slide leads to it.
struct Stroke {
    float at;  // seconds
    Note note;
};
std::vector<Stroke> StrokesOf(const Instrument& instrument, const InstrumentPart& part, const Note& note) {
    std::vector<Stroke> strokes = {{0, note}};
    if (part.source == SoundOrigin::Blown) return strokes;
    strokes[0].note.turns.clear();
    for (const Note::Turn& turn : note.turns) {
        Stroke& last = strokes.back();
        if (turn.slide > 0) {
            // Times in a stroke count from its own start, not from that of the whole note.
            last.note.turns.push_back({turn.at - last.at, turn.to, turn.slide});
            continue;
        }
        // Has to come before push_back, which may move the strokes and leave `last` dangling. A
        // note of 1 s with a turn at 0.4 becomes strokes of 0.4 and 0.6 s; a further turn shortens
        // the second one in the same way.
        last.note.length = turn.at - last.at;
        strokes.push_back({turn.at, {.from = turn.to, .to = turn.to, .length = note.length - turn.at}});
    }
    // Noise beside a struck first part is the blow that strikes it, so it doesn't last as long as
    // the note.
    if (part.source == SoundOrigin::Noise && instrument.front().source == SoundOrigin::Struck)
        for (Stroke& stroke : strokes) stroke.note.length = std::min(stroke.note.length, kLongestBlow);
    return strokes;
}

}  // namespace

float RingingTime(const Instrument& instrument, const Note& note) {
    float longest = 0;
    for (const InstrumentPart& part : instrument)
        for (const Stroke& stroke : StrokesOf(instrument, part, note))
            longest = std::max(longest, stroke.at + RingingTime(part, stroke.note));
    return longest;
}

void PlayNote(const Instrument& instrument, const Note& note, int rate, Samples& sound) {
    thread_local Samples own;
    // The extra time makes room for PlayPart, which renders at least kLeastRelease even if a part
    // rings for less.
    sound.assign(size_t((RingingTime(instrument, note) + kLeastRelease) * float(rate)), {});
    for (const InstrumentPart& part : instrument) {
        for (const Stroke& stroke : StrokesOf(instrument, part, note)) {
            PlayPart(part, stroke.note, rate, own);
            const auto at = size_t(stroke.at * float(rate));
            // `at` lies within the sound because RingingTime covers the start of every stroke; the
            // minimum catches ends that rounding puts a frame too far.
            const size_t count = std::min(own.size(), sound.size() - at);
            for (size_t i = 0; i < count; ++i) {
                sound[at + i].left += own[i].left;
                sound[at + i].right += own[i].right;
            }
        }
    }
}

}  // namespace engine
