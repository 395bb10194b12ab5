#include "engine/audio/score.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/loudness.h"
#include "engine/audio/render.h"

using namespace engine;

namespace {

// One that only sounds as long as it is told to, and one that rings.
const Instruments kInstruments = {{"flute", {{.source = SoundOrigin::Blown, .release = 0.05f, .harmonics = {1}}}},
                                  {"bell", {{.decay = 1, .damp = 0, .release = 0, .partials = {{1, 0.5f, 1}}}}}};

Score OneVoice(const std::string& instrument, std::vector<std::string> notes, float step = 0.5f) {
    return {.step = step, .room = 0, .voices = {{"a", {.instrument = instrument, .notes = std::move(notes)}}}};
}

// How often the sound swings a second: twice for each period.
float Pitch(const Samples& samples, float from) {
    int crossings = 0;
    const auto first = size_t(from * kSampleRate);
    for (size_t i = first + 1; i < first + kSampleRate / 10; ++i)
        crossings += (samples[i - 1].left < 0) != (samples[i].left < 0);
    return float(crossings) * 10 / 2;
}

float Loudest(const Samples& samples, float from, float to) {
    float loudest = 0;
    for (auto i = size_t(from * kSampleRate); i < std::min(samples.size(), size_t(to * kSampleRate)); ++i)
        loudest = std::max({loudest, std::abs(samples[i].left), std::abs(samples[i].right)});
    return loudest;
}

std::string ProblemOf(const Score& score) {
    return ScoreProblem(score, kInstruments);
}

}  // namespace

TEST(Score, NotesHaveTheirPitchPlaceAndLength) {
    const struct {
        const char* note;
        float hertz;
    } cases[] = {{"A4", 440}, {"C4", 261.6f}, {"F#5", 740}, {"Bb3", 233.1f}, {"A3>A4", 330}};
    for (const auto& [note, hertz] : cases)
        EXPECT_NEAR(Pitch(Render(OneVoice("flute", {note}), kInstruments), 0.2f), hertz, 25) << note;

    const Score score = OneVoice("flute", {". C5 - .", "C4+E4"});
    const Samples samples = Render(score, kInstruments);
    EXPECT_NEAR(float(samples.size()) / kSampleRate, ScoreLength(score, kInstruments), 0.001f);
    EXPECT_EQ(Loudest(samples, 0, 0.5f), 0);
    EXPECT_GT(Loudest(samples, 1.3f, 1.4f), 0.05f) << "held on";
    EXPECT_LT(Loudest(samples, 1.6f, 1.9f), 0.01f);
    EXPECT_GT(Loudest(samples, 2.1f, 2.4f), 0.05f);
}

TEST(Score, PatternsPlayTheNotesOfEachChord) {
    const Score score{.bpm = 60,
                      .step = 1,
                      .bar = 4,
                      .chords = {"C3+E3+G3 | A2+C3+E3 F3+A3+C4"},
                      .voices = {{"a", {.instrument = "flute", .pattern = {"1 3 2' -"}}}}};
    const Performance performance = Perform(score);
    ASSERT_TRUE(performance.problems.empty());
    EXPECT_EQ(performance.length, 8);
    std::vector<int> keys;
    for (const PlayedNote& played : performance.voices[0])
        keys.push_back(int(std::lround(12 * std::log2(played.note.from / 440))));
    // C3 G3 E4 held; A2 E3, then of the other chord A4, again for the first half of "-".
    EXPECT_EQ(keys, (std::vector{-21, -14, -5, -24, -17, 0}));
    EXPECT_EQ(performance.voices[0][2].note.length, 2);
}

TEST(Score, SlurredNotesShareABreath) {
    Score score = OneVoice("flute", {"A4 - C5 C5 | E5 F5 . F5"}, 0.25f);
    score.bar = 4;
    EXPECT_EQ(Perform(score).voices[0].size(), 6u);
    score.voices["a"].slur = true;
    const std::vector<PlayedNote> played = Perform(score).voices[0];
    ASSERT_EQ(played.size(), 4u) << "a repeated note, a bar and a rest each begin a new breath";
    EXPECT_EQ(played[0].note.length, 0.75f);
    ASSERT_EQ(played[0].note.turns.size(), 1u);
    EXPECT_EQ(played[0].note.turns[0].at, 0.5f);

    const Samples samples = Render(score, kInstruments);
    EXPECT_NEAR(Pitch(samples, 0.3f), 440, 10);
    EXPECT_NEAR(Pitch(samples, 0.55f), 523, 10);
    score.voices["a"].instrument = "bell";
    EXPECT_NEAR(ScoreLength(score, kInstruments), 1.75f + 0.8f, 0.01f) << "a bell is struck for each";
}

TEST(Score, ComesOutAsLoudAsItIsTold) {
    for (const float level : {-30.0f, -18.0f}) {
        Score score = OneVoice("bell", {"C5 E5+G5!"}, 0.2f);
        score.level = level;
        EXPECT_NEAR(LoudestMoment(Render(score, kInstruments)), level, 0.3f);
        score.loop = true;
        EXPECT_NEAR(Loudness(Render(score, kInstruments)), level, 0.3f);
    }
    EXPECT_EQ(Pressed(-0.5f), -0.5f);
    EXPECT_LT(Pressed(100), 1);
}

TEST(Score, ALoopRingsOnIntoItsStart) {
    Score score = OneVoice("bell", {". . . C5"}, 0.25f);
    score.loop = true;
    score.room = 0.3f;
    EXPECT_FLOAT_EQ(ScoreLength(score, kInstruments), 1);
    const Samples samples = Render(score, kInstruments);
    EXPECT_GT(Loudest(samples, 0, 0.1f), 0.01f);
    EXPECT_NEAR(samples.front().left, samples.back().left, 0.05f) << "no jump, which would click";
}

TEST(Score, SaysWhatIsWrong) {
    EXPECT_EQ(ProblemOf(OneVoice("bell", {"C4"})), "");
    EXPECT_EQ(ProblemOf(OneVoice("harp", {"C4"})), "there is no instrument \"harp\"");
    for (const char* bad : {"H4", "C", "C44", "C4>", "4", "+", "C##4"})
        EXPECT_NE(ProblemOf(OneVoice("bell", {bad})), "") << bad;
    EXPECT_NE(ProblemOf(OneVoice("bell", {"C4"}, 0)), "") << "no step";
    EXPECT_NE(ProblemOf(OneVoice("bell", {})), "") << "nothing to play";
    EXPECT_NE(ProblemOf({}), "") << "nobody to play";

    Score bars = OneVoice("bell", {"C4 D4 E4 | F4"});
    bars.bar = 4;
    EXPECT_EQ(ProblemOf(bars), "voice a: bar 1 has 3 steps");
    bars = {.bar = 4, .chords = {"C4"}, .voices = {{"a", {.instrument = "bell", .pattern = {"1 2 3"}}}}};
    EXPECT_EQ(ProblemOf(bars), "voice a: a pattern has 3 steps");
}
