#pragma once
// The sound of the game. Whatever happens has its sound by an event; screens, the map and battles have music.
//
//   ZXAudioManager::PlayOneShot(SoundEvent::ChestDrop);
//   ZXAudioManager::PlayOneShot(SoundEvent::CollectOrb, {.volume = 0.8f, .pitch = 1.12f});
//   ZXAudioManager::PlayLooping(SoundEvent::MusEggLoop, 0.5f);      fades in half a second
//   ZXAudioManager::Stop(SoundEvent::MusEggLoop, 2);
//
// A tap on a button is heard by itself, unless what the button does has a sound.
//
// What an event sounds like is data: assets/content/sound/events.json says which clips, assets/sounds/ what those are.

#include "content/types/physical_material_type.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"
#include "ui/audio/audio_manager.h"

namespace game {

class MapManager;
struct MapTransitionEventArgs;

// The music of a screen. Screens that have the same one share it without a break.
struct StateAudioData {
    State::Type StateName;
    SoundEvent Sound = SoundEvent::Invalid;  // Invalid: silence
    float FadeInTime = 0, FadeOutTime = 2;   // seconds

    DESCRIBE(StateAudioData, fields(StateName, Sound, FadeInTime, FadeOutTime))
};

class ZXAudioManager final : public AudioManager<ZXAudioManager, IStateHandler<State::All>, IStateHandler<State::Map>> {
public:
    // ---- Battles ----
    static void PlayBattleMusic();  // of the place where the story's battle is fought
    static void PlayArenaBattleMusic();
    static void PlayMusicAfterDefeat();  // comes forward when the jingle ends
    static void PauseBattleMusic(float fadeTime);
    static void ResumeBattleMusic(float fadeTime);
    static void StopBattleMusic();

    static SoundEvent GetEventFromMaterial(PhysicalMaterialType type);
    static void PlayMonsterHitSound(SoundEvent ev, bool playerTeam);
    // The two teams have channels of their own: neither takes the other's voice.
    static void PlayMonsterSound(AudioObject* ao, bool playerTeam);

    // ---- Conversations ----
    static void StartCinematicMusic(SoundEvent cinematicEv);  // the map falls silent
    static void StopCinematicMusic();
    static void ReturnToMap();  // the part of the map where the player is sounds again, if he is on the map

    std::vector<StateAudioData> StateSounds;
    SoundEvent CurrentStateSound = SoundEvent::Invalid;
    SoundEvent CurrentBattleBGM = SoundEvent::Invalid;
    SoundEvent CurrentCinematicBGM = SoundEvent::Invalid;
    std::vector<SoundEvent> ActiveBGEvents;  // what plays on the map: the landscape and the music

    // The player has come to another part of the map; -1: there is none.
    void SubChapterChanged(int newSubchapterID, int oldSubchapterID);

    void StopAllInternal() override;  // not the sounds of buttons

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;
    void OnEnterState(State::Map, State::Type previousState) override;
    void OnExitState(State::Map, State::Type nextState) override;

    DESCRIBE(ZXAudioManager, base(engine::Component), fields(Mixers, StateSounds))

private:
    // A sound of the landscape, every now and then.
    struct RandomEventWrapper {
        SoundEvent Event;
        float MinTime, MaxTime;  // seconds
        TimerManager::TimerHandle PlayHandle;
    };

    void OnAwake() override;
    engine::Routine RegisterEventHandlers();
    void AnswerClick(engine::Object* clicked);
    engine::Routine PlayUnlessAnswered(SoundEvent ev);
    void HandleSubchapterChange(const MapTransitionEventArgs& e);

    void StartBackground(SoundEvent ev);
    void LeaveBackground(SoundEvent ev, SoundEvent next);
    void ScheduleRandomEvent(size_t index);
    void StopRandomEvents();
    const StateAudioData* FindStateSound(State::Type state) const;

    std::vector<RandomEventWrapper> RandomEvents;
    int part_of_map_ = -1;
};

}  // namespace game
