/*
 * Plays, stops and pauses events through the static calls of ZXAudioManager and checks what the
 * audio sources and the volume parameters report afterwards. SetUp() writes and loads the sounds.
 * Begin() then supplies the channel table and a sound table made for the test, starts the manager
 * and waits until it is initialised. From there a test calls the manager, moves both the loop and
 * the audio forward with Pass(), and looks at a channel's sources through Source(). Some tests
 * skip playback and question the manager's AudioDatabase directly about clips, paths and loading.
 */
#include "ui/audio/audio_manager.h"
#include "engine/audio/sound_clip.h"

#include "content/loader/published_content.h"
#include "engine/audio/audio.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "online/clock/internal_manager.h"
#include "ui/audio/audio_source_wrapper.h"
#include "ui/audio/audio_table.h"
#include "ui/zx_audio_manager.h"

using namespace game;
using enum SoundEvent;

namespace {

// All sounds are two seconds long, except the songs.
constexpr const char* kSounds = R"({
    "*": {"step": 2, "room": 0},
    "one": {"voices": {"a": {"instrument": "horn", "notes": "A4"}}},
    "two": {"like": "one"},
    "three": {"like": "one"},
    "song": {"like": "one", "loop": true, "step": 40},
    "song_by_others": {"like": "song", "twin": "song", "step": 20}
})";

// "Max" is the number of sources in a channel, so the third sound at once is the first to meet the
// "Behaviour" of Menu, SFX or Impacts, and the fourth that of Music. Match has no source at all.
// Nowhere has one, yet a sound sent there is expected not to play.
constexpr const char* kChannels = R"({"Table": [
    {"Name": "Menu", "Max": 2, "Behaviour": "Ignore"},
    {"Name": "SFX", "Max": 2, "Behaviour": "Overwrite", "IgnoreListenerPause": true},
    {"Name": "Impacts", "Max": 2, "Behaviour": "IgnoreUnlessPriorityHigher"},
    {"Name": "Music", "Max": 3, "Behaviour": "Overwrite"},
    {"Name": "Match", "Max": 0, "Behaviour": "Ignore"},
    {"Name": "Nowhere", "Max": 1, "Behaviour": "Ignore"}
]})";

// The text in `more` goes in just before the closing brace, so it must begin with a comma and hold
// complete JSON members. It may repeat a member that is already in the row, as some tests do with
// "LoadType". Nothing is escaped, so a quotation mark in a name would break the table.
std::string Row(const std::string& name, const std::string& channel, const std::string& paths, std::string more = "") {
    return R"({"Name": ")" + name + R"(", "AudioChannel": ")" + channel + R"(", "Paths": ")" + paths +
           R"(", "SoundGroup": "SFX", "LoadType": "Resources")" + more + "}";
}

class AudioManagerTest : public EngineTest {
protected:
    // Both files must be written before LoadSounds() reads them, and the sounds need the
    // instrument "horn" from the first one.
    void SetUp() override {
        EngineTest::SetUp();
        ASSERT_TRUE(
            engine::PlayerData().Write("sounds/instruments.json", R"({"horn": {"source": "Blown", "release": 0}})"));
        ASSERT_TRUE(engine::PlayerData().Write("sounds/test.json", kSounds));
        ASSERT_TRUE(engine::LoadSounds(engine::PlayerData()));
    }

    // Initialises a manager with these rows in its table.
    ZXAudioManager& Begin(std::vector<std::string> rows) {
        // Both tables must be in the content before the manager initialises, because its channels
        // and its AudioDatabase come from them.
        content_.AddText("client/audio_table.json", R"({"Table": [)" + engine::Join(rows, ",") + "]}");
        content_.AddText("client/channel_table.json", kChannels);
        content_.Start();
        // The clock is fixed at the start of 2027 so that seasons don't depend on the day of the
        // test run: a season from 2998 on has not begun, while one from year 1 until 2999 is under
        // way.
        TimerManager::InternalManager::Instance()->CurrentTime = engine::DateTime::From(2027, 1, 1).TotalSeconds();
        manager_ = ZXAudioManager::Instance();
        // Initialise() is a routine that needs the loop to run. The handle turns false when it has
        // finished, and until then the manager must not be used.
        const engine::TaskHandle start = manager_->Start(manager_->Initialise());
        WaitUntil([&] { return !start; });
        EXPECT_TRUE(manager_->Initialised);
        return *manager_;
    }
    // Works only after Begin(), as manager_ is null before. A channel's free sources are expected
    // to be taken in the order of their index, so index 0 holds the first sound.
    const AudioPlayer::AudioSourceWrapper& Source(AudioChannel channel, size_t index = 0) {
        return *manager_->AudioSources[channel][index];
    }
    // Lets time pass frame by frame, as the program does.
    static void Pass(float seconds) {
        // Adding a half rounds to the nearest number of frames instead of cutting off: 0.55
        // seconds give 11.5, hence 11 frames of 0.05 seconds.
        for (int i = 0; i < int(seconds * 20 + 0.5f); ++i) {
            engine::Loop::Step(0.05);
            // The audio has a clock of its own. It must advance by the same step as the loop, or
            // fades and playing positions would drift apart.
            engine::Audio::Advance(0.05f);
        }
    }

    PublishedContent content_;
    ZXAudioManager* manager_ = nullptr;
};

}  // namespace

// A single flipped bit in the settings file turns 1.0 into 5.0.
TEST_F(AudioManagerTest, ADamagedVolumeIsNeverLouderThanFull) {
    // Must be stored before Begin(), because the manager takes the volumes from the preferences
    // while it starts. The 5 is cut to 1, which is 0 decibels.
    engine::Preferences::SetFloat("Volume_Music", 5);
    Begin({});
    EXPECT_EQ(engine::Audio::Parameter("Volume_Music"), 0);  // decibels
}

// PlayOneShot() returns the length of the sound in seconds, and 0 if nothing was played.
TEST_F(AudioManagerTest, SoundsThatCantBePlayedAreSkipped) {
    EXPECT_EQ(ZXAudioManager::PlayOneShot(BtnSelect), 0) << "there is no manager yet";
    Begin({Row("BtnSelect", "Menu", "one"), Row("BtnAlt", "Menu", "nothing"), Row("BtnTab", "Match", "one"),
           Row("Unheard", "Menu", "one"), Row("BtnBack", "Nowhere", "one"),
           Row("UIAdd", "Menu", "one", R"(, "LoadType": "")")});
    EXPECT_EQ(ZXAudioManager::PlayOneShot(BtnSelect), 2);
    // These fail for different reasons: Invalid and Count have no row, BtnAlt names a sound that
    // doesn't exist, BtnTab and BtnBack have channels that can't play them, the "LoadType" of
    // UIAdd is empty, and MusTitle isn't in the table.
    for (const SoundEvent ev : {Invalid, Count, BtnAlt, BtnTab, BtnBack, UIAdd, MusTitle})
        EXPECT_EQ(ZXAudioManager::PlayOneShot(ev), 0) << int(ev);
    // Row() puts every sound into the group SFX. Only one of the two Menu sources is busy by now,
    // so the 0 that follows can't come from a full channel.
    std::erase_if(manager_->Mixers, [](const auto& mixer) { return mixer.GroupType == SoundGroup::SFX; });
    EXPECT_EQ(ZXAudioManager::PlayOneShot(BtnSelect), 0) << "the sound's group has no mixer";
}

TEST_F(AudioManagerTest, AFullChannelFollowsItsBehaviourInTheTable) {
    Begin({Row("BtnSelect", "Menu", "one"), Row("BtnAlt", "SFX", "one"), Row("BtnBack", "SFX", "two"),
           Row("HitMetal", "Impacts", "one", R"(, "Priority": 5)"),
           Row("HitRock", "Impacts", "two", R"(, "Priority": 2)"),
           Row("HitMiss", "Impacts", "three", R"(, "Priority": 3)"),
           Row("GoingKO", "Impacts", "three", R"(, "BehaviourOverride": "Overwrite")")});
    // The product is positive only if both calls started a sound, which fills the two sources of
    // Menu.
    EXPECT_GT(ZXAudioManager::PlayOneShot(BtnSelect) * ZXAudioManager::PlayOneShot(BtnSelect), 0);
    EXPECT_EQ(ZXAudioManager::PlayOneShot(BtnSelect), 0) << "both sources of the channel are still busy";

    // The two sounds start at 0 and 0.5 seconds. At 1 second BtnBack takes the source of the
    // first, so the second is left with 2 - 0.5 = 1.5 seconds. Had the newer one been replaced, 1
    // second would remain.
    ZXAudioManager::PlayOneShot(BtnAlt);
    Pass(0.5f);
    ZXAudioManager::PlayOneShot(BtnAlt);
    Pass(0.5f);
    EXPECT_GT(ZXAudioManager::PlayOneShot(BtnBack), 0);
    EXPECT_EQ(ZXAudioManager::GetRemainingDuration(BtnAlt), 1.5f) << "BtnBack must replace the older one";

    // Priorities 5 and 2 fill the channel. Another 2 is refused because an equal priority isn't
    // higher, while 3 replaces the 2 and leaves the 5 alone. No time passes in between, so
    // HitMetal still has its full two seconds.
    ZXAudioManager::PlayOneShot(HitMetal);
    ZXAudioManager::PlayOneShot(HitRock);
    EXPECT_EQ(ZXAudioManager::PlayOneShot(HitRock), 0);
    EXPECT_GT(ZXAudioManager::PlayOneShot(HitMiss), 0);
    EXPECT_EQ(ZXAudioManager::GetRemainingDuration(HitRock), 0);
    EXPECT_EQ(ZXAudioManager::GetRemainingDuration(HitMetal), 2);
    // The channel is still full. GoingKO gets in through its "BehaviourOverride", which takes the
    // place of the channel's own behaviour.
    EXPECT_GT(ZXAudioManager::PlayOneShot(GoingKO), 0);
}

TEST_F(AudioManagerTest, FadesTakeTheirTimeEvenIfTheyInterruptOthers) {
    // Equal limits leave no range for the volume, so the fades below can be checked against 0.8.
    Begin({Row("MusTitle", "Music", "one", R"(, "VolMin": 0.8, "VolMax": 0.8)")});
    const auto& source = Source(AudioChannel::Music);
    ZXAudioManager::PlayLooping(MusTitle, 1);
    EXPECT_EQ(source.Source.Volume(), 0);
    Pass(0.5f);
    EXPECT_NEAR(source.Source.Volume(), 0.4f, 0.02f);
    // This interrupts the fade-in halfway, at 0.4. The fade-out starts from there and still takes
    // its full second, so the volume is 0.2 after half of it.
    ZXAudioManager::Stop(MusTitle, 1);
    Pass(0.5f);
    EXPECT_NEAR(source.Source.Volume(), 0.2f, 0.02f);
    EXPECT_TRUE(source.Source.IsPlaying());
    // Half a second of the fade is left. The additional frame lets it finish and free the source.
    Pass(0.55f);
    EXPECT_TRUE(source.IsFree());

    ZXAudioManager::PlayLooping(MusTitle, 1);
    ZXAudioManager::Stop(MusTitle, 0.5f);
    Pass(0.6f);
    EXPECT_TRUE(source.IsFree()) << "a sound that is stopped in its first frame must free its source";

    engine::Clock::SetScale(0);  // a paused game
    ZXAudioManager::PlayLooping(MusTitle);
    ZXAudioManager::Stop(MusTitle, 0.5f);
    // Half of the fade-out is over when Resume() takes it back. The second that follows is twice
    // as long as the whole fade, so one that had not been cancelled would have time to end the
    // sound.
    Pass(0.25f);
    ZXAudioManager::Resume(MusTitle);
    Pass(1);
    EXPECT_TRUE(source.Source.IsPlaying());
    EXPECT_FLOAT_EQ(source.Source.Volume(), 0.8f);
}

TEST_F(AudioManagerTest, APausedSoundResumesWhereItWas) {
    Begin({Row("MusTitle", "Music", "one"), Row("MusShop", "Music", "two")});
    const auto& source = Source(AudioChannel::Music);
    ZXAudioManager::PlayLooping(MusTitle);
    Pass(0.5f);
    // The sound plays on while it fades out, so it halts at 0.5 + 0.5 = 1 second and not where
    // Pause() was called. The tolerance of 0.06 allows for one frame.
    ZXAudioManager::Pause(MusTitle, 0.5f);
    Pass(2);
    EXPECT_TRUE(source.Paused);
    EXPECT_NEAR(source.Source.Position(), 1, 0.06f);
    // Stop() passes over a paused sound, and MusShop has to take another of the three Music
    // sources.
    ZXAudioManager::Stop(MusTitle);
    ZXAudioManager::PlayLooping(MusShop);
    EXPECT_EQ(source.Source.Clip()->Name(), "one") << "a paused source must be neither stopped nor reused";
    ZXAudioManager::Resume(MusTitle, 0.5f);
    EXPECT_EQ(source.Source.Volume(), 0);
    Pass(0.6f);
    EXPECT_EQ(source.Source.Volume(), 1);
    ZXAudioManager::Pause(MusTitle);
    // Unlike Stop(), this frees paused sources as well.
    ZXAudioManager::StopAllSound();
    EXPECT_TRUE(source.IsFree());
}

TEST_F(AudioManagerTest, StoppingAnEventSparesOthersWithTheSameClip) {
    // Both events play the clip "one", so the manager must remember which event a source belongs
    // to. Comparing clips would stop both.
    Begin({Row("MusTitle", "Music", "one"), Row("MusShop", "Music", "one")});
    ZXAudioManager::PlayLooping(MusTitle);
    ZXAudioManager::PlayLooping(MusShop);
    ZXAudioManager::Stop(MusTitle);
    EXPECT_EQ(ZXAudioManager::GetRemainingDuration(MusTitle), 0);
    EXPECT_GT(ZXAudioManager::GetRemainingDuration(MusShop), 0);
    ZXAudioManager::SetVolume(MusShop, 0.5f);
    ZXAudioManager::SetPitch(MusShop, 2);
    // MusShop was started second and therefore has index 1.
    EXPECT_EQ(Source(AudioChannel::Music, 1).Source.Volume(), 0.5f);
    EXPECT_EQ(Source(AudioChannel::Music, 1).Source.Pitch(), 2);
    // The last argument sends the sound to Menu instead of Music, the channel in the table.
    // MusShop now plays in both.
    ZXAudioManager::PlayOneShot(MusShop, 0, AudioChannel::Menu);
    ZXAudioManager::Stop(MusShop);
    EXPECT_TRUE(Source(AudioChannel::Menu).Source.IsPlaying())
        << "Stop() must not affect other channels than the event's own";
    // The source at index 0 has been free since MusTitle was stopped, so it is used again. Volume
    // and pitch here apply to this one playback.
    ZXAudioManager::PlayOneShot(MusTitle, {.volume = 0.5f, .pitch = 1.5f});
    EXPECT_EQ(Source(AudioChannel::Music).Source.Volume(), 0.5f);
    EXPECT_EQ(Source(AudioChannel::Music).Source.Pitch(), 1.5f);
}

TEST_F(AudioManagerTest, ASongContinuesWhereAnotherVersionOfItStopped) {
    // The sounds are twins of different length, 40 and 20 seconds, so the place is carried over as
    // a share of the song and not in seconds: 10 of 40 seconds become 5 of 20. The five silent
    // seconds in between don't count.
    Begin({Row("MusTitle", "Music", "song"), Row("MusShop", "Music", "song_by_others")});
    const auto& source = Source(AudioChannel::Music).Source;
    ZXAudioManager::PlayLooping(MusTitle);
    EXPECT_EQ(source.Volume(), 1);
    Pass(10);
    ZXAudioManager::Stop(MusTitle);
    Pass(5);
    ZXAudioManager::PlayLooping(MusShop);
    EXPECT_FLOAT_EQ(source.Position(), 5) << "a quarter of the song was over";
    EXPECT_EQ(source.Volume(), 0) << "a song that starts in its middle must fade in";
    Pass(1);
    EXPECT_EQ(source.Volume(), 1);
    ZXAudioManager::Pause(MusShop);
    Pass(5);
    // Ending a paused song must store its place, too. MusShop went from 5 to 6 of 20 seconds
    // before the pause, and the same share of 40 seconds is 12.
    manager_->EndPaused(MusShop);
    ZXAudioManager::PlayLooping(MusTitle);
    EXPECT_FLOAT_EQ(source.Position(), 12);
}

TEST_F(AudioManagerTest, TheOldestSoundIsTheOneThatStartedFirst) {
    Begin({Row("MusTitle", "Music", "song"), Row("MusShop", "Music", "one"), Row("MusHub", "Music", "two"),
           Row("MusLanding", "Music", "three")});
    ZXAudioManager::PlayLooping(MusTitle);
    Pass(10);
    ZXAudioManager::Stop(MusTitle);
    // MusShop, MusTitle and MusHub fill the channel, and MusLanding needs one of their sources.
    // MusTitle continues at 10 seconds and so has the highest position, although MusShop started
    // earlier. Age must therefore be judged by the start and not by the position.
    for (const SoundEvent ev : {MusShop, MusTitle, MusHub, MusLanding}) ZXAudioManager::PlayLooping(ev);
    EXPECT_EQ(ZXAudioManager::GetRemainingDuration(MusShop), 0) << "the oldest sound must be replaced";
    EXPECT_GT(ZXAudioManager::GetRemainingDuration(MusTitle), 0);
}

TEST_F(AudioManagerTest, VolumeTakesEffectAtOnceAndSurvivesMuting) {
    Begin({});
    // Reads the parameter in decibels that is really applied, whereas GetGroupVolume() returns the
    // setting between 0 and 1. A setting of 0 corresponds to -80.
    const auto heard = [](const char* group) { return engine::Audio::Parameter(std::string("Volume_") + group); };
    EXPECT_EQ(engine::Preferences::GetFloat("Volume_Music"), 1);
    ZXAudioManager::SetGroupVolume(SoundGroup::Music, 0.5f);
    EXPECT_FLOAT_EQ(heard("Music"), -2.5f);
    EXPECT_EQ(ZXAudioManager::GetGroupVolume(SoundGroup::Music), 0.5f);
    ZXAudioManager::SetGroupVolume(SoundGroup::SFX, 0);
    EXPECT_EQ(heard("SFX"), -80);
    ZXAudioManager::SetGroupVolume(SoundGroup::SFX, 1);

    // The result tells whether the call changed anything, so muting a muted group returns false.
    EXPECT_TRUE(ZXAudioManager::MuteGroup(SoundGroup::Music));
    EXPECT_FALSE(ZXAudioManager::MuteGroup(SoundGroup::Music));
    // A volume set during muting is kept but not heard: the parameter stays at -80 and becomes 0
    // decibels only with UnmuteGroup().
    ZXAudioManager::SetGroupVolume(SoundGroup::Music, 1);
    EXPECT_EQ(heard("Music"), -80);
    EXPECT_TRUE(ZXAudioManager::UnmuteGroup(SoundGroup::Music));
    EXPECT_EQ(heard("Music"), 0);

    // The game is muted in the background. Groups that were muted before stay muted.
    engine::Component& component = *manager_;
    ZXAudioManager::MuteGroup(SoundGroup::SFX);
    // The focus is lost twice in a row. The second time, Music is already silent because of the
    // first, and this must not be taken for a mute that outlasts the return.
    for (const bool focus : {false, false}) component.OnFocus(focus);
    EXPECT_EQ(heard("Music"), -80);
    component.OnFocus(true);
    EXPECT_EQ(heard("Music"), 0);
    EXPECT_EQ(heard("SFX"), -80);
    ZXAudioManager::UnmuteGroup(SoundGroup::SFX);
}

TEST_F(AudioManagerTest, PlaylistsPickTheNextClip) {
    // The empty entry and the absent clip drop out of the first list, which leaves one, two, three
    // and then one again. BtnBack has no "Playlist" and stays with its first clip.
    Begin({Row("BtnSelect", "Menu", "one,two,,three,absent", R"(, "Playlist": "Sequential")"),
           Row("BtnAlt", "Menu", "one,two", R"(, "Playlist": "Random")"), Row("BtnBack", "Menu", "two,one")});
    // GetClip() moves a playlist on, so each call of this has a side effect.
    const auto next = [&](SoundEvent ev) {
        return manager_->AudioDatabase->GetAudioObject(ev)->GetClip()->Clip->Name();
    };
    for (const char* clip : {"one", "two", "three", "one"}) EXPECT_EQ(next(BtnSelect), clip);
    for (int i = 0; i < 10; ++i) EXPECT_NE(next(BtnAlt), next(BtnAlt)) << "a clip must not be repeated at once";
    EXPECT_EQ(next(BtnBack) + next(BtnBack), "twotwo");
}

TEST_F(AudioManagerTest, SeasonalClipsReplaceTheOthersOnlyInTheirSeason) {
    const auto season = [](const char* from, const char* until) {
        return std::string(R"(, "SeasonalPathOverride": "two|)") + from + "|" + until + "\"";
    };
    Begin({Row("BtnSelect", "Menu", "one", season("1/1/0001", "1/1/2999")),
           Row("BtnAlt", "Menu", "one", season("1/1/2998", "1/1/2999")),
           Row("BtnBack", "Menu", "one", season("soon", "1/1/2999"))});
    // Paths already holds the result of the choice, so nothing has to be played or loaded to check
    // it.
    const auto path = [&](SoundEvent ev) { return manager_->AudioDatabase->GetAudioObject(ev)->Paths.at(0); };
    EXPECT_EQ(path(BtnSelect), "two");
    EXPECT_EQ(path(BtnAlt), "one") << "the season of the other clip hasn't begun";
    EXPECT_EQ(path(BtnBack), "one") << "the beginning of the other clip's season isn't a date";
}

TEST_F(AudioManagerTest, ClipsOfAPartOfTheLandTakeTurns) {
    Begin({Row("BtnSelect", "Menu", "one", R"(, "Parts": {"2": ["two", "three"]})"), Row("BtnAlt", "Menu", "one")});
    AudioObject& button = *manager_->AudioDatabase->GetAudioObject(BtnSelect);
    // GoTo() applies to the whole table. BtnAlt has no "Parts" and must keep its usual clip
    // wherever the player goes.
    const auto heard = [&](int part) {
        manager_->AudioDatabase->GoTo(part);
        EXPECT_EQ(manager_->AudioDatabase->GetAudioObject(BtnAlt)->GetClip()->Clip->Name(), "one");
        return button.GetClip()->Clip->Name();
    };
    EXPECT_EQ(heard(1), "one");
    EXPECT_EQ(heard(2), "two") << "TakeTurn() hasn't been called yet";
    for (const char* clip : {"two", "three", "two"}) {
        // The first turn only begins the list, so "two" is heard again before "three", and the
        // third turn starts over. Part 1 has no clips of its own, and a turn there must change
        // nothing.
        for (const int part : {1, 2}) button.TakeTurn(part);
        EXPECT_EQ(heard(2), clip);
        EXPECT_EQ(heard(-1), "one");
    }
}

TEST_F(AudioManagerTest, ClipsAreLoadedAndUnloadedWithTheirScreens) {
    engine::LogCapture log;
    // BtnSelect names no states and is loaded for good, while TagIn is loaded only for Map and
    // Hub. Both use the clip "one", hence the warning. The log must be captured before Begin(),
    // which reads the table.
    Begin({Row("BtnSelect", "Menu", "one"), Row("TagIn", "Menu", "one", R"(, "States": "Map|Hub")")});
    EXPECT_TRUE(log.Has("Conflict between persistent and non persistent sounds: one"));
    AudioTable& table = *manager_->AudioDatabase;
    const auto& clips = table.GetAudioObject(TagIn)->Clips;
    EXPECT_TRUE(clips.empty());
    table.LoadObjectsForState("Map");
    EXPECT_EQ(clips.size(), 1u);

    // The order matters: mark for the old screen, load for the new one, then unload. Loading in
    // between is how Hub keeps clips that Map has marked. Battle isn't among the states of TagIn,
    // so the second round drops them.
    table.MarkClipsForUnload("Map");
    table.LoadObjectsForState("Hub");
    table.UnloadObjectsForState("Map");
    EXPECT_EQ(clips.size(), 1u) << "the clips must stay, because the next screen needs them, too";
    table.MarkClipsForUnload("Hub");
    table.LoadObjectsForState("Battle");
    table.UnloadObjectsForState("Hub");
    EXPECT_TRUE(clips.empty());
    EXPECT_EQ(table.GetAudioObject(BtnSelect)->Clips.size(), 1u);
}

TEST_F(AudioManagerTest, SoundsOfCreaturesAreLoadedFromBundles) {
    const std::string bundled = R"(, "LoadType": "AssetBundles")";
    Begin(
        {Row("sfx_owl_att_regular", "Menu", "package/voices/two", bundled), Row("bad", "Menu", "voices/two", bundled)});
    AudioObject* owl = manager_->AudioDatabase->GetExternalAudioObject("sfx_owl_att_regular");
    ASSERT_TRUE(owl);
    EXPECT_FALSE(manager_->AudioDatabase->GetExternalAudioObject("sfx_owl_going_ko"));
    EXPECT_EQ(ZXAudioManager::PlayOneShot(owl), 0);
    // Loads are counted: two calls need two calls of UnloadClips(), but the clip is in the list
    // only once. It arrives later, so the test has to wait for it.
    owl->LoadClips();
    owl->LoadClips();  // there are two owls in the battle
    WaitUntil([&] { return !owl->Clips.empty(); });
    EXPECT_EQ(ZXAudioManager::PlayOneShot(owl), 2);
    ZXAudioManager::PlayMonsterSound(owl, true);
    owl->UnloadClips();
    EXPECT_EQ(owl->Clips.size(), 1u);
    owl->UnloadClips();
    EXPECT_TRUE(owl->Clips.empty());

    owl->LoadClips();
    // No frame has passed since LoadClips(), so the clip is still on its way.
    owl->UnloadClips();
    Pass(0.5f);
    EXPECT_TRUE(owl->Clips.empty()) << "a clip that arrives after its unloading must be returned";
}
