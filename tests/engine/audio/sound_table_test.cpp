/*
 * Checks how tables of sounds are read, judged and cached. Most tests write JSON files below
 * "sounds" in PlayerData while a TemporaryData exists, call LoadSounds, and look sounds up by
 * name; mistakes are found in the captured log. Instruments come from a file of their own, and the
 * other files describe sounds that can build on each other with "like". The last two tests make
 * recordings in code instead, to try the check for faults and the cache on disk.
 */
#include "engine/audio/sound_table.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/audio/sound_cache.h"
#include "engine/audio/sound_check.h"
#include "engine/base/disk_cache.h"
#include "engine/base/log.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

namespace {

// Returns the simplest kind of WAV file: 8-bit mono at 8000 Hz.
std::string Wav(int frames) {
    // The dots are overwritten below with the size of the file less 8 bytes, once all the frames
    // are there.
    std::string bytes = "RIFF....WAVEfmt ";
    // Takes the lowest bytes of the value, which come first in memory on a little-endian machine,
    // the order a WAV file uses.
    auto add = [&](uint32_t value, size_t size) { bytes.append(reinterpret_cast<const char*>(&value), size); };
    add(16, 4), add(1, 2), add(1, 2), add(8000, 4), add(8000, 4), add(1, 2), add(8, 2);
    bytes += "data";
    add(uint32_t(frames), 4);
    for (int i = 0; i < frames; ++i) bytes += char(i / 10 % 2 ? 255 : 0);  // 400 Hz
    const auto size = uint32_t(bytes.size() - 8);
    std::memcpy(&bytes[4], &size, 4);
    return bytes;
}

float LengthOf(const char* sound) {
    const auto clip = FindSound(sound);
    // A sound that can't be played gives 0, so a comparison with a real length fails instead of
    // following an empty pointer.
    return clip ? clip->Length() : 0;
}

}  // namespace

TEST(Sounds, AreLoadedFromTables) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("roar.wav", Wav(4000)));
    ASSERT_TRUE(PlayerData().Write("broken.wav", "RIFF"));
    ASSERT_TRUE(PlayerData().Write("sounds/instruments.json", R"({"horn": {"source": "Blown", "release": 0.5}})"));
    ASSERT_TRUE(PlayerData().Write("sounds/test.json", R"({
        "*": {"room": 0, "step": 2},
        "call": {"voices": {"a": {"instrument": "horn", "notes": "A4"}, "b": {"instrument": "horn", "notes": "E4 E5"}}},
        "short call": {"like": "call", "step": 1, "voices": {"b": null}},
        "cry_{size}_{mood}": {
            "voices": {"a": {"instrument": "horn", "notes": "A4"}},
            "size": {"small": {}, "large": {"step": 3}},
            "mood": {"glad": {}, "sad": {"voices": {"a": {"notes": "A4 A3"}}}}
        },
        "roar": {"file": "roar.wav"},
        "broken": {"file": "broken.wav"},
        "absent": {"file": "absent.wav"},
        "wrong": {"voices": {"a": {"notes": "X1", "instrument": "horn"}}},
        "misspelt": {"volces": {}},
        "unlike": {"like": "nothing"}})"));
    LogCapture log;
    EXPECT_TRUE(LoadSounds(PlayerData()));
    // "*" gives the sounds a step of 2 and no room. Voice b has two notes, so the call lasts 2 * 2
    // s and the 0.5 s in which the horn fades.
    EXPECT_EQ(LengthOf("call"), 4.5f);
    // The null removes voice b, and one note of 1 s and the release are left.
    EXPECT_EQ(LengthOf("short call"), 1.5f) << "the short call has only one voice, and half the step";
    EXPECT_EQ(LengthOf("cry_small_glad"), 2.5f);
    // Each word brings its own changes, and both apply: "large" sets the step to 3 and "sad" gives
    // two notes, so 2 * 3 + 0.5 = 6.5. For "small" and "glad" nothing changes: 2 + 0.5 = 2.5.
    EXPECT_EQ(LengthOf("cry_large_sad"), 6.5f);
    EXPECT_NEAR(LengthOf("roar"), 0.5f, 0.01f);
    // Looking up a name twice must give the same clip, not a second copy.
    EXPECT_EQ(FindSound("call"), FindSound("call"));
    // A name with a word that isn't in the list, or with a word left out, is no sound.
    for (const char* name : {"broken", "absent", "wrong", "misspelt", "unlike", "cry_small_angry", "cry_small", "?"})
        EXPECT_FALSE(FindSound(name)) << name;
    for (const char* line : {"Sound broken: ", "/absent.wav: ", "Sound wrong: voice a: unknown note \"X1\"", "volces",
                             "Sound unlike: is like \"nothing\", which isn't defined before it"})
        EXPECT_TRUE(log.Has(line)) << line;
    EXPECT_EQ(std::ranges::count(SoundNames(), "cry_large_sad"), 1);
    // The file has 4000 frames at 8000 Hz, and its half second must be converted to kSampleRate.
    EXPECT_EQ(FindSound("roar")->Data().Get().frames.size(), size_t(kSampleRate / 2));
}

TEST(Sounds, AMistakeIsReportedOnce) {
    const TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("sounds/instruments.json", R"({"horn": {"source": "Blown"}})"));
    // "mended" replaces only the notes of voice a, which keeps its horn. "quiet" removes that
    // voice and adds one called horn, which is why the message about "hron" can suggest it.
    ASSERT_TRUE(PlayerData().Write("sounds/a.json", R"({
        "wrong tune": {"voices": {"a": {"instrument": "horn", "notes": "A4 X1"}}},
        "its twin": {"like": "wrong tune", "step": 2},
        "mended": {"like": "wrong tune", "voices": {"a": "A4"}},
        "quiet": {"like": "mended", "voices": {"horn": {"instrument": "horn", "notes": "A4"}, "a": null}},
        "loud": {"like": "quiet", "voices": {"hron": null}},
        "double": {"like": "mended", "strains": {"A": {}, "B": {}, "A": {}}},
        "wrong_{cry}": {"voices": {"a": {"instrument": "horn", "notes": "X2"}}, "cry": {"one": {}, "two": {}}}})"));
    LogCapture log;
    EXPECT_TRUE(LoadSounds(PlayerData()));
    // Asking three times shows that a failed sound isn't reported again. "its twin" comes first on
    // purpose: it needs "wrong tune", so the mistake must still be reported under the sound that
    // contains it.
    for (int times = 0; times < 3; ++times)
        for (const char* name : {"its twin", "wrong tune", "loud", "double", "wrong_one", "wrong_two"}) {
            EXPECT_FALSE(FindSound(name)) << name;
            EXPECT_TRUE(HasSound(name)) << name << " exists, though it can't be played";
        }
    EXPECT_TRUE(FindSound("mended") && FindSound("quiet"));
    EXPECT_FALSE(HasSound("wrong_three"));
    std::vector<std::string> lines;
    for (const LogLine& line : log.Lines()) lines.push_back(line.text);
    // Six sounds fail but there are only five lines: wrong_one and wrong_two come from one entry
    // and share the same mistake.
    EXPECT_EQ(lines, (std::vector<std::string>{
                         "Sound wrong tune: voice a: unknown note \"X1\"",
                         "Sound its twin: is like wrong tune, which can't be played",
                         "Sound loud: there is no voice \"hron\" to leave out; did you mean \"horn\"?",
                         "Sound double: has \"A\" twice", "Sound wrong_one: voice a: unknown note \"X2\""}));

    ASSERT_TRUE(PlayerData().Write("sounds/b.json", R"({"mended": {}, "cry_{mood}": {"mod": {"sad": {}}}})"));
    // The new file also writes "mod" for "mood", so the word in the name of the cry has no list.
    EXPECT_FALSE(LoadSounds(PlayerData())) << "a second sound with the same name must be an error";
    EXPECT_TRUE(log.Has("Sound cry_{mood}: has no list of the words that can replace {mood}"));
    EXPECT_TRUE(log.Has("Sound mended: is in sounds/a.json already, and again in sounds/b.json"));
    // The sound from the first file stays playable in spite of its double.
    EXPECT_TRUE(FindSound("mended"));
}

TEST(Sounds, TwinsNeedTheSameNumberOfBars) {
    const TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("sounds/instruments.json", R"({"horn": {"source": "Blown"}})"));
    ASSERT_TRUE(PlayerData().Write("sounds/music.json", R"({
        "*": {"bpm": 120, "step": 1, "bar": 4, "loop": true, "voices": {"tune": {"instrument": "horn"}}},
        "calm": {"strains": {"A": {"tune": "A4 -- | -- "}, "B": {"tune": "C5 --"}}},
        "wild": {"like": "calm", "twin": "calm", "bpm": 180},
        "short": {"like": "calm", "twin": "calm", "form": "A"},
        "alone": {"like": "calm", "twin": "gone"}})"));
    ASSERT_TRUE(LoadSounds(PlayerData()));
    // A sound that names no twin has no fault.
    EXPECT_EQ(FindTwinFault("calm"), "");
    EXPECT_EQ(FindTwinFault("wild"), "") << "the tempo may differ";
    // "calm" has 2 bars in A and 1 in B. "short" takes over the strains, but its form plays only
    // A.
    EXPECT_EQ(FindTwinFault("short"), "has 2 bars, and its twin 3");
    EXPECT_EQ(FindTwinFault("alone"), "has no twin gone");
}

TEST(Sounds, TheCheckFindsClicksSilenceAndWrongVolumes) {
    const auto fault = [](int16_t height, bool is_loop, bool jumps) {
        SoundClip clip(
            "test", 0.5f,
            [=] {
                // Half a second of frames, to match the length of 0.5 that the clip is given.
                Recording sound{std::vector<StoredFrame>(kSampleRate / 2)};
                for (size_t i = 0; i < sound.frames.size(); ++i) {
                    // 50 whole turns end where they began, near 0. A quarter turn more ends at the
                    // peak, so a height of 3000 leaves a jump of about 3000 between the end and
                    // the start.
                    const float turns = (jumps ? 50.25f : 50) * float(i) / float(sound.frames.size());
                    const auto now = int16_t(float(height) * std::sin(6.2831853f * turns));
                    sound.frames[i] = {now, now};
                }
                return sound;
            },
            is_loop ? "test" : "");
        return FaultOf(MeasureSound(clip));
    };
    EXPECT_EQ(fault(3000, true, false), "");
    EXPECT_EQ(fault(3000, true, true), "clicks where it begins again");
    EXPECT_EQ(fault(3000, false, true), "clicks where it begins or ends");
    EXPECT_EQ(fault(10, true, false), "is silent");
    // 32767 is the highest value of 16 bits, so the wave touches the limit and is reported as cut
    // off. 30000 stays below it and is only too loud.
    EXPECT_EQ(fault(32767, true, false), "is cut off: it is too loud for its kind");
    EXPECT_EQ(fault(30000, true, false), "is far too loud");
}

TEST(Sounds, AreCachedOnDisk) {
    const TemporaryData data;
    // The cache is shared by the whole program, so this test points it at a folder of its own and
    // takes that back at the end.
    SharedDiskCache().Open(PlayerData().PathOf("kept"), 48 << 20, 0);
    // Both rates are tried because the rate has to be kept along with the frames.
    for (const int rate : {kSampleRate, kLongRate}) {
        Recording hum{std::vector<StoredFrame>(size_t(rate)), rate};
        for (size_t i = 0; i < hum.frames.size(); ++i) {
            const auto height = int16_t(32767 * std::sin(float(i) / 9) * std::sin(float(i) / 700));
            // Every 50th frame has the lowest value of 16 bits on the right, a sudden spike
            // between smooth neighbours. The cache has to bring back such jumps exactly, as the
            // bytes are compared below.
            hum.frames[i] = {height, int16_t(i % 50 ? height / 2 : -32768)};
        }
        int made = 0;
        const auto get = [&](uint64_t content_hash) {
            // The function is called only if the cache has nothing for this name and hash, so
            // "made" counts the misses.
            return SoundCache::Get("hum", content_hash, [&] {
                ++made;
                return hum;
            });
        };
        get(uint64_t(rate));
        // The first call made the sound and stored it; this one must find it, which leaves the
        // count at 1.
        const Recording kept = get(uint64_t(rate));
        EXPECT_EQ(made, 1);
        EXPECT_EQ(kept.rate, rate);
        ASSERT_EQ(kept.frames.size(), hum.frames.size());
        EXPECT_EQ(std::memcmp(kept.frames.data(), hum.frames.data(), hum.frames.size() * sizeof(StoredFrame)), 0);
        get(uint64_t(rate) + 1);
        EXPECT_EQ(made, 2) << "a sound with a new description must be made again";
    }
    SharedDiskCache().Open({});
}
