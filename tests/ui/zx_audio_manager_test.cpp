/*
 * Plays sounds through the audio manager of a running game and checks which events can be heard,
 * how long they last and what ends them. Most tests use a fixture that loads the sounds before the
 * game starts, moves frames and audio time forward together, and takes an event as playing while
 * it has time left. The tests drive the manager directly or through screens, dialogues, battles,
 * eggs and chests, and these share its state, so the calls within a test build on one another.
 * Some restart or reload the game to see what outlasts a session, such as the position of the
 * music and the turn of each piece.
 */
#include "ui/zx_audio_manager.h"

#include "battle/battle_loader.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "devtools/straight_to_battle.h"
#include "engine/audio/audio.h"
#include "engine/audio/sound_clip.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "game_test.h"
#include "map/map_manager.h"
#include "monsters/hatch_system.h"
#include "navigation/state_root_component.h"
#include "rewards/chests/chest_system.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/audio/audio_source_wrapper.h"
#include "ui/audio/audio_table.h"
#include "ui/audio/sound_components.h"

using namespace game;
using enum SoundEvent;

namespace {

class GameSound : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // If the sounds can't be loaded, GoogleTest skips the body of the test, so no test goes on
        // to report silence for the wrong reason.
        ASSERT_TRUE(engine::LoadSounds(engine::Package()));
        StartGame();
    }
    // Frames and audio have separate clocks, and both must move: fades and state changes need
    // frames, the position of a sound needs audio time. Pass(0.5f) runs 15 frames and then
    // advances the audio by half a second.
    static void Pass(float seconds) {
        engine::Loop::RunFrames(int(seconds * 30));
        engine::Audio::Advance(seconds);
    }
    // A sound that is fading out still has time left and counts as playing, so a test must let the
    // fade pass before it expects silence.
    static bool Plays(SoundEvent ev) { return ZXAudioManager::GetRemainingDuration(ev) > 0; }
};

// Lets the map scroll into its next part while the player leaves it.
class ScrollsOn final : public ListenerHandlerComponent<IStateHandler<State::Map>> {
    int StateListenerPriority(State::Map) const override { return -100; }
    void OnEnterState(State::Map, State::Type) override {}
    void OnExitState(State::Map, State::Type) override { ZXAudioManager::Instance()->SubChapterChanged(3, 2); }
};

}  // namespace

TEST_F(GameSound, EveryEventAndEveryCreatureHasASound) {
    AudioTable& table = *ZXAudioManager::Instance()->AudioDatabase;
    // The sounds of these screens are loaded by hand, as the test doesn't visit the screens.
    for (const char* screen : {"Battle", "Map", "Hatch", "Incubation", "DailyLogin"}) table.LoadObjectsForState(screen);
    // Relies on the order of the enum: the events between Invalid and the first creature sound are
    // tried here. A new event in this range is covered without a change to the test, one behind it
    // isn't.
    for (int value = int(Invalid) + 1; value < int(sfx_mon_abs_earth_1_att_regular); ++value) {
        const auto ev = SoundEvent(value);
        EXPECT_GT(ZXAudioManager::PlayOneShot(ev), 0) << engine::EnumName(ev);
        ZXAudioManager::Stop(ev);
    }
    EXPECT_NE(table.GetAudioObject(PvPFound)->Paths, table.GetAudioObject(MusArenaFound)->Paths)
        << "the two sounds play at the same time, so they must differ";
    EXPECT_GT(table.ExternalAudioObjects.Size(), 100u);
    // The voices of the creatures are loaded in a loop of their own and get three frames to arrive
    // before the first is played.
    for (const auto& [name, voice] : table.ExternalAudioObjects) voice->LoadClips();
    engine::Loop::RunFrames(3);
    for (const auto& [name, voice] : table.ExternalAudioObjects)
        EXPECT_GT(ZXAudioManager::PlayOneShot(voice.get(), 0, AudioChannel::Menu), 0) << name;
}

// Coins fly into the bar on many screens, and tutorials refuse taps on most.
TEST_F(GameSound, CoinsAndRefusedTapsAreHeardOutsideBattles) {
    ASSERT_TRUE(StateManager::IsState<State::Map>());
    for (const SoundEvent ev : {CollectSC, GemInvalid})
        EXPECT_GT(ZXAudioManager::PlayOneShot(ev), 0) << engine::EnumName(ev);
}

TEST_F(GameSound, TheReadmeOfTheSoundsListsAllMusic) {
    const std::string table = engine::Package().Read("sounds/README.md").bytes;
    // The list is checked in both directions: each music file must be named in backticks, and each
    // name in backticks that starts with "music/" must belong to a sound.
    for (const std::string& name : engine::SoundNames())
        if (name.starts_with("music/")) EXPECT_NE(table.find("`" + name + "`"), table.npos) << name;
    // The step past the backtick keeps the search from finding the same entry forever. If
    // "`music/boss`" starts at 10, its closing backtick is at 21, and the name is the 21 - 10 - 1
    // = 10 characters from 11 on.
    for (size_t at = 0; (at = table.find("`music/", at)) != table.npos; ++at) {
        const std::string name = table.substr(at + 1, table.find('`', at + 1) - at - 1);
        EXPECT_TRUE(engine::FindSound(name)) << name;
    }
}

TEST_F(GameSound, EachPartOfTheMapHasItsOwnMusic) {
    ZXAudioManager& manager = *ZXAudioManager::Instance();
    ASSERT_TRUE(StateManager::IsState<State::Map>());
    // The first number is the new part of the map, the second the one before it, with -1 for none.
    // Part 2 plays the sounds with 10101 in their names, part 3 those with 10102.
    manager.SubChapterChanged(2, -1);
    Pass(1.1f);
    EXPECT_TRUE(Plays(MusMap10101) && Plays(AmbBg10101Loop));
    manager.SubChapterChanged(3, 2);
    EXPECT_TRUE(Plays(MusMap10101) && Plays(MusMap10102)) << "both play during the cross-fade";
    // The cross-fade must be over after 1.1 seconds. The check before this line runs with no time
    // in between, when the old music has only begun to fade.
    Pass(1.1f);
    EXPECT_FALSE(Plays(MusMap10101) || Plays(AmbBg10101Loop));
    EXPECT_TRUE(Plays(MusMap10102) && Plays(AmbBg10102Loop));

    ZXAudioManager::StartCinematicMusic(MusCine101Danger);
    // No time passes before this check, so the map's sounds must stop at once here, without a
    // fade.
    EXPECT_FALSE(Plays(MusMap10102) || Plays(AmbBg10102Loop));
    ZXAudioManager::StopCinematicMusic();
    ZXAudioManager::ReturnToMap();
    Pass(1.1f);
    EXPECT_FALSE(Plays(MusCine101Danger));
    EXPECT_TRUE(Plays(MusMap10102) && Plays(AmbBg10102Loop)) << "the map's sounds must return after the conversation";
}

TEST_F(GameSound, TheMapsMusicReturnsAfterAConversation) {
    ZXAudioManager::Instance()->SubChapterChanged(2, -1);
    Pass(1.1f);
    ASSERT_TRUE(Plays(MusMap10101));
    // Unlike the test above, this one goes through the dialogue system, which has to silence the
    // map and bring its music back by itself.
    DialogueSystem::Instance()->StartDialogue("nightfall");
    ASSERT_TRUE(RunUntil([] { return !Plays(MusMap10101); })) << "the conversation has its own music";
    DialogueSystem::Instance()->ForceEndDialogue();
    EXPECT_TRUE(RunUntil([] { return Plays(MusMap10101); }));
}

TEST_F(GameSound, TheNextScreensMusicContinuesAtTheSamePosition) {
    ZXAudioManager& manager = *ZXAudioManager::Instance();
    manager.SubChapterChanged(2, -1);
    engine::Object::Create("Shop")->Add<StateRootComponent>()->State = State::Shop();
    // The map's music gets a lead of ten seconds, which the shop's music has to take over.
    Pass(10);
    Open<State::Shop>();
    EXPECT_EQ(manager.CurrentStateSound, MusShop);
    const float length = manager.AudioDatabase->GetAudioObject(MusShop)->Clips.front()->Clip->Length();
    // Music that began anew would have almost its whole length left. If it is 60 seconds long,
    // fewer than 51 may remain after the ten seconds on the map, which leaves one second of
    // tolerance.
    EXPECT_LT(ZXAudioManager::GetRemainingDuration(MusShop), length - 9)
        << "the market's music must continue at the position of the map's music";
    Pass(2);
    EXPECT_FALSE(Plays(MusMap10101));
    Open<State::Map>();
    Pass(2);
    EXPECT_FALSE(Plays(MusShop));
    // The map's music follows the part of the map and isn't kept as the sound of a state.
    EXPECT_EQ(manager.CurrentStateSound, Invalid);
}

TEST_F(GameSound, AllSoundsOfTheMapEndWhenThePlayerLeavesIt) {
    ZXAudioManager& manager = *ZXAudioManager::Instance();
    manager.SubChapterChanged(2, -1);
    engine::Object::Create("Shop")->Add<StateRootComponent>()->State = State::Shop();
    // While the map is being left, this listener announces part 3, so the manager is asked for new
    // map music in the middle of the exit. Neither that music nor its entry in ActiveBGEvents may
    // remain.
    engine::Object::Create("Map")->Add<ScrollsOn>();
    Open<State::Shop>();
    Pass(2);
    EXPECT_FALSE(Plays(MusMap10102) || Plays(AmbBg10102Loop));
    EXPECT_TRUE(manager.ActiveBGEvents.empty()) << "otherwise, the map would be silent the next time";
}

TEST_F(GameSound, ABattleHasTheMusicOfItsPlace) {
    ZXAudioManager::PlayBattleMusic();
    EXPECT_EQ(ZXAudioManager::Instance()->CurrentBattleBGM, Invalid) << "there is no battle";
    BattleLoader* loader = BattleLoader::Instance();
    // An entry with a chapter and the id of its part is enough for the manager to choose the
    // music, so no real battle has to be loaded.
    loader->BattleEntry = std::make_shared<BattleTableEntry>();
    loader->BattleEntry->Chapter = 1;
    loader->SubChapterID = 1;
    ZXAudioManager::PlayBattleMusic();
    EXPECT_TRUE(Plays(MusBattle101));
    Pass(1);
    // Started counts the sounds that were started. If it stays the same, the second call has left
    // the running music alone instead of starting it over.
    const int started = ZXAudioManager::Instance()->Started;
    ZXAudioManager::PlayBattleMusic();  // the next round
    EXPECT_EQ(ZXAudioManager::Instance()->Started, started) << "the music is already playing";
    Pass(9);
    // The rest is noted right before the stop. The three seconds of fade and silence must not
    // count, so the same rest is expected when the music comes back.
    const float rest = ZXAudioManager::GetRemainingDuration(MusBattle101);
    ZXAudioManager::StopBattleMusic();  // as the jingle after a won round does
    Pass(3);
    EXPECT_FALSE(Plays(MusBattle101));
    ZXAudioManager::PlayBattleMusic();
    EXPECT_NEAR(ZXAudioManager::GetRemainingDuration(MusBattle101), rest, 0.5f)
        << "the music must continue where it was stopped";

    // A stop during a pause must be final: the Resume() that the special would still send may not
    // bring the music back.
    ZXAudioManager::PauseBattleMusic(0.2f);
    Pass(0.5f);
    ZXAudioManager::StopBattleMusic();  // the battle ended in the middle of a special
    ZXAudioManager::Resume(MusBattle101);
    EXPECT_FALSE(Plays(MusBattle101));

    // The same battle now counts as a boss battle, which has its own music event. No new entry is
    // needed, as the type is read when the music starts.
    loader->BattleEntry->BattleType = BattleType::Boss;
    ZXAudioManager::PlayBattleMusic();
    ZXAudioManager::PlayOneShot(BtnSelect);
    ZXAudioManager::StopAllSound();
    EXPECT_FALSE(Plays(MusBattleBoss));
    EXPECT_TRUE(Plays(BtnSelect)) << "the sounds of buttons must play on";
    // A material that has no sound of its own falls back to the default hit.
    EXPECT_EQ(ZXAudioManager::GetEventFromMaterial(PhysicalMaterialType(9)), HitDefault);
}

TEST_F(GameSound, ThePiecesOfAPlaceTakeTurnsFromBattleToBattle) {
    // An event keeps its name while the piece behind it changes, so the tests compare the path of
    // its first file.
    const auto piece_of = [](SoundEvent ev) {
        return ZXAudioManager::Instance()->AudioDatabase->GetAudioObject(ev)->Paths.at(0);
    };
    // Returns the piece that plays in the next battle. It must be the one that was prepared while the battle loaded.
    const auto music_in = [&](State::Type fight) {
        // The exit handler is called directly, as no real battle is loaded. The prepared pieces
        // are noted before the map reports another part, because that report must not replace
        // them. The comparison works as an index: false picks the first entry and true picks the
        // boss music.
        ZXAudioManager& manager = *ZXAudioManager::Instance();
        manager.OnExitState(State::All(), fight);
        const std::string prepared[] = {piece_of(MusBattle101), piece_of(MusBattleBoss)};
        manager.SubChapterChanged(1, -1);  // the map is still scrolling
        fight == State::Battle() ? ZXAudioManager::PlayBattleMusic() : ZXAudioManager::PlayArenaBattleMusic();
        const SoundEvent ev = manager.CurrentBattleBGM;
        EXPECT_EQ(piece_of(ev), prepared[ev == MusBattleBoss]);
        // The music must have stopped before the next fight, or that fight would find it still
        // playing.
        ZXAudioManager::StopBattleMusic();
        return piece_of(ev);
    };
    using enum BattleTier;
    // Marks the rows that are fought in the arena and have no battle number.
    constexpr int arena = -1;
    // The order of the rows matters, since each fight moves the turn of its place on. Battle 16
    // goes through battle_hills, battle_hills_late, battle_3 and battle, and its fifth fight
    // starts again with battle_hills. The arena takes turns independently, so the arena rows in
    // between don't disturb this.
    const struct {
        int battle;
        BattleTier difficulty;
        const char* piece;
        bool is_after_restart = false;
    } fights[] = {
        {0, Normal, "music/battle"},
        {6, Normal, "music/battle_2"},
        {9, Hard, "music/battle_4"},
        {14, Normal, "music/boss"},
        {16, Normal, "music/battle_hills"},
        {arena, Normal, "music/arena"},
        {16, Hard, "music/battle_hills_late"},
        {arena, Normal, "music/arena_high"},
        {16, Normal, "music/battle_3", true},
        {arena, Normal, "music/boss"},
        {16, Extreme, "music/battle"},
        {arena, Normal, "music/boss_2", true},
        {16, Hard, "music/battle_hills"},
        {24, Extreme, "music/battle_hills"},
        {28, Normal, "music/boss_hills"},
        {24, Extreme, "music/battle_hills_late"},  // the boss battle in between doesn't count as a turn
        {14, Normal, "music/boss_2", true},
        {30, Normal, "music/battle_chimney"},
        {46, Hard, "music/battle_water"},
        {60, Normal, "music/battle_heights"},
        {74, Extreme, "music/battle_hours"},
        {84, Hard, "music/last_boss"},
    };
    for (const auto& [battle, difficulty, piece, is_after_restart] : fights) {
        // The turn must survive a restart: battle 16 goes on with its third piece, not with its
        // first.
        if (is_after_restart) Restart();
        if (battle == arena) {
            EXPECT_EQ(music_in(State::BattlePvP()), piece);
            continue;
        }
        const engine::Async<void> choice = ChooseBattle(battle, difficulty);
        // The battle must be fully chosen before its music is prepared, or the piece would belong
        // to the battle before.
        ASSERT_TRUE(RunUntil([&] { return choice.IsDone(); }));
        EXPECT_EQ(music_in(State::Battle()), piece) << battle;
    }
    // No battle is chosen here. The report of the map alone must switch the piece, to the same one
    // as in battle 30.
    ZXAudioManager::Instance()->SubChapterChanged(6, -1);
    EXPECT_EQ(piece_of(MusBattle101), "music/battle_chimney")
        << "sounds that differ in this part of the land must differ on its map, too";
}

TEST_F(GameSound, MusicContinuesWhereItWasWhenTheGameWasClosed) {
    ZXAudioManager::PlayLooping(MusBattleBoss);
    Pass(20);
    const float rest = ZXAudioManager::GetRemainingDuration(MusBattleBoss);
    // The position must have been stored by the time Quit() returns, since the restarted game can
    // learn it only from there.
    engine::Loop::Quit();
    Restart();
    ZXAudioManager::PlayLooping(MusBattleBoss);
    EXPECT_NEAR(ZXAudioManager::GetRemainingDuration(MusBattleBoss), rest, 0.5f);
}

TEST_F(GameSound, MusicStaysInMemoryForAMinuteAfterItsEnd) {
    // The reference stays valid because the game isn't restarted within this test.
    const auto& tune = *ZXAudioManager::Instance()->AudioDatabase->GetAudioObject(MusEggGacha)->Clips.front();
    ZXAudioManager::PlayLooping(MusEggGacha);
    Pass(200);
    EXPECT_TRUE(tune.Loaded);
    ZXAudioManager::Stop(MusEggGacha);
    // The clip must still be loaded 50 seconds after the stop and be gone after 65, so the minute
    // is checked with some room on both sides. The 200 seconds before show that playing time
    // doesn't count.
    Pass(50);
    EXPECT_TRUE(tune.Loaded) << "the player may hatch another egg and hear it again";
    Pass(15);
    EXPECT_FALSE(tune.Loaded);
}

TEST_F(GameSound, AReloadEndsAPauseOfAllSounds) {
    ZXAudioManager::PauseAllSound();
    Reload();
    ZXAudioManager::PlayOneShot(MusHub);
    // A paused sound has time left, too, so Plays() couldn't tell the difference. Only a remaining
    // time that shrinks shows that the pause is over.
    const float left = ZXAudioManager::GetRemainingDuration(MusHub);
    Pass(1);
    EXPECT_LT(ZXAudioManager::GetRemainingDuration(MusHub), left);
}

// The player has gone to another window while the game reloaded.
TEST_F(GameSound, AReloadBehindAnotherWindowIsSilent) {
    const auto music = [] { return engine::Audio::Parameter("Volume_Music"); };
    // The focus is lost before the reload, so the new manager gets no notice of it and has to ask
    // the device when it starts. A volume of -80 is silence, and 0 is the normal level.
    engine::Device().has_focus = false;
    Reload();
    EXPECT_EQ(music(), -80);
    engine::Device().has_focus = true;
    engine::Component& manager = *ZXAudioManager::Instance();
    manager.OnFocus(true);
    EXPECT_EQ(music(), 0);
}

TEST_F(GameSound, EachTapOnAButtonPlaysOneSound) {
    auto* button = engine::Object::Create("Button")->Add<engine::Button>();
    // Repeats what a real tap does: the event system announces the click, the button acts, and one
    // step lets the manager decide on the sound. StopAllSound() spares the sounds of buttons, so
    // these three are stopped one by one, or an earlier click would still be heard.
    const auto click = [&] {
        ZXAudioManager::StopAllSound();
        for (const SoundEvent ev : {BtnSelect, BtnBack, BtnTab}) ZXAudioManager::Stop(ev);
        engine::EventSystem::Clicking.Raise(button->GetObject());
        button->Click();
        engine::Loop::Step();
    };
    click();
    EXPECT_TRUE(Plays(BtnSelect));
    // With this component, its event replaces the default sound of the button.
    auto* sound = button->GetObject()->Add<AudioPlayOneShot>();
    sound->EnumName = "BtnTab";
    click();
    EXPECT_TRUE(Plays(BtnTab) && !Plays(BtnSelect));
    sound->EnumName = "BtnBack";
    sound->PlaySound();
    EXPECT_TRUE(Plays(BtnBack)) << "animations can call PlaySound(), too";
    sound->EnumName = "BtnTab";
    // The action plays its sound during the click, and the sound of the component must then be
    // dropped, or the player would hear both.
    button->Clicked.Add(button, [] { ZXAudioManager::PlayOneShot(BtnBack); });
    click();
    EXPECT_TRUE(Plays(BtnBack) && !Plays(BtnTab)) << "the button's action has its own sound";
    button->Clicked.RemoveAll();
    button->SetInteractable(false);
    click();
    EXPECT_FALSE(Plays(BtnTab));

    for (const char* name : {"Face", "Settings"}) {
        Press(name);
        RunUntilCalm();
    }
    // The tap beside the settings closes them and must start exactly one sound, so the counter is
    // compared instead of a certain event.
    const int started = ZXAudioManager::Instance()->Started;
    Press("Beside");
    EXPECT_FALSE(engine::Object::Find("SettingsMenu"));
    EXPECT_EQ(ZXAudioManager::Instance()->Started, started + 1);
}

TEST_F(GameTest, BattleMusicEndsWhenThePlayerLeavesInTheMiddle) {
    ASSERT_TRUE(engine::LoadSounds(engine::Package()));
    player = TestPlayer::Experienced();
    StartGame();
    // Asks for the current battle music at each call, so it also notices music that starts later.
    // The event itself is kept in a variable below, since the manager may forget it when the
    // battle is left.
    const auto plays = [] {
        return ZXAudioManager::GetRemainingDuration(ZXAudioManager::Instance()->CurrentBattleBGM) > 0;
    };
    EnterBattle();
    ASSERT_TRUE(RunUntil(plays));
    const SoundEvent music = ZXAudioManager::Instance()->CurrentBattleBGM;
    // The jingle of a defeat plays along with the battle music, and leaving must end both.
    ZXAudioManager::PlayOneShot(MusDefeat);
    Open<State::Shop>();
    for (const SoundEvent ev : {music, MusDefeat})
        EXPECT_TRUE(RunUntil([ev] { return ZXAudioManager::GetRemainingDuration(ev) == 0; })) << engine::EnumName(ev);
    EXPECT_FALSE(plays());
}

TEST_F(GameTest, SoundsOfEggsAndChestsEndWhenThePlayerLeaves) {
    ASSERT_TRUE(engine::LoadSounds(engine::Package()));
    player = TestPlayer::Experienced();
    StartGame();
    // Eggs and chests hum with the same event, so one check serves both halves of the test.
    const auto hums = [] { return ZXAudioManager::GetRemainingDuration(EggLoopRarity1) > 0; };
    // The hatch screen takes its creature from this list, so it must be filled before the state
    // changes.
    HatchSystem::Instance()->PendingMonsters = {MonsterCollection::Instance()->GetMonstersList().front()};
    StateManager::ChangeState<State::Hatch>();
    ASSERT_TRUE(RunUntil(hums));
    Open<State::Shop>();
    EXPECT_TRUE(RunUntil([&] { return !hums(); }));

    ChestSystem::Instance()->ShowRewards("ChestBaseCommon", {{.RewardType = ZXObjectType::Key, .Quantity = 1}});
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil(hums));
    // The chest is still open when the map is entered. Skipping it there must end the hum as well.
    Open<State::Map>();
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return !hums(); }));
}
