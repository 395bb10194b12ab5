/*
 * Renders a score by mixing its voices one after another into shared buffers, then adding the room
 * and bringing the result to its level. Perform supplies timed notes, LengthOf fixes the buffer
 * size, and Band builds each voice alone, because its gain is known once the whole voice has been
 * measured. The finished mix is measured again, scaled, limited and stored. ScoreProblems must
 * come back empty before the other calls, since they look up instruments without checking. One
 * stop flag is shared by all renderings.
 */
#include "engine/audio/render.h"

#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <numbers>
#include <ranges>
#include <set>
#include <span>
#include <utility>

#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/reverb.h"
#include "engine/base/spelling.h"

namespace engine {
namespace {

// ScoreProblems also rejects a length of exactly this many seconds.
constexpr float kMaxLength = 300;  // seconds

// Nothing here sets it back, so renderings that start after StopRendering are abandoned too.
std::atomic<bool> is_stopped = false;

void Add(SoundFrame& to, SoundFrame from, float left, float right) {
    to.left += from.left * left;
    to.right += from.right * right;
}

// Allocates silence. For music it asks for huge pages, because it takes long to get so much memory in small ones.
Samples Silence(size_t frames) {
    constexpr uintptr_t small = 4 << 10, large = 2 << 20;
    Samples silence;
    silence.reserve(frames);
    // madvise needs an address on a page boundary, so the start is rounded up to the next 4 KiB.
    const uintptr_t begin = (uintptr_t(silence.data()) + small - 1) / small * small,
                    end = uintptr_t(silence.data() + frames);
    // This must stand between reserve and resize: resize writes the zeros, and pages touched
    // before the request would already be small ones. Buffers up to about 8 MiB are left alone.
    // The result is ignored because the memory works either way.
    if (end > begin + 4 * large) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
    silence.resize(frames);
    return silence;
}

// Works on a copy, so the shared table stays unchanged. A negative attack or decay keeps the value
// of each part; zero counts as a setting.
Instrument InstrumentOf(const ScoreVoice& voice, const Instruments& instruments) {
    Instrument instrument = instruments.at(voice.instrument);
    for (InstrumentPart& part : instrument) {
        if (voice.attack >= 0) part.attack = voice.attack;
        if (voice.decay >= 0) part.decay = voice.decay;
    }
    return instrument;
}

// Returns for how many seconds the reverberation is heard after a sound. If it is soft, it is inaudible sooner.
float RoomTail(const Score& score) {
    if (score.room <= 0) return 0;
    // A room of 1 gives 45 decibels, so three quarters of room_time, which is the time for a fall
    // of 60. A room of 0.1 is 20 decibels softer and gives 25/60 of it.
    const float decibels = 45 + 20 * std::log10(std::min(score.room, 1.0f));
    return score.room_time * std::max(decibels, 0.0f) / 60;
}

// A loop keeps its written length, because AddAt carries ringing notes round to the start.
// Otherwise the note that ends last decides, which need not be the one that starts last.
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

// Softens tones that are too low for small loudspeakers, and those above `bright`.
class Taste {
public:
    // Both factors depend on the rate, so that the filters act on the same pitches at either rate.
    Taste(float bright, int rate)
        : open_(1 - std::exp(-2 * std::numbers::pi_v<float> * bright / float(rate))),
          rumble_(0.006f * kSampleRate / float(rate)) {}
    SoundFrame operator()(SoundFrame in) {
        return {Next(in.left, low_.left, out_.left), Next(in.right, low_.right, out_.right)};
    }

private:
    float Next(float in, float& low, float& out) const {
        // `low` slowly follows the input and so holds its deep part; `out` then follows what is
        // left after subtracting it. Both carry over from frame to frame, so frames must come in
        // order.
        low += rumble_ * (in - low);
        return out += open_ * (in - low - out);
    }
    float open_, rumble_;
    SoundFrame low_, out_;
};

// Mixes all voices and adds the reverberation. Equal notes of a voice are computed once, however often they occur.
class Band {
public:
    Band(const Score& score, const Instruments& instruments, float length, int rate)
        : score_(score),
          instruments_(instruments),
          rate_(rate),
          all_(Silence(size_t(length * float(rate)))),
          in_room_(Silence(all_.size())),
          own_(Silence(all_.size())),
          is_heard_(size_t(length) + 1) {}

    Samples Play(const std::vector<PlayedVoice>& voices) {
        for (const PlayedVoice& voice : voices) {
            PlayAlone(voice);
            // PlayAlone may have returned halfway, so the unfinished voice must not be joined.
            // Render recognises the empty result.
            if (is_stopped) return {};
            Join(voice.manner);
        }
        Reverb room(score_.room_time, rate_);
        Taste taste(score_.bright, rate_);
        const auto hear = [&](size_t i) {
            SoundFrame frame = all_[i];
            if (score_.room > 0) Add(frame, room.Next(in_room_[i]), score_.room, score_.room);
            return taste(frame);
        };
        // The results of this pass are dropped; it only fills the state of `room` and `taste`. A
        // loop of 10 seconds is heard from second 6, one of 3 seconds from its start.
        if (score_.loop)  // filter its end first, so that the end's reverberation is heard at the start
            for (size_t i = all_.size() - std::min(all_.size(), size_t(4 * rate_)); i < all_.size(); ++i) hear(i);
        for (size_t i = 0; i < all_.size(); ++i) all_[i] = hear(i);
        // Gives the buffer away, so a Band can play once.
        return std::move(all_);
    }

private:
    void PlayAlone(const PlayedVoice& voice) {
        std::map<Note, std::vector<const PlayedNote*>> notes;
        for (const PlayedNote& played : voice.notes) notes[played.note].push_back(&played);
        const Instrument instrument = InstrumentOf(voice.manner, instruments_);
        // The squares of both factors add up to 2, which keeps the power equal wherever the voice
        // stands: 1 and 1 in the middle, 0 and 1.41 at the right edge. Pan must lie between -1 and
        // 1.
        const float left = std::sqrt(1 - voice.manner.pan), right = std::sqrt(1 + voice.manner.pan);
        for (const auto& [note, times] : notes) {
            if (is_stopped) return;
            PlayNote(instrument, note, rate_, sound_);
            for (const PlayedNote* played : times)
                AddAt(size_t(played->start * float(rate_)), played->loudness * left, played->loudness * right);
        }
    }

    // Adds the note to own_. In a loop, notes that ring beyond the end continue at the start.
    void AddAt(size_t place, float left, float right) {
        // Each turn adds the piece that fits before the end of own_. With 100 frames in own_, a
        // note of 30 at place 90 puts 10 at the end and, in a loop, 20 at the start; otherwise
        // those 20 are dropped. A note longer than the loop goes round several times.
        for (std::span<const SoundFrame> rest = sound_; !rest.empty();) {
            if (place >= own_.size() && !score_.loop) return;
            if (place >= own_.size()) place -= own_.size();
            const auto now = rest.first(std::min(rest.size(), own_.size() - place));
            for (size_t i = 0; i < now.size(); ++i) Add(own_[place + i], now[i], left, right);
            // Marks every second the piece touches: at a rate of 100, 100 frames from place 250
            // mark seconds 2 and 3.
            for (size_t second = place / size_t(rate_); second * size_t(rate_) < place + now.size(); ++second)
                is_heard_[second] = true;
            place += now.size();
            rest = rest.subspan(now.size());
        }
    }

    // Adds the finished voice to the mix, as loud as it should be relative to the others.
    void Join(const ScoreVoice& manner) {
        LoudnessMeter meter(rate_);
        for (size_t second = 0; second < is_heard_.size(); ++second)
            if (is_heard_[second])
                meter.Measure(Second(own_, second));
            else
                meter.MeasureSilence(Second(own_, second).size());
        // A voice with level 0 that measures -30 is raised by 10 decibels, to -20.
        const float loudness = FromDecibels(manner.level - 20 - meter.LoudnessWithoutPauses()),
                    in_room = loudness * manner.room;
        for (size_t second = 0; second < is_heard_.size(); ++second) {
            // Clearing marks and frames here leaves own_ silent for the next voice without wiping
            // all of it; unmarked seconds are silent already.
            if (!std::exchange(is_heard_[second], false)) continue;
            const auto own = Second(own_, second), all = Second(all_, second), room = Second(in_room_, second);
            for (size_t i = 0; i < own.size(); ++i) {
                Add(all[i], own[i], loudness, loudness);
                Add(room[i], own[i], in_room, in_room);
                own[i] = {};
            }
        }
    }

    // The last second may be shorter, or empty if the length is a whole number of seconds.
    std::span<SoundFrame> Second(Samples& samples, size_t second) const {
        const size_t from = second * size_t(rate_);
        return std::span(samples).subspan(from, std::min(samples.size() - from, size_t(rate_)));
    }

    const Score& score_;
    const Instruments& instruments_;
    const int rate_;
    // all_ must be declared before in_room_ and own_, which take their size from it when
    // constructed.
    Samples all_, in_room_;
    Samples own_, sound_;         // the current voice, and its current note
    std::vector<char> is_heard_;  // for each second: the current voice has notes there
};

SoundFrame Scaled(SoundFrame frame, float factor) {
    return {frame.left * factor, frame.right * factor};
}

void FadeOutEnd(std::vector<StoredFrame>& recording) {
    const size_t count = std::min(recording.size(), size_t(0.05f * kSampleRate));
    for (size_t i = 0; i < count; ++i) {
        // Counts back from the last frame, which becomes silent; halfway through the fade the
        // factor is 0.5.
        StoredFrame& frame = recording[recording.size() - 1 - i];
        frame = Store(Scaled(Restore(frame), float(i) / float(count)));
    }
}

// Reports a missing instrument once per voice, and names the strain if the instrument was set there.
void CheckInstruments(const Score& score, const Instruments& instruments, std::vector<std::string>& problems) {
    std::set<std::pair<std::string, std::string>> told;
    const auto check = [&](const OrderedMap<std::string, ScoreVoice>& voices, const std::string& strain) {
        for (const auto& [name, voice] : voices) {
            const std::string& wanted = voice.instrument;
            if (instruments.Contains(wanted) || !told.emplace(name, wanted).second) continue;
            // If the score's own voice wants the same instrument, the fault lies there and no
            // strain is named.
            const ScoreVoice* usual = score.voices.Find(name);
            const std::string where = usual && usual->instrument == wanted ? "" : strain;
            const auto names = std::views::keys(instruments);
            problems.push_back("voice " + name + where + ": " +
                               (wanted.empty()
                                    ? "has no instrument"
                                    : "there is no instrument \"" + wanted + "\"" + DidYouMean(wanted, names)));
        }
    };
    if (score.strains.Empty()) check(score.voices, "");
    for (const auto& [name, strain] : score.strains) check(strain.voices, ", strain " + name);
}

}  // namespace

std::vector<std::string> ScoreProblems(const Score& score, const Instruments& instruments) {
    const Performance performance = Perform(score);
    std::vector<std::string> problems = performance.problems;
    CheckInstruments(score, instruments, problems);
    // LengthOf looks up every played instrument, so it must wait until none is missing.
    if (!problems.empty()) return problems;
    const float length = LengthOf(score, performance, instruments);
    if (length <= 0 || length >= kMaxLength) problems.push_back("it has no length, or is too long");
    return problems;
}

float ScoreLength(const Score& score, const Instruments& instruments) {
    return LengthOf(score, Perform(score), instruments);
}

Recording Render(const Score& score, const Instruments& instruments) {
    const Performance performance = Perform(score);
    const float seconds = LengthOf(score, performance, instruments);
    const int rate = seconds > kMaxFullRateLength ? kLongRate : kSampleRate;
    const Samples all = Band(score, instruments, seconds, rate).Play(performance.voices);
    if (all.empty()) return {};

    LoudnessMeter meter(rate);
    meter.Measure(all);
    // A loop is levelled by its loudness as a whole, a single sound by its loudest moment, so that
    // a long quiet end does not raise it.
    const float factor = FromDecibels(score.level - (score.loop ? meter.Loudness() : meter.LoudestMoment()));
    Recording recording{std::vector<StoredFrame>(all.size()), rate};
    for (size_t i = 0; i < all.size(); ++i)
        recording.frames[i] = Store({SoftClip(all[i].left * factor), SoftClip(all[i].right * factor)});
    // A loop must keep its end, or a gap would be heard at each repetition.
    if (!score.loop) FadeOutEnd(recording.frames);
    return recording;
}

void StopRendering() {
    is_stopped = true;
}

float SoftClip(float height) {
    // tanh starts with a slope of 1, so the curve joins the straight part without a kink. For
    // example, 0.95 becomes about 0.84, and -0.95 about -0.84.
    const float over = std::abs(height) - 0.5f;
    return over <= 0 ? height : std::copysign(0.5f + 0.45f * std::tanh(over / 0.45f), height);
}

}  // namespace engine
