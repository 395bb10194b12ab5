/*
 * Checks playback at three levels: sources that Audio::Advance moves along without a device,
 * voices that are mixed directly into a buffer, and playback through SDL's disk driver, whose
 * output is read back from a file. The last tests cover which recordings stay in memory and which
 * are rendered at all. Groups, the global pause and mixer::voices are shared by the whole program,
 * so what one test leaves there can affect the next. Get waits until a recording is rendered, so
 * tests call it before they depend on the samples.
 */
#include "engine/audio/audio.h"

#include <SDL.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cmath>
#include <csignal>
#include <cstring>
#include <future>

#include "engine/audio/mixer.h"
#include "engine/audio/sound_clip.h"
#include "engine/base/log.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

namespace {

// Returns a steady tone, one second long by default.
std::shared_ptr<SoundClip> OneSecond(const std::string& name = "second", std::string family = "", float length = 1) {
    const auto make = [length] {
        Recording tone{std::vector<StoredFrame>(size_t(length * kSampleRate))};
        // Only the left channel gets the tone. Its peak of 9000 out of 32768 is about 0.27 in
        // mixed samples, which lies between the limits of the device test.
        for (size_t i = 0; i < tone.frames.size(); ++i) tone.frames[i].left = int16_t(9000 * std::sin(float(i) / 10));
        return tone;
    };
    return std::make_shared<SoundClip>(name, length, make, std::move(family));
}

}  // namespace

TEST(Audio, ClipsEndWithoutAnAudioDevice) {
    SoundSource source;
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "the source has no clip yet";
    source.SetClip(OneSecond());
    source.Play();
    Audio::Advance(0.75f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FLOAT_EQ(source.Position(), 0.75f);
    Audio::Advance(0.25f);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.Position(), 0);

    source.SetLoop(true);
    source.Play();
    Audio::Advance(2.5f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FLOAT_EQ(source.Position(), 0.5f);
    source.SetClip(OneSecond("other"));
    EXPECT_FALSE(source.IsPlaying()) << "a new clip must not start by itself";
}

TEST(Audio, APausedSourceIsNeitherFreeNorPlaying) {
    SoundSource source;
    source.Pause();
    EXPECT_FALSE(source.IsPaused()) << "only a playing source can be paused";
    source.SetClip(OneSecond());
    source.Play();
    Audio::Advance(0.25f);
    source.Pause();
    Audio::Advance(5);
    EXPECT_TRUE(source.IsPaused() && !source.IsPlaying());
    source.Resume();
    EXPECT_FLOAT_EQ(source.Position(), 0.25f);
    EXPECT_TRUE(source.IsPlaying());
    source.Pause();
    source.Stop();
    EXPECT_FALSE(source.IsPaused() || source.IsPlaying());
}

TEST(Audio, AGlobalPauseDoesntAffectSourcesThatIgnoreIt) {
    SoundSource music, button;
    for (SoundSource* source : {&music, &button}) {
        source->SetClip(OneSecond());
        source->Play();
    }
    button.SetIgnoresGlobalPause(true);
    Audio::SetPaused(true);
    Audio::Advance(0.5f);
    EXPECT_EQ(music.Position(), 0);
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_FLOAT_EQ(button.Position(), 0.5f);
    Audio::SetPaused(false);
}

TEST(Audio, PitchesOfSourceAndGroupMultiplyTheSpeed) {
    SoundSource source;
    source.SetClip(OneSecond());
    source.SetGroup("Effects");
    source.SetPitch(2);
    Audio::SetParameter("Pitch_Effects", 1.5f);
    source.Play();
    Audio::Advance(0.25f);
    EXPECT_FLOAT_EQ(source.Position(), 0.75f);
    Audio::SetParameter("Pitch_Effects", 1);

    EXPECT_EQ(Audio::Parameter("Volume_Unheard"), 0);
    LogCapture log;
    Audio::SetParameter("Loudness_Effects", 1);
    EXPECT_TRUE(log.Has("Loudness_Effects"));
}

TEST(Audio, AnotherVersionOfAPlayingPieceStartsAtTheSamePlace) {
    SoundSource calm, wild, other;
    calm.SetClip(OneSecond("calm", "theme", 8));
    wild.SetClip(OneSecond("wild", "theme", 4));  // the same piece at double speed
    other.SetClip(OneSecond("other", "march", 8));
    for (SoundSource* source : {&calm, &wild, &other}) source->SetLoop(true);
    calm.Play();
    Audio::Advance(10);
    wild.Play();
    other.Play();
    // After 10 seconds, the 8-second loop is at 2, a quarter of its length, and a quarter of the
    // 4-second version is 1. The place is carried over as a share of the length, not in seconds.
    EXPECT_FLOAT_EQ(wild.Position(), 1);
    EXPECT_EQ(other.Position(), 0);
    calm.Stop();
    wild.Stop();
    wild.Play();
    EXPECT_EQ(wild.Position(), 0) << "no piece of its family is playing";
}

TEST(Audio, ASoundThatStartsTwiceAtOnceIsHeardOnce) {
    const auto tone = OneSecond();
    const auto begin = [&] {
        const auto voice = std::make_shared<mixer::Voice>();
        voice->clip = tone;
        voice->group = mixer::FindGroup("");
        voice->Begin(tone->Data());
        mixer::voices.push_back(voice);
    };
    const auto loudest = [] {
        // Each call mixes a fiftieth of a second and moves the voices on by it. The second voice
        // thus begins 20 milliseconds after the first and still counts as simultaneous, while the
        // third begins 40 milliseconds after the first.
        std::vector<SoundFrame> heard(kSampleRate / 50);
        mixer::Mix(heard.data(), int(heard.size()));
        return std::ranges::max(heard, {}, &SoundFrame::left).left;
    };
    tone->Data().Get();
    begin();
    const float once = loudest();
    begin();
    EXPECT_FLOAT_EQ(loudest(), once);
    begin();
    EXPECT_GT(loudest(), once * 1.5f) << "a third sound that starts later must be heard";
    mixer::voices.clear();
}

TEST(Audio, MusicIsTurnedUpAgainWhenAJingleHasDiedAway) {
    ASSERT_TRUE(Audio::LoadGroups(R"({"Tune": {"gives_way": {"Jingle": 20}}, "Jingle": {}})", "test"));
    const auto make = [] {
        Recording jingle{std::vector<StoredFrame>(4 * kSampleRate)};
        for (size_t i = 0; i < kSampleRate; ++i)  // two notes, a rest between them, and then nothing for three seconds
            if (i < kSampleRate * 6 / 10 || i > kSampleRate * 8 / 10)
                jingle.frames[i].left = int16_t(9000 * std::sin(float(i) / 10));
        return jingle;
    };
    const auto voice = std::make_shared<mixer::Voice>();
    voice->clip = std::make_shared<SoundClip>("jingle", 4, make);
    voice->group = mixer::FindGroup("Jingle");
    voice->clip->Data().Get();
    voice->Begin(voice->clip->Data());
    mixer::voices.push_back(voice);
    // Mixes the given time and returns how far the tune is turned down at its end. The calls add
    // up: 0.55 is in the first note, 0.8 at the end of the rest, 1.1 just after the second note,
    // and 2.8 well within the silence.
    const auto back_after = [](float seconds) {
        std::vector<SoundFrame> heard(size_t(seconds * kSampleRate));
        mixer::Mix(heard.data(), int(heard.size()));
        return mixer::FindGroup("Tune")->ducked_by;
    };
    const auto echo = std::make_shared<mixer::Voice>(*voice);  // starts at the same moment, so it is muted
    echo->Begin(voice->clip->Data());
    mixer::voices.push_back(echo);
    EXPECT_FLOAT_EQ(back_after(0.55f), 20);
    // 20 decibels less are a factor of 10^(-20 / 20) = 0.1.
    EXPECT_FLOAT_EQ(mixer::FindGroup("Tune")->Loudness(), 0.1f) << "meanwhile the tune must be quieter";
    EXPECT_FLOAT_EQ(back_after(0.25f), 20) << "a short rest must not count as the end";
    EXPECT_FLOAT_EQ(back_after(0.3f), 20);
    EXPECT_FLOAT_EQ(back_after(1.7f), 0);
    // The recording lasts 4 seconds and the voice still runs, so it is the silence that has
    // brought the tune back, not the end of the voice.
    EXPECT_TRUE(voice->Runs());
    mixer::voices.clear();
}

TEST(Audio, HalfTheSampleRateKeepsPitchAndVolume) {
    mixer::voices.clear();  // the sounds of an earlier test may still be fading away
    for (const int rate : {kSampleRate, kLongRate}) {
        const auto make = [rate] {
            Recording tone{std::vector<StoredFrame>(size_t(rate)), rate};
            for (size_t i = 0; i < tone.frames.size(); ++i)
                tone.frames[i].left = int16_t(9000 * std::sin(6.2831853f * 5000 * float(i) / float(rate)));
            return tone;
        };
        const auto voice = std::make_shared<mixer::Voice>();
        voice->clip = std::make_shared<SoundClip>("tone", 1, make);
        voice->group = mixer::FindGroup("");
        voice->clip->Data().Get();
        voice->Begin(voice->clip->Data());
        mixer::voices.push_back(voice);
        std::vector<SoundFrame> heard(kSampleRate / 2);
        mixer::Mix(heard.data(), int(heard.size()));
        mixer::voices.clear();
        int crossings = 0;
        // Half a second of 5000 Hz has 2500 periods with two sign changes each, so 5000. A
        // recording at half the rate that was played frame by frame would give twice as many.
        for (size_t i = 1; i < heard.size(); ++i) crossings += (heard[i - 1].left < 0) != (heard[i].left < 0);
        EXPECT_NEAR(crossings, 5000, 5) << rate;
        EXPECT_NEAR(std::ranges::max(heard, {}, &SoundFrame::left).left, 9000 / 32768.0f, 0.01f) << rate;
    }
}

TEST(Audio, PlaysThroughADevice) {
    // An audio device that writes its output into a file.
    TemporaryData data;
    SDL_setenv("SDL_AUDIODRIVER", "disk", 1);
    SDL_setenv("SDL_DISKAUDIOFILE", (data.Root() / "heard").c_str(), 1);
    ASSERT_TRUE(Audio::OpenDevice());
    SoundSource source, silent;
    silent.SetGroup("Silent");
    Audio::SetParameter("Volume_Silent", -80);
    for (SoundSource* each : {&source, &silent}) {
        each->SetClip(OneSecond("short", "", 0.2f));
        each->Play();
    }
    // With a device open, playback runs by itself in real time, so nothing calls Advance here. The
    // limit is about 5 seconds.
    for (int i = 0; i < 1000 && (source.IsPlaying() || silent.IsPlaying()); ++i) SDL_Delay(5);
    EXPECT_FALSE(source.IsPlaying() || silent.IsPlaying());
    Audio::CloseDevice();

    const std::string heard = PlayerData().Read("heard").bytes;
    float loudest = 0;
    for (size_t i = 0; i + 4 <= heard.size(); i += 4) {
        float height;
        std::memcpy(&height, &heard[i], 4);
        loudest = std::max(loudest, std::abs(height));
    }
    EXPECT_GT(loudest, 0.2f);
    EXPECT_LT(loudest, 0.4f) << "the source in the silent group must not be heard";
}

namespace {

// A sound card that can be unplugged: a pipe that SDL writes to.
class Card {
public:
    explicit Card(const TemporaryData& data) {
        const std::string path = data.Root() / "card";
        EXPECT_EQ(mkfifo(path.c_str(), 0600), 0);
        // The pipe needs a reader before SDL opens it for writing, or that open would block.
        // O_NONBLOCK lets the reader open it although there is no writer yet.
        sound_ = open(path.c_str(), O_RDONLY | O_NONBLOCK);
        fcntl(sound_, F_SETPIPE_SZ, 4096);  // half of what SDL writes at once
        // After Unplug, a write to the pipe must fail like one to a lost device; by default the
        // signal would kill the process.
        std::signal(SIGPIPE, SIG_IGN);
        SDL_setenv("SDL_AUDIODRIVER", "disk", 1);
        SDL_setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
    }
    ~Card() { Unplug(); }
    void Unplug() {
        if (sound_ >= 0) close(std::exchange(sound_, -1));
    }
    void AwaitSound() const {
        pollfd sound{sound_, POLLIN, 0};
        poll(&sound, 1, -1);
    }

private:
    int sound_ = -1;
};

}  // namespace

TEST(Audio, SoundReturnsWhenALostDeviceComesBack) {
    TemporaryData data;
    Card card(data);
    ASSERT_TRUE(Audio::OpenDevice());
    card.Unplug();
    LogCapture log;
    // Real time has to pass for SDL's audio thread to run, while Advance moves the engine on.
    // After 1000 tries the wait ends and the test fails.
    const auto advance_until = [&log](const char* line) {
        for (int i = 0; i < 1000 && !log.Has(line); ++i) {
            SDL_Delay(2);
            Audio::Advance(0.02f);
        }
        EXPECT_TRUE(log.Has(line));
    };
    advance_until("The sound device has disappeared");
    SoundSource music;
    music.SetClip(OneSecond("long", "", 30));
    music.SetLoop(true);
    music.Play();  // while there is no device
    Audio::Advance(0.5f);
    EXPECT_GE(music.Position(), 0.5f);
    SDL_setenv("SDL_DISKAUDIOFILE", (data.Root() / "heard").c_str(), 1);
    advance_until("The sound device is available again");
    const float before = music.Position();
    // Advance isn't called any more, so the progress now comes from the device.
    for (int i = 0; i < 1000 && music.Position() < before + 0.2f; ++i) SDL_Delay(5);
    Audio::CloseDevice();
    const std::string heard = PlayerData().Read("heard").bytes;
    EXPECT_TRUE(std::ranges::any_of(heard, [](char byte) { return byte != 0; }));
}

// The device accepts no data while another user has the sound card.
TEST(AudioDeathTest, TheProgramEndsEvenIfTheDeviceAcceptsNoData) {
    TemporaryData data;
    const Card card(data);
    // Runs in a child process. If CloseDevice waited for the full pipe, the alarm would end the
    // child by a signal, and the expected exit code would be missing. AwaitSound makes sure that
    // SDL is already writing, and it writes more than the pipe can hold.
    const auto play_and_end = [&] {
        alarm(20);
        Audio::OpenDevice();
        card.AwaitSound();
        Audio::CloseDevice();
        _exit(0);  // a normal exit would flush SDL's file, and wait for the pipe
    };
    EXPECT_EXIT(play_and_end(), testing::ExitedWithCode(0), "");
}

namespace {

// Counts in made_ how often a recording is rendered, which shows whether data was kept or
// released. The counter is atomic because rendering can happen on another thread.
class SoundClips : public testing::Test {
protected:
    std::shared_ptr<SoundClip> Clip(float length) {
        return std::make_shared<SoundClip>("", length, [this] { return ++made_, Recording(); });
    }
    static void PassTenSeconds() {
        // The bytes in a minute at kLongRate. Two minutes have room for two pieces of 50 seconds
        // but not for three, as 150 seconds are more than 120.
        constexpr size_t minute = sizeof(StoredFrame) * kLongRate * 60;
        SoundClip::EvictUnheard(10, 2 * minute, minute);
    }
    std::atomic<int> made_ = 0;
};

}  // namespace

TEST_F(SoundClips, LeastRecentlyHeardMusicIsReleasedFirst) {
    const auto tap = Clip(0.5f), map = Clip(50), battle = Clip(50), next = Clip(50);
    for (const auto& clip : {tap, map, battle}) clip->Data().Get();
    PassTenSeconds();
    EXPECT_EQ(made_, 3);
    next->Prepare();
    battle->MarkInUse();
    PassTenSeconds();
    for (const auto& clip : {tap, battle, next}) clip->Data().Get();
    EXPECT_EQ(made_, 4) << "playing, prepared and short sounds must stay in memory";
    map->Data().Get();
    EXPECT_EQ(made_, 5) << "released music must be made again";
}

TEST_F(SoundClips, ReleasedDataThatStillPlaysIsReused) {
    const auto music = Clip(50);
    const SoundData playing = music->Data();
    playing.Get();
    music->ReleaseData();
    EXPECT_EQ(&music->Data().Get(), &playing.Get()) << "the data must not be in memory twice";
}

TEST_F(SoundClips, ReleasedDataTakesUpMemoryAsLongAsItPlays) {
    const auto title = Clip(50), map = Clip(50), town = Clip(50);
    const SoundData fading = title->Data();
    for (const auto& clip : {title, map, town}) clip->Data().Get();
    PassTenSeconds();
    // The variable fading still holds the title's data, so title and town together take up 100
    // seconds, and map has to go.
    title->ReleaseData();
    for (const auto& clip : {title, town}) clip->MarkInUse();
    PassTenSeconds();
    // The comma waits for the data first and reads the counter afterwards; the other order could
    // miss a rendering.
    EXPECT_EQ((town->Data().Get(), made_), 3);
    EXPECT_EQ((map->Data().Get(), made_), 4) << "there must not be room for a third piece";
}

TEST_F(SoundClips, SoundsThatAreNoLongerNeededArentRendered) {
    std::promise<void> begin, end;
    // Reports through begin that rendering has started, then blocks it until the test sets end. It
    // can run just once, because a promise can be neither set nor asked for its future twice. It
    // doesn't count in made_.
    SoundClip slow("", 50, [&] { return begin.set_value(), end.get_future().wait(), Recording(); });
    slow.Prepare();
    begin.get_future().wait();
    const auto left = Clip(50), let_go = Clip(50), next = Clip(50), tap = Clip(0.5f), fog = Clip(24);
    left->Data();  // played, but stopped at once
    PassTenSeconds();
    PassTenSeconds();
    let_go->Prepare();
    let_go->ReleaseData();
    next->Prepare();
    // If these two waited for slow, Get would never return, since end is set later.
    for (const auto& clip : {tap, fog}) clip->Data().Get();
    EXPECT_EQ(made_, 2) << "short sounds and background noises must not wait for music";
    end.set_value();
    next->Data().Get();
    // Both left and let_go were requested before next; had they been rendered too, the count would
    // be 5.
    EXPECT_EQ(made_, 3);
}
