#include "engine/audio/score.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>
#include <string_view>

#include "engine/base/text.h"

namespace engine {
namespace {

using Words = std::vector<std::string>;
using Chord = std::vector<int>;  // keys

Words SplitToWords(const std::string& text) {
    std::istringstream in(text);
    Words words;
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

// "F#4" as a place on the keyboard.
constexpr int kA4 = 57;
std::optional<int> ReadKey(std::string_view text) {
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
    return key + 12 * (text[0] - '0');
}

float Hertz(int key) {
    return 440 * std::exp2(float(key - kA4) / 12);
}

// A note as written, without its signs.
struct WrittenNote {
    int from = 0, to = 0;
    float loudness = 1;
};

class Player {
public:
    Player(const Score& score, const std::string& name, const ScoreVoice& voice, Performance& out)
        : score_(score), name_(name), voice_(voice), out_(out), played_(out.voices.emplace_back()) {
        const float own_step = voice.step > 0 ? voice.step : score.step;
        step_ = own_step * (score.bpm > 0 ? 60 / score.bpm : 1);
        bar_ = own_step > 0 ? int(std::lround(float(score.bar) * score.step / own_step)) : 0;
    }

    void Play() {
        if (step_ <= 0) return Report("its steps have no length");
        for (const std::string& line : voice_.notes)
            for (const std::string& word : SplitToWords(line)) {
                if (word == "|")
                    CheckBar();
                else
                    PlayStep(word, nullptr);
            }
        if (!voice_.pattern.empty()) PlayPattern();
        out_.length = std::max(out_.length, float(at_) * step_);
    }

private:
    void Report(const std::string& problem) { out_.problems.push_back("voice " + name_ + ": " + problem); }

    void CheckBar() {
        if (bar_ <= 0 || at_ % bar_ == 0) return;
        Report("bar " + std::to_string(at_ / bar_ + 1) + " has " + std::to_string(at_ % bar_) + " steps");
    }

    // The chords of each bar; several share it equally.
    std::vector<std::vector<Chord>> ReadChords() {
        std::vector<std::vector<Chord>> bars;
        for (const std::string& line : score_.chords)
            for (const std::string& bar : Split(line, '|')) {
                std::vector<Chord>& chords = bars.emplace_back();
                for (const std::string& word : SplitToWords(bar)) {
                    Chord& chord = chords.emplace_back();
                    for (const std::string& note : Split(word, '+'))
                        if (const auto key = ReadKey(note))
                            chord.push_back(*key);
                        else
                            Report("unknown note \"" + note + "\" in the chords");
                }
                std::erase(chords, Chord());
                if (chords.empty()) bars.pop_back();
            }
        return bars;
    }

    void PlayPattern() {
        const std::vector<std::vector<Chord>> bars = ReadChords();
        for (int bar = 0; bar < int(bars.size()); ++bar) {
            const Words words = SplitToWords(voice_.pattern[size_t(bar) % voice_.pattern.size()]);
            if (int(words.size()) != bar_) return Report("a pattern has " + std::to_string(words.size()) + " steps");
            const bool rests = voice_.bars.size() == 2 && (bar + 1 < voice_.bars[0] || bar + 1 > voice_.bars[1]);
            PlayBar(rests ? Words(words.size(), ".") : words, bars[size_t(bar)]);
        }
    }

    // A chord's notes end with it: nobody lets a string ring into the next one.
    void PlayBar(const Words& words, const std::vector<Chord>& chords) {
        size_t last = 0;
        for (size_t i = 0; i < words.size(); ++i) {
            const size_t now = i * chords.size() / words.size();
            const size_t change = ((now + 1) * words.size() + chords.size() - 1) / chords.size();
            until_change_ = float(change - i) * step_;
            const bool held_over = words[i] == "-" && now != last;  // then it is played again
            PlayStep(held_over ? words[0] : words[i], &chords[now]);
            last = now;
        }
    }

    void PlayStep(const std::string& word, const Chord* chord) {
        if (word == "-") {
            for (size_t i = held_; i < played_.size(); ++i) played_[i].note.length += step_;
        } else if (word == "." || !Slur(word)) {
            held_ = played_.size();
            if (word != ".")
                for (const std::string& text : Split(word, '+')) PlayNote(text, chord);
        }
        ++at_;
    }

    // Goes over to the note in the same breath as the one before, if it can.
    bool Slur(const std::string& word) {
        const bool begins_bar = bar_ > 0 && at_ % bar_ == 0;
        if (!voice_.slur || begins_bar || played_.size() != held_ + 1) return false;
        const std::optional<WrittenNote> written = ReadNote(word, nullptr);
        if (!written || written->from != written->to) return false;
        Note& note = played_.back().note;
        const float before = note.turns.empty() ? note.to : note.turns.back().to;
        const float next = Hertz(written->from + score_.transpose);
        if (next == before) return false;
        note.turns.push_back({note.length, next});
        note.length += step_;
        return true;
    }

    void PlayNote(const std::string& text, const Chord* chord) {
        const std::optional<WrittenNote> written = ReadNote(text, chord);
        if (!written) return Report("unknown note \"" + text + "\"");
        const float chance = voice_.loose > 0 ? Chance() : 0;
        PlayedNote& played = played_.emplace_back();
        played.start = std::max(0.0f, float(at_) * step_ + chance * voice_.loose);
        played.loudness = written->loudness * (1 + 0.1f * chance);
        played.note = {.from = Hertz(written->from + score_.transpose),
                       .to = Hertz(written->to + score_.transpose),
                       .slide = step_,
                       .length = std::min(voice_.length > 0 ? voice_.length : step_, until_change_)};
    }

    static std::optional<WrittenNote> ReadNote(std::string_view text, const Chord* chord) {
        WrittenNote note;
        for (; text.ends_with('!') || text.ends_with('?'); text.remove_suffix(1))
            note.loudness *= text.back() == '!' ? 1.35f : 0.62f;
        if (chord && !text.empty() && text[0] >= '1' && text[0] <= '9') {
            note.from = (*chord)[std::min(size_t(text[0] - '1'), chord->size() - 1)];
            for (text.remove_prefix(1); text.starts_with('\'') || text.starts_with(','); text.remove_prefix(1))
                note.from += text[0] == '\'' ? 12 : -12;
            note.to = note.from;
            return text.empty() ? std::optional(note) : std::nullopt;
        }
        const size_t slide = text.find('>');
        const auto from = ReadKey(text.substr(0, slide));
        const auto to = slide == text.npos ? from : ReadKey(text.substr(slide + 1));
        if (!from || !to) return {};
        note.from = *from;
        note.to = *to;
        return note;
    }

    float Chance() {  // -1 to 1, the same each time
        random_ = random_ * 1664525 + 1013904223;
        return float(int32_t(random_)) / 2147483648.0f;
    }

    const Score& score_;
    const std::string& name_;
    const ScoreVoice& voice_;
    Performance& out_;
    std::vector<PlayedNote>& played_;
    float step_ = 0;  // seconds
    int bar_ = 0;     // its own steps
    int at_ = 0;
    size_t held_ = 0;            // the first of the notes that "-" holds on
    float until_change_ = 1000;  // seconds to the next chord
    uint32_t random_ = 99;
};

}  // namespace

Performance Perform(const Score& score) {
    Performance out;
    out.voices.reserve(score.voices.Size());
    if (score.voices.Size() == 0) out.problems.push_back("it has no voices");
    for (const auto& [name, voice] : score.voices) Player(score, name, voice, out).Play();
    return out;
}

}  // namespace engine
