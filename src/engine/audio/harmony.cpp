/*
 * Turns text into key numbers and chords and back, and converts between keys and Hertz. ReadChord
 * either reads a list of keys through ReadKey or hands a chord name to ReadChordName; both paths
 * take note letters from the front of the text with TakeNote. One table of chord kinds serves the
 * parser and the list of names for messages.
 */
#include "engine/audio/harmony.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"

namespace engine {
namespace {

constexpr int kA4 = 57, kC2 = 24, kC3 = 36;

// Semitones above the root. Chords of four or more notes omit the root, because the bass usually plays it.
struct ChordKind {
    std::string_view name;
    std::vector<int> notes;
};
const std::vector<ChordKind>& ChordKinds() {
    static const std::vector<ChordKind> kinds = {
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},    {"7", {4, 7, 10}},  {"m7", {3, 7, 10}},  {"maj7", {4, 7, 11}},
        {"6", {4, 7, 9}},      {"m6", {3, 7, 9}},   {"9", {2, 4, 10}},  {"5", {0, 7}},       {"add9", {2, 4, 7}},
        {"sus4", {0, 5, 7}},   {"sus2", {0, 2, 7}}, {"dim", {0, 3, 6}}, {"dim7", {3, 6, 9}}, {"m7b5", {3, 6, 10}},
        {"7sus4", {5, 7, 10}}, {"aug", {0, 4, 8}},
    };
    return kinds;
}

// Removes a note like "F#" from the start of the text, and returns it in semitones above C.
std::optional<int> TakeNote(std::string_view& text) {
    constexpr std::string_view letters = "C D EF G A B";  // a letter's index is its number of semitones
    // The gaps in `letters` are spaces, so a space in the text would otherwise pass as a note.
    const size_t letter = text.empty() || text[0] == ' ' ? letters.npos : letters.find(text[0]);
    if (letter == letters.npos) return {};
    text.remove_prefix(1);
    if (!text.starts_with('#') && !text.starts_with('b')) return int(letter);
    const int sign = text[0] == '#' ? 1 : -1;
    text.remove_prefix(1);
    // Not wrapped into the octave: "Cb" gives -1 and "B#" 12, so that ReadKey makes "Cb4" 47, the
    // key of B3.
    return int(letter) + sign;
}

int InOctave(int key) {
    // The 120 keeps the remainder from being negative for keys down to -120: -1 gives 11.
    return (key + 120) % 12;
}

Chord ReadChordName(std::string_view text) {
    const auto root = TakeNote(text);
    const size_t slash = std::min(text.find('/'), text.size());
    const auto kind = std::ranges::find(ChordKinds(), text.substr(0, slash), &ChordKind::name);
    text.remove_prefix(slash);
    std::optional<int> bass = root;
    if (text.starts_with('/')) {
        text.remove_prefix(1);
        bass = TakeNote(text);
    }
    if (!root || !bass || kind == ChordKinds().end() || !text.empty()) return {};
    Chord chord = {kC2 + InOctave(*bass)};
    // "F/A" has root 5 and bass 9: the bass is 24 + 9 = 33, and the keys from 36 up that belong to
    // F major are 36, 41, 45 and 48. Kinds with fewer notes repeat them in higher octaves.
    for (int key = kC3; chord.size() < 5; ++key)
        if (std::ranges::count(kind->notes, InOctave(key - *root))) chord.push_back(key);
    return chord;
}

}  // namespace

std::optional<int> ReadKey(std::string_view text) {
    const auto note = TakeNote(text);
    if (!note || text.size() != 1 || text[0] < '0' || text[0] > '9') return {};
    return *note + 12 * (text[0] - '0');
}

std::string KeyName(int key) {
    constexpr std::string_view names[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
    return std::string(names[InOctave(key)]) + ToText(int(std::floor(float(key) / 12)));
}

float HertzOf(int key) {
    return 440 * std::exp2(float(key - kA4) / 12);
}

int KeyOf(float hertz) {
    return kA4 + int(std::lround(12 * std::log2(hertz / 440)));
}

Chord ReadChord(std::string_view text) {
    // A single key such as "G2" has no plus sign, so it is taken for a chord name and gives an
    // empty chord.
    if (text.find('+') == text.npos) return ReadChordName(text);
    Chord chord;
    for (const std::string& note : Split(text, '+')) {
        const auto key = ReadKey(note);
        if (!key) return {};
        chord.push_back(*key);
    }
    return chord;
}

std::string ChordNames() {
    std::vector<std::string> names;
    for (const ChordKind& kind : ChordKinds())
        if (!kind.name.empty()) names.emplace_back(kind.name);
    return Join(names, " ");
}

// Both chords need at least a bass. A note that already sounds in `now` beats scale counts below
// 1000; on a draw the whole step wins.
int LeadingNote(const Chord& now, const Chord& next, const Scale& scale) {
    const int side = now[0] - next[0] > 2 ? 1 : -1;  // from above if the bass falls by more than two semitones
    const auto fits = [&](int key) {
        const bool sounds = std::ranges::any_of(now, [&](int other) { return InOctave(other - key) == 0; });
        return sounds ? 1000 : scale[size_t(InOctave(key))];
    };
    const int half = next[0] + side, whole = half + side;
    return fits(half) > fits(whole) ? half : whole;
}

}  // namespace engine
