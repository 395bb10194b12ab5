/*
 * Follows scores from their text to their sound. OneVoice builds a score in code and Written reads
 * one from JSON; both can go to Perform, which gives notes with times, to Render, which gives
 * frames, or to ScoreProblems, which gives messages. The helpers turn these results into something
 * easy to compare: Played into short texts, Rendered into samples that Pitch and Loudest measure,
 * and ProblemsOf into one line. Tests of wrong scores compare whole messages, so their wording and
 * order matter.
 */
#include "engine/audio/score.h"

#include <gtest/gtest.h>

#include <cmath>

#include <nlohmann/json.hpp>
#include "engine/audio/loudness.h"
#include "engine/audio/performance.h"
#include "engine/audio/render.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"

using namespace engine;

namespace {

// An instrument that stops with the note, and one that rings on.
const Instruments kInstruments = {{"flute", {{.source = SoundOrigin::Blown, .release = 0.05f, .harmonics = {1}}}},
                                  {"bell", {{.decay = 1, .damp = 0, .release = 0, .partials = {{1, 0.5f, 1}}}}}};

// There is no "bpm" here, so the step is in seconds. The room is 0 to keep echoes out of the
// rests, where some tests expect silence.
Score OneVoice(const std::string& instrument, std::vector<std::string> notes, float step = 0.5f) {
    return {.step = step, .room = 0, .voices = {{"a", {.instrument = instrument, .notes = std::move(notes)}}}};
}

// The text must be valid JSON, because the result of ParseJson is used without a check. Mistakes
// in the score itself are allowed: ScoreProblems reports them later.
Score Written(const char* text) {
    return ReadScore(*ParseJson(text), "test");
}

// Returns the notes of a voice with their seconds: "E4 0.5-1". Further notes in the same breath are added to the text
// of the first: "E4 0.5-2 F4 1".
std::vector<std::string> Played(const Performance& performance, const std::string& voice) {
    EXPECT_EQ(Join(performance.problems, "; "), "");
    std::vector<std::string> played;
    // A voice can appear several times under one name, once for each manner in which it plays, so
    // the loop goes on after the first match.
    for (const PlayedVoice& part : performance.voices)
        for (const PlayedNote& note : part.notes) {
            if (part.name != voice) continue;
            // The times within a note, its length and its turns, count from the start of the note,
            // and are shifted here to count from the start of the score.
            const auto time = [&](float seconds) { return FormatNumber(note.start + seconds, "0.##"); };
            std::string text = KeyName(KeyOf(note.note.from)) + " " + time(0) + "-" + time(note.note.length);
            for (const Note::Turn& turn : note.note.turns) text += " " + KeyName(KeyOf(turn.to)) + " " + time(turn.at);
            played.push_back(text);
        }
    return played;
}
using Notes = std::vector<std::string>;

// The rate of the recording is dropped here. Pitch and Loudest count in kSampleRate, so their
// seconds are right only for scores that are rendered at that rate.
Samples Rendered(const Score& score) {
    const Recording recording = Render(score, kInstruments);
    Samples samples(recording.frames.size());
    std::ranges::transform(recording.frames, samples.begin(), Restore);
    return samples;
}

// Returns the frequency in Hz. Each period crosses zero twice.
float Pitch(const Samples& samples, float from) {
    int crossings = 0;
    const auto first = size_t(from * kSampleRate);
    // Counts over a tenth of a second: 440 Hz gives 88 crossings, and 88 * 10 / 2 = 440. One
    // crossing more or less shifts the result by 5 Hz, so the tests need some tolerance. The
    // samples must reach a tenth of a second beyond "from".
    for (size_t i = first + 1; i < first + kSampleRate / 10; ++i)
        crossings += (samples[i - 1].left < 0) != (samples[i].left < 0);
    return float(crossings) * 10 / 2;
}

float Loudest(const Samples& samples, float from, float to) {
    float loudest = 0;
    // The end is cut to the length of the sound, so a window may reach past it. A window that lies
    // wholly behind the end gives 0.
    for (auto i = size_t(from * kSampleRate); i < std::min(samples.size(), size_t(to * kSampleRate)); ++i)
        loudest = std::max({loudest, std::abs(samples[i].left), std::abs(samples[i].right)});
    return loudest;
}

std::string ProblemsOf(const Score& score) {
    return Join(ScoreProblems(score, kInstruments), "; ");
}

}  // namespace

TEST(Score, NotesHaveTheRightPitchTimeAndLength) {
    const struct {
        const char* note;
        float hertz;
    } cases[] = {{"A4", 440}, {"C4", 261.6f}, {"F#5", 740}, {"Bb3", 233.1f}, {"A3>A4", 330}};
    // Pitch listens from 0.2 to 0.3 s, which is the middle of the half-second note. For the slide
    // A3>A4 that is half way between 220 and 440 Hz.
    for (const auto& [note, hertz] : cases)
        EXPECT_NEAR(Pitch(Rendered(OneVoice("flute", {note})), 0.2f), hertz, 25) << note;

    // With steps of 0.5 s, C5 sounds from 0.5 to 1.5 s, the rest lasts until 2 s, and the chord
    // follows until 2.5 s. The release of the flute is 0.05 s, so it is quiet again by 1.6 s.
    const Score score = OneVoice("flute", {". C5 - .", "C4+E4"});
    const Samples samples = Rendered(score);
    EXPECT_NEAR(float(samples.size()) / kSampleRate, ScoreLength(score, kInstruments), 0.001f);
    EXPECT_EQ(Loudest(samples, 0, 0.5f), 0);
    EXPECT_GT(Loudest(samples, 1.3f, 1.4f), 0.05f) << "\"-\" must hold the note";
    EXPECT_LT(Loudest(samples, 1.6f, 1.9f), 0.01f);
    EXPECT_GT(Loudest(samples, 2.1f, 2.4f), 0.05f);
}

TEST(Score, NumberedNotesFollowTheChords) {
    const Performance performance = Perform(Written(R"({
        "bpm": 60, "step": 1, "bar": 4, "chords": "C3+E3+G3 | A2+C3+E3 F3+A3+C4",
        "voices": {"a": {"pattern": "1 3 2' -"}, "b": {"notes": "1 -- | -- "}, "c": {"notes": ".. | 5, . 1 >"}}
    })"));
    EXPECT_EQ(performance.length, 8);
    // Two chords in a bar of 4 share it, 2 steps each. The third step of bar 2 therefore already
    // has F3+A3+C4, where 2 is A3 and 2' is A4, an octave higher.
    EXPECT_EQ(Played(performance, "a"), (Notes{"C3 0-1", "G3 1-2", "E4 2-4", "A2 4-5", "E3 5-6", "A4 6-8"}));
    EXPECT_EQ(Played(performance, "b"), (Notes{"C3 0-4", "A2 4-6", "F3 6-8"})) << "a held number follows the chord";
    EXPECT_EQ(Played(performance, "c"), (Notes{"E2 4-5", "F3 6-7", "D3 7-8"})) << "the last note must lead back to C3";
}

TEST(Score, ReadsChordNames) {
    const struct {
        const char *name, *notes;
    } cases[] = {{"Gm", "G2+D3+G3+Bb3+D4"},       {"C7", "C2+E3+G3+Bb3+E4"}, {"F/A", "A2+C3+F3+A3+C4"},
                 {"Ebm7", "Eb2+Db3+Gb3+Bb3+Db4"}, {"D5", "D2+D3+A3+D4+A4"},  {"Cb", "B2+Eb3+F#3+B3+Eb4"}};
    // Both spellings become keys before they are compared, so Cb equals a chord written with B. A
    // named chord has five notes, the first of them the bass: for F/A that is A2. The wrong names
    // give an empty chord, and one bad note as in "G2+X" spoils the whole list.
    for (const auto& [name, notes] : cases) EXPECT_EQ(ReadChord(name), ReadChord(notes)) << name;
    for (const char* wrong : {"", "H", "Gx", "G/", "G/H", "G4", "G/A/B", "G2+X"}) EXPECT_TRUE(ReadChord(wrong).empty());
}

TEST(Score, TheLeadingNoteIsAStepFromTheNextBass) {
    // The twelve weights go up in semitones from C: the notes of C major have 9, F# has 1 and the
    // rest 0.
    const Scale c_major = {9, 0, 9, 0, 9, 9, 1, 9, 0, 9, 0, 9};
    const struct {
        const char *now, *next, *step;
    } cases[] = {{"G", "C", "D2"},  {"C", "F", "E2"}, {"D", "G", "F#2"},
                 {"Dm", "G", "F2"}, {"G", "F", "E2"}, {"C", "C", "B1"}};
    // The expected note is one or two semitones from the next bass. Before G it depends on the
    // present chord: D contains F#, so F#2 is right in spite of its low weight, while Dm contains
    // F and leads through F2.
    for (const auto& [now, next, step] : cases)
        EXPECT_EQ(KeyName(LeadingNote(ReadChord(now), ReadChord(next), c_major)), step) << now << " " << next;
}

TEST(Score, DotsAndDashesCanFillTheRestOfABar) {
    const Performance performance = Perform(Written(R"({
        "bpm": 60, "step": 1, "bar": 4, "chords": "C | C | C | C | C | C",
        "voices": {
            "a": {"notes": ["C4 D4 .. | E4 -- | --", "C4/D4 E4/-/F4 - >C4 | ..."]},
            "three": {"step": 1.3333, "notes": ".. | C4 D4 E4 | ..."}
        }
    })"));
    // ".." and "--" fill a bar, and "..." fills the bars that are left, here bars 5 and 6. In bar
    // 4, C4/D4 splits a step into halves and E4/-/F4 into thirds, so E4 holds for two thirds,
    // until 13.67. F4 is held and then slides to C4 at 15 without a new note.
    EXPECT_EQ(Played(performance, "a"),
              (Notes{"C4 0-1", "D4 1-2", "E4 4-12", "C4 12-12.5", "D4 12.5-13", "E4 13-13.67", "F4 13.67-16 C4 15"}));
    // Three steps of 1.3333 come to 3.9999 beats, which must pass as a full bar of 4.
    EXPECT_EQ(Played(performance, "three"), (Notes{"C4 4-5.33", "D4 5.33-6.67", "E4 6.67-8"}));
}

TEST(Score, StrainsComeInTheOrderOfTheForm) {
    const Performance performance = Perform(Written(R"({
        "bpm": 60, "step": 1, "bar": 2, "form": "A B A2 A",
        "strains": {
            "A": {"chords": "C | G", "tune": "C4 D4 | E4 F4"},
            "B": {"chords": "F", "tune": {"level": -3, "notes": "A4 C5"}, "bass": null},
            "A2": {"like": "A", "tune": {"instrument": "bell"}, "drum": "D3 ..."}
        },
        "voices": {"tune": {"instrument": "flute"}, "bass": {"pattern": "1 ."}, "drum": {}}
    })"));
    // A lasts 2 bars of 2 beats and B lasts 1, so A B A2 A takes 4 + 2 + 4 + 4 = 14 seconds at 60
    // beats per minute.
    EXPECT_EQ(performance.length, 14);
    // The null in strain B silences the bass there, which leaves the gap between 4 and 6 seconds.
    EXPECT_EQ(Played(performance, "bass"), (Notes{"C2 0-1", "G2 2-3", "C2 6-7", "G2 8-9", "C2 10-11", "G2 12-13"}));
    EXPECT_EQ(Played(performance, "drum"), Notes{"D3 6-7"});
    std::vector<std::string> parts;
    for (const PlayedVoice& voice : performance.voices)
        if (voice.name == "tune")
            parts.push_back(voice.manner.instrument + ToText(voice.manner.level) + ": " + ToText(voice.notes.size()));
    // Notes with the same manner are gathered in one part even if their strains are apart: both
    // times A is played give 4 + 4 = 8 notes. The other level in B and the other instrument in A2
    // each need a part of their own.
    EXPECT_EQ(parts, (Notes{"flute0: 8", "flute-3: 2", "bell0: 4"}));
}

TEST(Score, SlurredNotesArePlayedInOneBreath) {
    Score score = OneVoice("flute", {"A4 - C5 C5 | E5 F5 . F5"}, 0.25f);
    score.bar = 4;
    score.bpm = 60;
    EXPECT_EQ(Perform(score).voices[0].notes.size(), 6u);
    score.voices["a"].slur = true;
    const std::vector<PlayedNote> played = Perform(score).voices[0].notes;
    // The breaths are A4 C5, then C5, then E5 F5, then F5. The first lasts 3 steps of 0.25 s and
    // turns to C5 after 2 of them, at 0.5 s.
    ASSERT_EQ(played.size(), 4u) << "a repeated note, a bar and a rest each begin a new breath";
    EXPECT_EQ(played[0].note.length, 0.75f);
    ASSERT_EQ(played[0].note.turns.size(), 1u);
    EXPECT_EQ(played[0].note.turns[0].at, 0.5f);

    const Samples samples = Rendered(score);
    EXPECT_NEAR(Pitch(samples, 0.3f), 440, 10);
    EXPECT_NEAR(Pitch(samples, 0.55f), 523, 10);
    score.voices["a"].instrument = "bell";
    // The last F5 is on the eighth step and so begins at 7 * 0.25 = 1.75 s; the other 0.8 s are
    // its ringing.
    EXPECT_NEAR(ScoreLength(score, kInstruments), 1.75f + 0.8f, 0.01f) << "a bell must be struck for each note";
}

TEST(Score, RenderedLoudnessMatchesTheLevel) {
    for (const float level : {-30.0f, -18.0f}) {
        Score score = OneVoice("bell", {"C5 E5+G5!"}, 0.2f);
        score.level = level;
        // A sound that is played once is measured by its loudest moment, a loop by its loudness as
        // a whole. Both must meet the same level.
        EXPECT_NEAR(LoudestMoment(Rendered(score)), level, 0.3f);
        score.loop = true;
        EXPECT_NEAR(Loudness(Rendered(score)), level, 0.3f);
    }
    // Two steps of 12 s make a loop of 24 s, long enough to be recorded at kLongRate.
    Score score = OneVoice("bell", {"C5 E5+G5!"}, 12);
    score.loop = true;
    score.level = -32;
    const Recording recording = Render(score, kInstruments);
    EXPECT_EQ(recording.rate, kLongRate);
    EXPECT_EQ(recording.frames.size(), size_t(24 * kLongRate));
    // The meter has to be told the rate, because the samples from Rendered don't carry it.
    LoudnessMeter meter(kLongRate);
    meter.Measure(Rendered(score));
    EXPECT_NEAR(meter.Loudness(), score.level, 0.3f) << "the loudness must not depend on the sample rate";
    EXPECT_EQ(SoftClip(-0.5f), -0.5f);
    EXPECT_LT(SoftClip(100), 1);
}

TEST(Score, TheEndOfALoopRingsOnAtItsStart) {
    Score score = OneVoice("bell", {". . . C5"}, 0.25f);
    score.loop = true;
    score.room = 0.3f;
    // The bell begins at 0.75 s and rings for longer than the 0.25 s that are left. A loop isn't
    // lengthened for that: it stays at 4 * 0.25 s, and the rest of the ringing is added to its
    // start, where only rests are written.
    EXPECT_FLOAT_EQ(ScoreLength(score, kInstruments), 1);
    const Samples samples = Rendered(score);
    EXPECT_GT(Loudest(samples, 0, 0.1f), 0.01f);
    EXPECT_NEAR(samples.front().left, samples.back().left, 0.05f) << "a jump would be heard as a click";
}

TEST(Score, LongNotesHaveNoClicks) {
    const Samples samples = Rendered(OneVoice("flute", {"A4 -"}, 5));
    float sharpest = 0;
    for (size_t i = kSampleRate; i < 9 * kSampleRate; ++i)
        sharpest = std::max(sharpest, std::abs(samples[i - 1].left - 2 * samples[i].left + samples[i + 1].left));
    EXPECT_LT(sharpest, 0.006f * Loudest(samples, 1, 9)) << "the tone isn't smooth";
}

TEST(Score, NotesSwellAndSlide) {
    const Samples swelling = Rendered(OneVoice("flute", {"A4< - - -"}));
    // "<" makes the note grow over the 2 seconds in which it is held.
    EXPECT_GT(Loudest(swelling, 1.5f, 1.9f), 2 * Loudest(swelling, 0.1f, 0.2f));
    const Samples sinking = Rendered(OneVoice("flute", {"A4 - - >A3"}));
    EXPECT_NEAR(Pitch(sinking, 1.3f), 440, 10);
    // The slide fills the last step, from 1.5 to 2 s. The window from 1.7 to 1.8 s is at its
    // middle, where the pitch is half an octave below A4: 440 / 1.414 = 311 Hz.
    EXPECT_NEAR(Pitch(sinking, 1.7f), 311, 25);
    EXPECT_NEAR(Pitch(sinking, 1.9f), 230, 10);
    const Samples falling = Rendered(OneVoice("flute", {"A4>A3"}, 1));
    // Written without a space, the slide takes up the whole note instead of a step of its own.
    EXPECT_NEAR(Pitch(falling, 0), 440, 20);
    EXPECT_NEAR(Pitch(falling, 0.9f), 220, 20);
    const Samples bent = Rendered(OneVoice("bell", {"A4 >A3"}, 0.2f));
    // The slide ends at 0.4 s, so this listens to the bell ringing on at A3 after its last step.
    EXPECT_NEAR(Pitch(bent, 0.4f), 220, 10) << "a struck note must slide without a second strike";
}

TEST(Score, TheNoiseOfAStrikeIsShort) {
    const InstrumentPart skin = {.decay = 0.2f, .partials = {{1, 0.5f, 1}}},
                         hand = {.source = SoundOrigin::Noise, .decay = 0.05f, .fixed = 1500};
    const Note held = {.length = 2};
    // The noise of the hand ends with the skin it strikes, though the note is held for 2 seconds.
    EXPECT_LT(RingingTime({skin, hand}, held), 0.5f);
    EXPECT_GT(RingingTime({hand}, held), 2) << "noise alone lasts as long as the note";
}

TEST(Score, EachProblemHasAMessage) {
    EXPECT_EQ(ProblemsOf(OneVoice("bell", {"C4"})), "");
    EXPECT_EQ(ProblemsOf(OneVoice("harp", {"C4"})), "voice a: there is no instrument \"harp\"");
    // Among these are a number without a chord to choose from, a slide with nothing before it, and
    // a slide from two notes at once.
    for (const char* bad : {"H4", "C", "C44", "C4>", "4", "+", "C##4", "C4/", ">C4", "C4+E4 >F4"})
        EXPECT_NE(ProblemsOf(OneVoice("bell", {bad})), "") << bad;
    EXPECT_NE(ProblemsOf(OneVoice("bell", {"C4"}, 0)), "") << "the score has no step";
    EXPECT_NE(ProblemsOf(OneVoice("bell", {})), "") << "the score has no notes";
    EXPECT_NE(ProblemsOf({}), "") << "the score has no voices";

    // ".." is only understood at the end of a bar; in "F4 .. G4" it counts as one unknown step.
    // The steps of wood don't fit, since 4 / 0.3 isn't a whole number. Wood is missing under
    // "voices", so it has no instrument to fall back on.
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "form": "A B",
                  "strains": {
                      "A": {"chords": "C | F", "tune": "C4 D4 E4 | F4 .. G4", "bass": "1 --"},
                      "B": {"chords": "C", "tune": "C4 H4 C4 ..", "bass": {"pattern": "1 . ."}, "wood": {"step": 0.3}}
                  },
                  "voices": {"tune": {"instrument": "bell"}, "bass": {"instrument": "bell"}}
              })")),
              "voice tune, strain A, bar 1: has 3 steps, and not 4; "
              "voice tune, strain A, bar 2: has 3 steps, and not 4; "
              "voice tune, strain A, bar 2: unknown note \"..\"; "
              "voice bass, strain A: has 1 bars, and not 2; "
              "voice tune, strain B, bar 1: unknown note \"H4\"; "
              "voice bass, strain B, bar 1: has 3 steps, and not 4; "
              "voice wood, strain B: its steps don't fill a bar; "
              "voice wood, strain B: has no instrument");
    EXPECT_EQ(ProblemsOf(Written(
                  R"({"bpm": 60, "bar": 4, "form": "A C", "strains": {"A": {"chords": "C H"}, "B": {"like": "D"}}})")),
              "strain B: is like \"D\", which isn't defined before it; there is no strain C; "
              "unknown chord \"H\" in strain A; the endings of chords are " +
                  ChordNames());
    // "levle" belongs to the shared voice and is reported without a strain, while "pam" is found
    // only in strain B and names it.
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "chords": "C", "strains": {"A": {"low": "1 2 .."}, "B": {"low": {"pam": 1}}, "C": null},
                  "voices": {"low": {"instrument": "bell", "pattern": "1 -- ", "levle": 3}}
              })")),
              "voice low: there is no \"levle\"; did you mean \"level\"?; "
              "voice low, strain B: there is no \"pam\"; did you mean \"pan\"?")
        << "each problem must be reported once, not for each strain";
    // The pattern is shared, so its mistakes are reported with strain A, the first that plays it.
    // The "-" follows a rest, which can't be held.
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "chords": "C", "strains": {"A": {}, "B": {"low": null, "high": null, "chords": []}},
                  "voices": {
                      "low": {"instrument": "bell", "pattern": "8 5 . -", "bars": [2], "pan": 50},
                      "high": {"instrument": "bell", "pattern": "1 --", "notes": "1 --"}
                  }
              })")),
              "voice low: \"bars\" must be two numbers, the first and the last bar; "
              "voice low: \"pan\" must be between -1 (left) and 1 (right); "
              "voice low, strain A, bar 1: unknown note \"8\"; "
              "voice low, strain A, bar 1: \"-\" has nothing to hold; "
              "voice high: has notes and a pattern, and can play only one of them; "
              "strain B: has no bars");
}

TEST(Score, ReportsAProblemOnceEvenIfSeveralStrainsHaveIt) {
    // While the chord H is unknown, the wrong note X4 isn't reported. It shows up in the next
    // score, which has no chords.
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "form": "A A2 A3 A", "chords": "C | H",
                  "strains": {
                      "A": {"tune": "C4 X4 .. | C4 ..", "low": {"instrument": "bel"}},
                      "A2": {"like": "A", "tune": {"level": 2}}, "A3": {"like": "A"}
                  },
                  "voices": {"tune": {"instrument": "bell"}, "low": {"instrument": "bell", "pattern": "1 --"}}
              })")),
              "unknown chord \"H\" in strain A; the endings of chords are " + ChordNames() +
                  "; voice low, strain A: there is no instrument \"bel\"; did you mean \"bell\"?");
    // A2 changes the level of the tune but takes over its notes, so X4 must not be reported again
    // for A2 or A3.
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "strains": {
                      "A": {"tune": "C4 X4 .. | C4 ..", "low": {"pan": 3}},
                      "A2": {"like": "A", "tune": {"level": 2}}, "A3": {"like": "A"}
                  },
                  "voices": {"tune": {"instrument": "bell"}, "low": {"instrument": "bell", "pattern": "C3 -- | X3 --"}}
              })")),
              "voice tune, strain A, bar 1: unknown note \"X4\"; "
              "voice low, strain A: \"pan\" must be between -1 (left) and 1 (right); "
              "voice low, strain A, bar 2: unknown note \"X3\"");
    EXPECT_EQ(ProblemsOf(Written(R"({
                  "bpm": 60, "bar": 4, "form": ["A", "B"], "strains": {"A": {"level": "x"}, "B": {}},
                  "voices": {"tune": {"instrument": "bell", "attack": "x", "bars": [1, "x"], "notes": "C4 --"}}
              })")),
              "\"form\" must be a text; voice tune: \"attack\" must be a number; "
              "voice tune: \"bars\" must be a list of whole numbers; strain A: \"level\" must be a number");
}

TEST(Score, ReportsWrongBarsAndBeats) {
    // The text for the beats is pasted in front of "bar" and brings its own comma, so it can also
    // be empty.
    const auto problems = [](const char* beats, const char* bars) {
        const std::string text = std::string("{") + beats +
                                 R"("bar": 4, "strains": {"A": {"chords": "C | F | G | C"}}, "voices": {
                                     "drum": {"instrument": "bell", "pattern": "D3 ..", "bars": )" +
                                 bars + "}}}";
        return ProblemsOf(Written(text.c_str()));
    };
    EXPECT_EQ(problems(R"("bpm": 90, )", "[2, 4]"), "");
    // Bars are counted from 1 and the strain has 4. The three cases are a range that runs
    // backwards, one past the end and one before the start.
    for (const char* bars : {"[4, 2]", "[3, 9]", "[0, 2]"})
        EXPECT_TRUE(problems(R"("bpm": 90, )", bars).starts_with("voice drum, strain A: can't play from bar ")) << bars;
    // A "bpm" of 0 is treated like a missing one.
    for (const char* beats : {"", R"("bpm": 0, )"})
        EXPECT_EQ(problems(beats, "[2, 4]"), "it has bars, but no \"bpm\", the beats per minute");
    EXPECT_TRUE(problems(R"("bpm": -90, )", "[2, 4]").starts_with("\"bpm\" must be a number that isn't negative"));
}

TEST(Score, RefusesInaudibleNotes) {
    Score score = OneVoice("flute", {"C6 D6", "E6"});
    // 72 semitones are six octaves, which would turn C6 into C12. D6 and E6 are too high as well,
    // but only the first note is named.
    score.transpose = 72;
    EXPECT_EQ(ProblemsOf(score), "voice a: C6 is too high with \"transpose\" 72: notes go from C0 to C9");
    // 72 down would just reach C0, so 73 is the first transposition that is too low for C6.
    score.transpose = -73;
    EXPECT_EQ(ProblemsOf(score), "voice a: C6 is too low with \"transpose\" -73: notes go from C0 to C9");
    // Three octaves take C6 exactly to C9, which is allowed, but D6 and E6 go beyond it.
    score.transpose = 36;
    EXPECT_NE(ProblemsOf(score), "") << "some of the notes are too high";
    // The limits hold for the target of a slide too, in both ways of writing it.
    for (const char* bad : {"C#9", "Cb0", "C5>D9", "C5 >D9"}) EXPECT_NE(ProblemsOf(OneVoice("bell", {bad})), "") << bad;

    const Instrument whistle = {{.source = SoundOrigin::Blown, .fixed = 90000}};
    Samples sound;
    PlayNote(whistle, {}, kLongRate, sound);
    EXPECT_LT(Loudest(sound, 0, 1), 1) << "an instrument with an inaudible pitch must not overflow";
}
