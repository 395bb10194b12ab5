/*
 * Checks sounds that are made from a Tone or read from a table. The Tone tests render short tunes
 * and measure pitch and loudness, or ask ToneProblem for a message. The Sounds tests write a table
 * and WAV files to PlayerData while a TemporaryData exists, load them with LoadSounds, and then
 * look at FindSound and the captured log.
 */
#include "engine/audio/sound_clip.h"

#include <cmath>
#include <cstring>

#include "engine/audio/tone.h"
#include "engine/base/log.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

namespace {

// How often the sound swings a second, from its first tenth: twice for each period.
float Pitch(const Samples& samples) {
    int crossings = 0;
    const size_t first = kSampleRate / 10;
    // 400 Hz gives 80 changes of sign in a tenth of a second, and 80 * 10 / 2 = 400. The sound
    // must last at least that long.
    for (size_t i = 1; i < first; ++i) crossings += (samples[i - 1].left < 0) != (samples[i].left < 0);
    return float(crossings) * 10 / 2;
}

float Loudest(const Samples& samples, float from, float to) {
    float loudest = 0;
    for (auto i = size_t(from * kSampleRate); i < std::min(samples.size(), size_t(to * kSampleRate)); ++i)
        loudest = std::max({loudest, std::abs(samples[i].left), std::abs(samples[i].right)});
    return loudest;
}

// 8-bit mono at 8000 Hz, the plainest WAV file there is.
std::string Wav(int frames) {
    // The four dots keep the place of the size, which is known only at the end.
    std::string bytes = "RIFF....WAVEfmt ";
    // Appends the low bytes of the value first, as WAV files need, provided the machine is
    // little-endian.
    auto add = [&](uint32_t value, size_t size) { bytes.append(reinterpret_cast<const char*>(&value), size); };
    // The header says: 16 bytes of format, PCM, one channel, 8000 frames and 8000 bytes a second,
    // one byte a frame, 8 bits a sample.
    add(16, 4), add(1, 2), add(1, 2), add(8000, 4), add(8000, 4), add(1, 2), add(8, 2);
    bytes += "data";
    add(uint32_t(frames), 4);
    // Samples of 8 bits are unsigned, so 0 and 255 are the two extremes. The level changes every
    // 10 frames: 8000 / 20 = 400 Hz.
    for (int i = 0; i < frames; ++i) bytes += char(i / 10 % 2 ? 255 : 0);  // 400 Hz
    // The size leaves out "RIFF" and itself, 8 bytes together: 4036 for 4000 frames.
    const auto size = uint32_t(bytes.size() - 8);
    std::memcpy(&bytes[4], &size, 4);
    return bytes;
}

}  // namespace

TEST(Tone, NotesHaveTheirPitchPlaceAndLoudness) {
    struct {
        const char* note;
        float hertz;
    } cases[] = {{"A4", 440}, {"C4", 261.6f}, {"F#5", 740}, {"Bb3", 233.1f}};
    for (const auto& [note, hertz] : cases) {
        const Samples samples = RenderTone({.voices = {{.wave = "sine", .notes = note}}, .room = 0});
        EXPECT_NEAR(Pitch(samples), hertz, 10) << note;
    }

    // The rest lasts until 0.5 s, then the chord is struck and dies away within about a second.
    const Tone tone{.voices = {{.notes = ". C5+E5", .step = 0.5f, .decay = 1}}};
    const Samples samples = RenderTone(tone);
    EXPECT_NEAR(float(samples.size()) / kSampleRate, ToneLength(tone), 0.001f);
    EXPECT_EQ(Loudest(samples, 0, 0.49f), 0);
    EXPECT_GT(Loudest(samples, 0.5f, 0.6f), 0.3f);
    EXPECT_LT(Loudest(samples, 1.4f, 1.5f), 0.05f);
    EXPECT_LT(Loudest(samples, 0, 9), 1) << "never too loud";
}

TEST(Tone, ALoopRingsOnIntoItsStart) {
    const Tone tone{.voices = {{.notes = ". . . C5", .step = 0.25f, .decay = 1}}, .loop = true};
    // Four steps of 0.25 s: a loop isn't lengthened by the ringing of its last note.
    EXPECT_FLOAT_EQ(ToneLength(tone), 1);
    const Samples samples = RenderTone(tone);
    EXPECT_GT(Loudest(samples, 0, 0.1f), 0.05f);
    EXPECT_NEAR(samples.front().left, samples.back().left, 0.1f) << "no jump, which would click";
}

TEST(Tone, SaysWhatIsWrong) {
    // A voice with nothing set is valid, but a tone without voices isn't.
    EXPECT_EQ(ToneProblem({.voices = {{}}}), "");
    EXPECT_EQ(ToneProblem({.voices = {{.wave = "harp"}}}), "unknown wave \"harp\"");
    for (const char* bad : {"H4", "C", "C44", "C4>", "4", " +", "C##4"})
        EXPECT_NE(ToneProblem({.voices = {{.notes = bad}}}), "") << bad;
    EXPECT_NE(ToneProblem({.voices = {{.decay = -1}}}), "");
    EXPECT_NE(ToneProblem({.voices = {{.decay = 1e9f}}}), "");
    EXPECT_NE(ToneProblem({.voices = {{.notes = ""}}}), "");
    EXPECT_NE(ToneProblem({}), "");
}

TEST(Sounds, ComeFromATable) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("roar.wav", Wav(4000)));
    ASSERT_TRUE(PlayerData().Write("broken.wav", "RIFF"));
    ASSERT_TRUE(PlayerData().Write("sounds.json", R"({
        "ui/click": {"voices": [{"wave": "pluck", "notes": "E5"}]},
        "roar": {"file": "roar.wav"},
        "broken": {"file": "broken.wav"},
        "absent": {"file": "absent.wav"},
        "wrong": {"voices": [{"notes": "X1"}]}})"));
    LogCapture log;
    // Three bad entries are logged as errors, yet the table counts as loaded and its other sounds
    // can be used.
    EXPECT_TRUE(LoadSounds(PlayerData(), "sounds.json"));
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
    for (const char* line : {"Sound broken: ", "Sound absent: absent.wav: ", "Sound wrong: unknown note \"X1\""})
        EXPECT_TRUE(log.Has(line)) << line;
    for (const char* name : {"broken", "absent", "wrong", "never heard of"}) EXPECT_FALSE(FindSound(name)) << name;

    const auto roar = FindSound("roar");
    ASSERT_TRUE(roar && FindSound("ui/click"));
    // 4000 frames at 8000 Hz are half a second.
    EXPECT_NEAR(roar->Length(), 0.5f, 0.01f);
    // The shared future keeps the samples alive, so someone who is still playing them isn't
    // disturbed by ReleaseData.
    const std::shared_future<Samples> playing = roar->Data();
    roar->ReleaseData();
    EXPECT_NEAR(Pitch(playing.get()), 400, 10);

    EXPECT_FALSE(LoadSounds(PlayerData(), "none.json"));
    EXPECT_TRUE(log.Has("none.json"));
}

TEST(Sounds, TheGamesOwnAreAllPlayable) {
    LogCapture log;
    EXPECT_TRUE(LoadSounds(Folder(ASSETS_FOLDER), "sounds.json"));
    // Even a warning makes this fail, as lines of every level are counted.
    EXPECT_EQ(log.Lines().size(), 0u);
    EXPECT_TRUE(FindSound("ui/click"));
}
