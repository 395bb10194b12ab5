/*
 * Performs a score and describes its tune in figures, letters and remarks. AnalyseMusic builds a
 * Musician, which plays a straightened copy of the score and cuts the notes of pitched voices into
 * tones, sorted by start. Read then goes through the strains in playing order and searches the
 * melodies for shrill notes, leaps and dissonances. Bars get their letters from one table for the
 * whole piece, so tunes can be compared across strains. Times are rounded floats, hence the
 * tolerance in comparisons, and a bar must have a length, because times are divided by it.
 */
#include "engine/audio/music_analysis.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/audio/performance.h"
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr float kMaxDissonance = 0.4f;   // seconds
constexpr float kTimeTolerance = 0.01f;  // seconds
constexpr int kSixth = 9, kC7 = 84;

// A single note. Several notes in one breath are several tones.
struct Tone {
    float start, end;  // seconds
    int key;
};

struct Melody {
    std::string name, instrument;
    std::vector<Tone> tones;
    bool Leads() const { return name.starts_with("tune"); }
};

// Returns the score without random timing, and with the tune's notes as long as they are written.
Score AsWritten(Score score) {
    // With `loose` at 0, Perform draws no random offsets. With `length` at 0, a note fills its
    // step, so that detached playing isn't taken for rests. Strains have voices of their own, so
    // these are changed too.
    const auto straighten = [](OrderedMap<std::string, ScoreVoice>& voices) {
        for (auto& [name, voice] : voices) {
            voice.loose = 0;
            if (name.starts_with("tune")) voice.length = 0;
        }
    };
    straighten(score.voices);
    for (auto& [name, strain] : score.strains) straighten(strain.voices);
    return score;
}

// Drums and similar instruments have no definite pitch.
bool HasPitch(const Instrument& instrument) {
    const InstrumentPart& body = instrument.front();
    if (body.source == SoundOrigin::Noise || body.fixed > 0 || body.drop != 0) return false;
    return body.source == SoundOrigin::Blown || body.decay > 0.2f;
}

// Cuts a note at its turns: one that starts at 1 s, lasts 1 s and turns after 0.5 s gives tones
// from 1 to 1.5 and from 1.5 to 2. A slide counts as its target key from its beginning.
std::vector<Tone> TonesOf(const std::vector<PlayedNote>& notes) {
    std::vector<Tone> tones;
    for (const PlayedNote& played : notes) {
        const float end = played.start + played.note.length;
        tones.push_back({played.start, end, KeyOf(played.note.to)});
        for (const Note::Turn& turn : played.note.turns) {
            tones.back().end = played.start + turn.at;
            tones.push_back({played.start + turn.at, end, KeyOf(turn.to)});
        }
    }
    std::ranges::sort(tones, {}, &Tone::start);
    return tones;
}

class Musician {
public:
    // A bar of 8 steps of half a beat has 4 beats; at 120 beats per minute that makes 2 seconds.
    // Without a tempo a beat lasts one second, as in Perform.
    Musician(const Score& score, const Instruments& instruments)
        : score_(score),
          performance_(Perform(AsWritten(score))),
          beats_(float(score.bar) * score.step),
          bar_(beats_ * (score.bpm > 0 ? 60 / score.bpm : 1)) {
        // Perform splits a voice where its sound changes, so several melodies can have the same
        // name. Read doesn't compare those with each other.
        for (const PlayedVoice& voice : performance_.voices)
            if (const Instrument& instrument = instruments.at(voice.manner.instrument); HasPitch(instrument))
                melodies_.push_back({voice.name, voice.manner.instrument, TonesOf(voice.notes)});
    }

    MusicAnalysis Read() {
        for (const PlayedStrain& strain : performance_.strains) ReadOne(strain);
        for (size_t i = 0; i < melodies_.size(); ++i) {
            FindShrillOnes(melodies_[i]);
            if (melodies_[i].Leads()) FindLeaps(melodies_[i].tones);
            for (size_t k = i + 1; k < melodies_.size(); ++k)
                if (melodies_[i].name != melodies_[k].name) FindRubs(melodies_[i], melodies_[k]);
        }
        for (const auto& [name, strain] : score_.strains)
            if (!std::ranges::count(out_.strains, name, &StrainAnalysis::name)) out_.left_out.push_back(name);
        out_.loops = score_.loop;
        return std::move(out_);
    }

private:
    void ReadOne(const PlayedStrain& played) {
        const float end = played.start + played.length;
        StrainAnalysis strain{.name = played.name, .start = played.start, .length = played.length};
        std::vector<Tone> tune;
        for (const Melody& melody : melodies_) {
            if (!melody.Leads()) continue;
            const size_t before = tune.size();
            // The limits are shifted so that rounding can't move a note across a border. For a
            // strain from 8 to 16 s, a tone at 7.995 belongs to it, and one at 15.995 to the next.
            std::ranges::copy_if(melody.tones, std::back_inserter(tune), [&](const Tone& tone) {
                return tone.start > played.start - kTimeTolerance && tone.start < end - kTimeTolerance;
            });
            if (tune.size() > before && strain.leaders.find(melody.instrument) == std::string::npos)
                strain.leaders += (strain.leaders.empty() ? "" : ", ") + melody.instrument;
        }
        std::ranges::sort(tune, {}, &Tone::start);
        for (int bar = 0; bar < int(std::lround(played.length / bar_)); ++bar)
            strain.bars += LetterOf(played.start + float(bar) * bar_);
        strain.rests = 1 - TimeOf(tune) / played.length;
        strain.fits = PartInChords(tune, played);
        if (!tune.empty()) {
            strain.lowest = std::ranges::min(tune, {}, &Tone::key).key;
            strain.highest = std::ranges::max(tune, {}, &Tone::key).key;
        }
        for (const Tone& tone : tune)
            if (const int bar = BarOf(tone.start - played.start) + 1;
                tone.key == strain.highest && !std::ranges::count(strain.highest_in, bar))
                strain.highest_in.push_back(bar);
        out_.strains.push_back(std::move(strain));
    }

    int BarOf(float time) const { return int((time + kTimeTolerance) / bar_); }

    // Overlaps count once: tones from 0 to 2 and from 1 to 3 add 2 and then 1. The tones must be
    // sorted by start.
    static float TimeOf(const std::vector<Tone>& tones) {
        float time = 0, until = 0;
        for (const Tone& tone : tones) {
            time += std::max(0.0f, tone.end - std::max(until, tone.start));
            until = std::max(until, tone.end);
        }
        return time;
    }

    // Returns StrainAnalysis::fits. The first beat is strong; in bars of more than three beats, so is the middle one.
    float PartInChords(const std::vector<Tone>& tune, const PlayedStrain& strain) const {
        // With 4 beats, the second strong beat is at floor(2.5) / 4, half of the bar; with 5, it
        // comes after three beats.
        std::vector<float> strong = {0};
        if (beats_ > 3) strong.push_back(std::floor((beats_ + 1) / 2) / beats_ * bar_);
        int all = 0, fit = 0;
        for (const PlayedChord& chord : performance_.chords) {
            if (chord.start < strain.start - kTimeTolerance ||
                chord.start > strain.start + strain.length - kTimeTolerance)
                continue;
            for (const float beat : strong) {
                // Looks just after the beat, so that a tone that begins there counts and one that
                // ends there doesn't. If chords share a bar, a strong beat goes to the one that
                // sounds then.
                const float time = float(BarOf(chord.start)) * bar_ + beat + kTimeTolerance;
                if (time < chord.start || time > chord.start + chord.length) continue;
                for (const Tone& tone : tune) {
                    if (time < tone.start || time > tone.end) continue;
                    ++all;
                    // The chord has its written keys, but the tones are already transposed. The
                    // remainder makes octaves equal.
                    fit += std::ranges::any_of(chord.chord,
                                               [&](int key) { return (key + score_.transpose - tone.key) % 12 == 0; });
                }
            }
        }
        return all > 0 ? float(fit) / float(all) : 1;
    }

    // Returns a letter for the tune in a bar. If several voices play a tune there, the first one counts.
    char LetterOf(float start) {
        constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
        constexpr float grid = 96;  // positions in a bar
        // Start, length and key. Times are rounded to 96ths of a bar, so that small errors don't
        // make equal bars differ; a quarter of a bar is 24.
        std::vector<std::array<int, 3>> tune;
        for (const Melody& melody : melodies_) {
            if (!melody.Leads() || !tune.empty()) continue;
            for (const Tone& tone : melody.tones) {
                const float at = (tone.start - start) / bar_ * grid;
                if (std::lround(at) < 0 || std::lround(at) >= long(grid)) continue;
                tune.push_back(
                    {int(std::lround(at)), int(std::lround((tone.end - tone.start) / bar_ * grid)), tone.key});
            }
        }
        if (tune.empty()) return '.';
        // The table's size before the insertion is the next free number, so new tunes get a, b, c
        // and so on. After 62 tunes the letters are used again.
        return letters[known_bars_.try_emplace(tune, known_bars_.size()).first->second % letters.size()];
    }

    // Takes the last strain that has begun by then. When a strain is repeated, the same remark has
    // the same text and is kept once.
    void Note(std::vector<std::string>& remarks, float time, const std::string& remark) const {
        std::string where;
        for (const PlayedStrain& strain : performance_.strains)
            if (strain.start <= time + kTimeTolerance)
                where = strain.name + (strain.name.empty() ? "" : " ") + ToText(BarOf(time - strain.start) + 1);
        const std::string text = where + " " + remark;
        if (!std::ranges::count(remarks, text)) remarks.push_back(text);
    }

    void FindShrillOnes(const Melody& melody) {
        for (const Tone& tone : melody.tones)
            if (tone.key > kC7) Note(out_.shrill, tone.start, melody.name + " " + KeyName(tone.key));
    }

    void FindLeaps(const std::vector<Tone>& tones) {
        // A leap is accepted if the next tone goes back by 1 or 2 half tones. After 48 to 58, a 57
        // gives 1 and passes, but a 60 gives -2 and is noted, as is a leap to the last tone. Leaps
        // across a rest are skipped.
        for (size_t i = 1; i < tones.size(); ++i) {
            const Tone &from = tones[i - 1], &to = tones[i];
            const int leap = to.key - from.key;
            if (std::abs(leap) <= kSixth || from.end < to.start - kTimeTolerance) continue;
            const int back = i + 1 < tones.size() ? (to.key - tones[i + 1].key) * (leap > 0 ? 1 : -1) : 0;
            if (back < 1 || back > 2) Note(out_.leaps, to.start, KeyName(from.key) + " " + KeyName(to.key));
        }
    }

    void FindRubs(const Melody& one, const Melody& other) {
        for (const Tone& a : one.tones)
            for (const Tone& b : other.tones) {
                // Octaves matter here: 1 and 13 half tones rub, 25 don't. The tones must also
                // sound together long enough: 0 to 1 s and 0.5 to 2 s share 0.5 s, which is over
                // the limit.
                const int apart = std::abs(a.key - b.key);
                const float begin = std::max(a.start, b.start);
                if ((apart == 1 || apart == 13) && std::min(a.end, b.end) - begin > kMaxDissonance)
                    Note(out_.rubs, begin, one.name + " " + KeyName(a.key) + ", " + other.name + " " + KeyName(b.key));
            }
    }

    const Score& score_;
    const Performance performance_;
    const float beats_, bar_;  // beats and seconds of a bar
    std::vector<Melody> melodies_;
    std::map<std::vector<std::array<int, 3>>, size_t> known_bars_;
    MusicAnalysis out_;
};

}  // namespace

MusicAnalysis AnalyseMusic(const Score& score, const Instruments& instruments) {
    return Musician(score, instruments).Read();
}

}  // namespace engine
