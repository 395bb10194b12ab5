/*
 * Turns a score into notes with frequencies and with times in seconds. Perform lists the passages
 * in the order of the form and reads the chords of the whole piece before any note is played,
 * because a player looks ahead to the next chord and uses the scale counted from all of them. It
 * returns early if there are problems by then. Otherwise one Player per voice name plays passage
 * after passage and appends to the shared Performance, in which chords are found by their index in
 * the whole piece. Problems met while playing are collected there too.
 */
#include "engine/audio/performance.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <sstream>
#include <string_view>
#include <tuple>

#include "engine/base/contains.h"
#include "engine/base/text.h"

namespace engine {
namespace {

using Words = std::vector<std::string>;

Words SplitToWords(const std::string& text) {
    std::istringstream in(text);
    Words words;
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

// Returns the words of each bar.
std::vector<Words> SplitToBars(const std::vector<std::string>& lines) {
    // A bar ends at "|" and also at the end of a line. Empty pieces are dropped, so "|" at the
    // edges adds nothing, and a silent bar must contain a word such as ".".
    std::vector<Words> bars;
    for (const std::string& line : lines)
        for (const std::string& text : Split(line, '|'))
            if (Words words = SplitToWords(text); !words.empty()) bars.push_back(std::move(words));
    return bars;
}

// A strain at its place in the piece.
struct Passage {
    const std::string& name;
    const ScoreStrain& strain;
    double start = 0;  // seconds
    size_t bars = 0;
    // For "C | F G" in the first passage this is 0, 1, 3: a bar's chords go from its own element
    // up to the next one.
    std::vector<size_t> first_chords = {};  // indices of each bar's first chord, and of the end; empty: no chords
};

// The signs after a note, or after several notes that sound at the same time.
struct Signs {
    float loudness = 1;
    bool swells = false;
};
// Takes the signs off the end of the text, so that the caller is left with the notes. They
// multiply: "!!" gives 1.35 * 1.35, about 1.82.
Signs TakeSigns(std::string_view& text) {
    Signs signs;
    for (; !text.empty(); text.remove_suffix(1)) {
        if (text.back() == '!')
            signs.loudness *= 1.35f;
        else if (text.back() == '?')
            signs.loudness *= 0.62f;
        else if (text.back() == '<')
            signs.swells = true;
        else
            break;
    }
    return signs;
}

// Plays one voice in all its passages. It is kept between them, so that the random sequence runs
// on and known problems aren't told again. A step strikes notes, prolongs the held ones, turns a
// single held one or rests; held are the notes from held_ to the end of notes_.
class Player {
public:
    Player(const Score& score, std::string name, const Scale& scale, Performance& out)
        : score_(score), name_(std::move(name)), scale_(scale), out_(out) {}

    // Plays a voice in one passage. Returns how many seconds that takes, or 0 if the voice has nothing to play.
    double Play(const Passage& passage, const ScoreVoice& voice) {
        passage_ = &passage;
        voice_ = &voice;
        bar_ = 0;
        CheckManner();
        if (!FindStep()) return 0;
        const bool repeats = voice.notes.empty();
        if (repeats && voice.bars.size() == 2) CheckBars(voice.bars[0], voice.bars[1]);
        const std::vector<Words> bars = ReadBars(repeats ? voice.pattern : voice.notes);
        if (bars.empty()) return 0;
        // FindPart may add a part, which can move the others in memory, so the pointer is fetched
        // anew for each passage. Rest uses it, and keeps a "-" at the start from prolonging a note
        // of the passage before.
        notes_ = &FindPart();
        Rest();
        if (in_bar_ == 0) return PlayBar(bars[0], 0);
        if (!repeats && bars.size() != passage.bars) {
            bar_ = 0;
            Report("has " + ToText(bars.size()) + " bars, and not " + ToText(passage.bars));
        }
        for (size_t bar = 0; bar < std::min(passage.bars, repeats ? passage.bars : bars.size()); ++bar) {
            // The pattern runs from the start of the passage, even while the voice rests: if it
            // has two bars and `bars` is 2 to 5, the voice enters with the pattern's second bar.
            const bool rests =
                repeats && voice.bars.size() == 2 && (int(bar) + 1 < voice.bars[0] || int(bar) + 1 > voice.bars[1]);
            bar_ = bar % bars.size() + 1;
            if (rests)
                Rest();
            else
                PlayBar(bars[bar % bars.size()], bar);
        }
        return double(passage.bars) * bar_length_;
    }

private:
    void Report(const std::string& problem) {
        const std::string bar = bar_ > 0 && in_bar_ > 0 ? ", bar " + ToText(bar_) : "";
        Report(problem, !passage_->name.empty(), bar);
    }
    // Reports a problem once, because the same notes cause the same problem in other strains.
    void Report(const std::string& problem, bool names_strain, const std::string& bar) {
        if (!told_.emplace(bar + problem, voice_->notes, voice_->pattern).second) return;
        const std::string strain = names_strain ? ", strain " + passage_->name : "";
        out_.problems.push_back("voice " + name_ + strain + bar + ": " + problem);
    }

    void CheckManner() {
        const ScoreVoice& voice = *voice_;
        const ScoreVoice* usual = score_.voices.Find(name_);
        const auto report = [&](const auto& field, const std::string& problem) {
            // A value equal to the one in the score's own voice is put down to that voice, so the
            // message doesn't name the strain.
            const bool is_usual = usual && usual->*field == voice.*field;
            Report(problem, !is_usual && !passage_->name.empty(), "");
        };
        if (!voice.notes.empty() && !voice.pattern.empty())
            report(&ScoreVoice::notes, "has notes and a pattern, and can play only one of them");
        if (!voice.bars.empty() && voice.bars.size() != 2)
            report(&ScoreVoice::bars, "\"bars\" must be two numbers, the first and the last bar");
        if (std::abs(voice.pan) > 1) report(&ScoreVoice::pan, "\"pan\" must be between -1 (left) and 1 (right)");
    }

    void CheckBars(int from, int to) {
        if (from < 1 || to < from || size_t(to) > passage_->bars)
            Report("can't play from bar " + ToText(from) + " to " + ToText(to) + " of " + ToText(passage_->bars));
    }

    bool FindStep() {
        const double own_step = voice_->step > 0 ? voice_->step : score_.step,
                     beat = score_.bpm > 0 ? 60 / double(score_.bpm) : 1;
        step_ = own_step * beat;
        // This also ensures that own_step is above 0 before it divides the bar.
        if (step_ < 0.001) return Report("its steps have no length"), false;
        in_bar_ = 0;
        if (score_.bar <= 0) return true;
        const double bar = double(score_.bar) * score_.step;
        in_bar_ = size_t(std::lround(bar / own_step));
        // In a bar of 4 beats, a step of 0.333 gives 12 steps that fill 99.9% and passes; 0.3
        // gives 13 that fill 97.5% and is refused. Afterwards step_ becomes an exact fraction of
        // the bar, so that the difference doesn't add up.
        if (in_bar_ == 0 || in_bar_ > 1000 || std::abs(double(in_bar_) * own_step / bar - 1) > 0.01)
            return Report("its steps don't fill a bar"), false;
        bar_length_ = bar * beat;
        step_ = bar_length_ / double(in_bar_);
        return true;
    }

    // Returns this voice's notes with the current instrument, level and so on. Their loudness is adjusted together.
    std::vector<PlayedNote>& FindPart() {
        ScoreVoice manner = *voice_;
        manner.level += passage_->strain.level;
        // These fields decide whether notes can share a part. Others, such as `slur`, `loose` and
        // `length`, are already worked into the notes.
        const auto sound = [](const ScoreVoice& voice) {
            return std::tie(voice.instrument, voice.level, voice.pan, voice.room, voice.attack, voice.decay);
        };
        for (PlayedVoice& known : out_.voices)
            if (known.name == name_ && sound(known.manner) == sound(manner)) return known.notes;
        return out_.voices.emplace_back(name_, std::move(manner)).notes;
    }

    // Returns the words of each bar, one for each step. If the score has no bars, the first element has all words.
    std::vector<Words> ReadBars(const std::vector<std::string>& lines) {
        std::vector<Words> bars = SplitToBars(lines);
        if (in_bar_ == 0) {
            for (size_t i = 1; i < bars.size(); ++i) bars[0].insert(bars[0].end(), bars[i].begin(), bars[i].end());
            return bars;
        }
        // Checked before the loop, which replaces the "..." with single rests.
        const bool rests_on = !bars.empty() && bars.back().back() == "...";
        for (Words& words : bars) {
            ++bar_;
            // These words fill the bar with their first character: with 8 steps, "C4 --" becomes
            // C4 and seven "-". A bar that is too long isn't cut, so that its size is still
            // reported.
            if (const std::string last = words.back(); last == ".." || last == "--" || last == "...") {
                words.pop_back();
                words.resize(std::max(words.size(), in_bar_), last.substr(0, 1));
            }
            if (words.size() != in_bar_) Report("has " + ToText(words.size()) + " steps, and not " + ToText(in_bar_));
        }
        // The bars after a final "..." are rests up to the end of the passage. A pattern that ends
        // like this is therefore played once and not repeated.
        if (rests_on) bars.resize(std::max(bars.size(), passage_->bars), Words(in_bar_, "."));
        return bars;
    }

    double PlayBar(const Words& words, size_t bar) {
        const double start = passage_->start + double(bar) * bar_length_;
        for (size_t i = 0; i < words.size(); ++i) {
            if (!passage_->first_chords.empty()) {
                const size_t first = passage_->first_chords[bar], count = passage_->first_chords[bar + 1] - first;
                // A step gets the chord that sounds at its start, and the step of the next change
                // is rounded up. With 8 steps and 3 chords, steps 0 to 2 have the first, 3 to 5
                // the second, 6 and 7 the third, and the chords end at steps 3, 6 and 8. `count`
                // isn't 0, because SplitToBars drops empty bars.
                const size_t now = i * count / words.size();
                chord_ = first + now;
                const size_t change = ((now + 1) * words.size() + count - 1) / count;
                chord_ends_ = start + double(change) * step_;
            }
            begins_bar_ = in_bar_ > 0 && i == 0;
            PlayStep(words[i], start + double(i) * step_);
        }
        return double(words.size()) * step_;
    }

    void PlayStep(const std::string& word, double start) {
        const Words parts = Split(word, '/');
        unit_ = float(step_ / double(parts.size()));
        for (size_t i = 0; i < parts.size(); ++i) {
            time_ = start + step_ * double(i) / double(parts.size());
            // A ">" before a note glides to it, while a lone one is a note itself, which ReadPitch
            // finds. Strike comes last, because it takes whatever is left and reports what can't
            // be read.
            if (parts[i] == ".")
                Rest();
            else if (parts[i] == "-")
                Hold();
            else if (parts[i].size() > 1 && parts[i][0] == '>')
                Glide(std::string_view(parts[i]).substr(1));
            else if (!Slur(parts[i]))
                Strike(parts[i]);
            // Notes after the first one in the bar may be slurred, even within the same step.
            begins_bar_ = false;
        }
    }

    void Rest() {
        held_ = notes_->size();
        struck_.clear();
    }

    void Hold() {
        if (struck_.empty()) return Report("\"-\" has nothing to hold");
        // Notes written as numbers follow the harmony, so they are struck again when the chord
        // changes. Keys are compared, not indices, so a chord that is merely repeated doesn't
        // interrupt them.
        if (follows_chord_ && Now() != struck_with_) return Strike(std::string(struck_));
        for (size_t i = held_; i < notes_->size(); ++i) (*notes_)[i].note.length += unit_;
    }

    void Glide(std::string_view text) {
        const auto key = ReadPitch(text);
        if (!key) return Report("unknown note \"" + std::string(text) + "\"");
        if (notes_->size() != held_ + 1)
            return Report("no single note is held that could slide to " + std::string(text));
        Turn(*key, unit_);
    }

    // If the voice slurs, plays the note in the same breath as the previous one. Returns false if it must be struck.
    bool Slur(const std::string& word) {
        // Needs exactly one held note, and doesn't cross a bar line. A word that ReadKey can't
        // read is left to Strike, and so is the pitch that already sounds, because a turn to it
        // would not be heard as a new note.
        if (!voice_->slur || begins_bar_ || notes_->size() != held_ + 1) return false;
        const auto key = ReadKey(word);
        const Note& note = notes_->back().note;
        const float before = note.turns.empty() ? note.to : note.turns.back().to;
        if (!key || Hertz(*key) == before) return false;
        Turn(*key, 0);
        return true;
    }

    void Turn(int key, float slide) {
        Note& note = notes_->back().note;
        // The turn begins where the note ended so far, so it is stored before the note grows: with
        // units of 0.25 s, a note of 0.25 s turns at 0.25 and then lasts 0.5.
        note.turns.push_back({note.length, Hertz(key), slide});
        note.length += unit_;
    }

    void Strike(const std::string& word) {
        held_ = notes_->size();
        struck_ = word;
        // ReadPitch sets this again for notes that depend on the chord.
        follows_chord_ = false;
        std::string_view text = word;
        // Signs at the very end apply to all notes, and those before a "+" to one. In "C4?+E4!"
        // both notes get 1.35, and C4 also 0.62, about 0.84 together.
        const Signs signs = TakeSigns(text);
        for (const std::string& note : Split(text, '+')) PlayNote(note, signs);
        if (follows_chord_) struck_with_ = Now();
    }

    void PlayNote(std::string_view text, const Signs& of_all) {
        const std::string written(text);
        const Signs own = TakeSigns(text);
        const size_t slide = text == ">" ? text.npos : text.find('>');
        const auto from = ReadPitch(text.substr(0, slide));
        const auto to = slide == text.npos ? from : ReadPitch(text.substr(slide + 1));
        if (!from || !to) return Report("unknown note \"" + written + "\"");
        const float chance = voice_->loose > 0 ? Chance() : 0;
        // Must come after ReadPitch, which finds out whether the note follows the chord.
        const float longest = follows_chord_ ? float(chord_ends_ - time_) : 1000;  // notes of a chord end with it
        PlayedNote& played = notes_->emplace_back();
        // With a chance of 0.5 and `loose` at 0.02, the note comes 0.01 s late and 5% louder. The
        // first notes can't move to before the start of the piece.
        played.start = float(std::max(0.0, time_ + double(chance * voice_->loose)));
        played.loudness = of_all.loudness * own.loudness * (1 + 0.1f * chance);
        played.note = {.from = Hertz(*from),
                       .to = Hertz(*to),
                       .slide = unit_,
                       .length = std::min(voice_->length > 0 ? voice_->length : unit_, longest),
                       .swells = of_all.swells || own.swells};
    }

    // Returns the frequency of a key, transposed. Reports keys that are too low or too high.
    float Hertz(int key) {
        constexpr int lowest = 0, highest = 108;
        // In 64 bits, because a huge "transpose" could overflow an int.
        const int64_t sounds = int64_t(key) + score_.transpose;
        if (sounds >= lowest && sounds <= highest) return HertzOf(int(sounds));
        const bool is_moved = score_.transpose != 0;
        if (!is_moved || out_.problems.empty())  // a wrong "transpose" is reported once, not for each note
            Report(KeyName(key) + " is too " + (sounds < lowest ? "low" : "high") +
                   (is_moved ? " with \"transpose\" " + ToText(score_.transpose) : "") + ": notes go from " +
                   KeyName(lowest) + " to " + KeyName(highest));
        // A usable frequency lets the voice play on, so that further problems are found in the
        // same run.
        return HertzOf(lowest);
    }

    // Reads a note by its name, or by its number in the chord: "1", "3'", "5,".
    std::optional<int> ReadPitch(std::string_view text) {
        const bool is_number = !text.empty() && text[0] >= '1' && text[0] <= '5';
        if (passage_->first_chords.empty() || (!is_number && text != ">")) return ReadKey(text);
        follows_chord_ = true;
        // The next chord may belong to the next passage. After the last chord of the piece, the
        // first one counts as next.
        if (text == ">") return LeadingNote(Now(), out_.chords[(chord_ + 1) % out_.chords.size()].chord, scale_);
        // A number beyond the chord's size gives its last note: in the chord 0 4 7, "5" is 7, and
        // "3'" is 7 + 12 = 19.
        int key = Now()[std::min(size_t(text[0] - '1'), Now().size() - 1)];
        for (text.remove_prefix(1); text.starts_with('\'') || text.starts_with(','); text.remove_prefix(1))
            key += text[0] == '\'' ? 12 : -12;
        return text.empty() ? std::optional(key) : std::nullopt;
    }

    const Chord& Now() const { return out_.chords[chord_].chord; }

    float Chance() {  // -1 to 1; the sequence is always the same
        // The number is unsigned, so it wraps around on overflow. Read as signed and divided by
        // 2^31, it covers the range.
        random_ = random_ * 1664525 + 1013904223;
        return float(int32_t(random_)) / 2147483648.0f;
    }

    const Score& score_;
    const std::string name_;
    const Scale& scale_;
    Performance& out_;
    uint32_t random_ = 99;
    // The problems that were reported, with the notes that caused them.
    std::set<std::tuple<std::string, std::vector<std::string>, std::vector<std::string>>> told_;

    // The current position
    const Passage* passage_ = nullptr;
    const ScoreVoice* voice_ = nullptr;
    std::vector<PlayedNote>* notes_ = nullptr;
    size_t in_bar_ = 0;                 // steps of this voice per bar; 0: there are no bars
    double step_ = 0, bar_length_ = 0;  // seconds
    size_t bar_ = 0;                    // for messages: 1 is the first
    double time_ = 0, chord_ends_ = 0;  // seconds
    float unit_ = 0;                    // seconds of the current step, or of one of the notes that share it
    size_t chord_ = 0;
    bool begins_bar_ = false;

    // What "-" prolongs: all notes from this index on, and how they were written
    size_t held_ = 0;
    std::string struck_;
    bool follows_chord_ = false;  // they contain numbers, so they change with the chord
    Chord struck_with_;           // the chord when they were struck
};

std::vector<Passage> FindPassages(const Score& score, const ScoreStrain& whole, Performance& out) {
    static const std::string no_name;
    if (score.strains.Empty()) return {{no_name, whole}};
    std::vector<Passage> passages;
    if (score.form.empty())
        for (const auto& [name, strain] : score.strains) passages.push_back({name, strain});
    for (const std::string& name : SplitToWords(score.form)) {
        const auto found = std::ranges::find(score.strains, name, [](const auto& entry) { return entry.first; });
        const std::string problem = "there is no strain " + name;
        if (found == score.strains.end() && !Contains(out.problems, problem)) out.problems.push_back(problem);
        // Refers to the name in the score, because the words of the form are gone after the loop.
        // A strain that is named twice becomes two passages.
        if (found != score.strains.end()) passages.push_back({found->first, found->second});
    }
    return passages;
}

// Reads the chords of a strain. Several chords share a bar equally. SetTimes fills in their times.
void ReadChords(Passage& passage, std::set<std::vector<std::string>>& told, Performance& out) {
    const std::vector<Words> bars = SplitToBars(passage.strain.chords);
    // When a strain is repeated, or shares its chords with another, their unknown words are
    // reported only the first time.
    const bool is_told = !told.insert(passage.strain.chords).second;
    for (const Words& words : bars) {
        passage.first_chords.push_back(out.chords.size());
        for (const std::string& word : words) {
            Chord chord = ReadChord(word);
            if (chord.empty() && !is_told) {
                const std::string in = passage.name.empty() ? "" : " in strain " + passage.name;
                out.problems.push_back("unknown chord \"" + word + "\"" + in + "; the endings of chords are " +
                                       ChordNames());
            }
            if (chord.empty()) chord = {0};
            out.chords.push_back({.chord = std::move(chord)});
        }
    }
    if (!bars.empty()) passage.first_chords.push_back(out.chords.size());
    passage.bars = bars.size();
    // Without chords, the voice with the most bars of notes sets the length. Patterns don't count,
    // because they are repeated to fill it.
    if (bars.empty())
        for (const auto& [name, voice] : passage.strain.voices)
            passage.bars = std::max(passage.bars, SplitToBars(voice.notes).size());
}

void SetTimes(const Passage& passage, double bar, std::vector<PlayedChord>& chords) {
    for (size_t i = 0; i + 1 < passage.first_chords.size(); ++i) {
        const size_t first = passage.first_chords[i], count = passage.first_chords[i + 1] - first;
        // Two chords in a bar of 2 s get 1 s each, and the second starts 1 s after the bar does.
        for (size_t k = 0; k < count; ++k) {
            PlayedChord& chord = chords[first + k];
            chord.length = float(bar / double(count));
            chord.start = float(passage.start + bar * (double(i) + double(k) / double(count)));
        }
    }
}

}  // namespace

Performance Perform(const Score& score) {
    Performance out;
    out.problems = score.problems;
    const ScoreStrain whole{.chords = score.chords, .voices = score.voices};
    std::vector<Passage> passages = FindPassages(score, whole, out);
    std::set<std::vector<std::string>> told;
    for (Passage& passage : passages) ReadChords(passage, told, out);
    // Counts how often each of the 12 tones occurs in the chords, whatever the octave. Adding 12
    // keeps keys down to -12 from becoming negative.
    Scale scale = {};
    for (const PlayedChord& chord : out.chords)
        for (const int key : chord.chord) ++scale[size_t(key + 12) % 12];
    if (!out.chords.empty() && score.bar <= 0)
        out.problems.push_back("it has chords, but no \"bar\", the length of a bar");
    if (out.problems.empty() && score.bar > 0 && score.bpm <= 0)
        out.problems.push_back("it has bars, but no \"bpm\", the beats per minute");
    // From here on, chords come with bars, and bars with a tempo.
    if (!out.problems.empty()) return out;

    const double bar = double(score.bar) * score.step * (score.bpm > 0 ? 60 / double(score.bpm) : 1);
    double time = 0;
    std::map<std::string, Player> players;
    for (Passage& passage : passages) {
        passage.start = time;
        SetTimes(passage, bar, out.chords);
        // Is 0 if the score has no bars; then the longest voice sets the length.
        double length = double(passage.bars) * bar;
        for (const auto& [name, voice] : passage.strain.voices) {
            Player& player = players.try_emplace(name, score, name, scale, out).first->second;
            length = std::max(length, player.Play(passage, voice));
        }
        if (length <= 0 && !passage.name.empty()) out.problems.push_back("strain " + passage.name + ": has no bars");
        out.strains.push_back({passage.name, float(time), float(length)});
        time += length;
    }
    out.length = float(time);
    if (out.voices.empty() && out.problems.empty()) out.problems.push_back("it has no voices");
    return out;
}

}  // namespace engine
