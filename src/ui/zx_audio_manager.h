#pragma once
// Plays the game's sounds, each by its event, and the music of screens, the map and battles.
//
//   ZXAudioManager::PlayOneShot(SoundEvent::ChestDrop);
//   ZXAudioManager::PlayOneShot(SoundEvent::CollectOrb, {.volume = 0.8f, .pitch = 1.12f});
//   ZXAudioManager::PlayLooping(SoundEvent::MusEggLoop, 0.5f);      fades in over half a second
//   ZXAudioManager::Stop(SoundEvent::MusEggLoop, 2);
//
// A tap on a button plays a sound by itself, unless the button's action has already started one.
//
// The clips are listed by event in assets/content/sound/events.json, and described in assets/sounds/.

#include "content/types/physical_material_type.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"
#include "ui/audio/audio_manager.h"

namespace game {

struct MapTransitionEventArgs;

// The music of a screen. It plays on without a break if the next screen has the same music, or isn't in StateSounds.
struct StateAudioData {
    State::Type StateName;
    SoundEvent Sound = SoundEvent::Invalid;  // Invalid: silence
    float FadeInTime = 0, FadeOutTime = 2;   // seconds

    DESCRIBE(StateAudioData, fields(StateName, Sound, FadeInTime, FadeOutTime))
};

class ZXAudioManager final : public AudioManager<ZXAudioManager, IStateHandler<State::All>, IStateHandler<State::Map>> {
public:
    // ---- Battles ----
    static void PlayBattleMusic();  // the music of the current story battle
    static void PlayArenaBattleMusic();
    static void PlayMusicAfterDefeat();  // quieter until the defeat jingle has ended
    static void PauseBattleMusic(float fadeTime);
    static void ResumeBattleMusic(float fadeTime);
    static void StopBattleMusic();

    static SoundEvent GetEventFromMaterial(PhysicalMaterialType type);
    static void PlayMonsterHitSound(SoundEvent ev, bool playerTeam);
    // Each team has its own channel, so that the teams don't cut off each other's sounds.
    static void PlayMonsterSound(AudioObject* ao, bool playerTeam);

    // ---- Conversations ----
    static void StartCinematicMusic(SoundEvent cinematicEv);  // also stops the map's music and ambient loop
    static void StopCinematicMusic();
    static void ReturnToMap();  // restarts the sounds of the map, if the player is there

    std::vector<StateAudioData> StateSounds;
    SoundEvent CurrentStateSound = SoundEvent::Invalid;
    SoundEvent CurrentBattleBGM = SoundEvent::Invalid;
    SoundEvent CurrentCinematicBGM = SoundEvent::Invalid;
    std::vector<SoundEvent> ActiveBGEvents;  // the ambient loop and the music that are playing on the map

    // Switches to the sounds of another part of the map. -1: none.
    void SubChapterChanged(int newSubchapterID, int oldSubchapterID);

    void StopAllInternal() override;  // except the sounds of buttons

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;
    void OnEnterState(State::Map, State::Type previousState) override;
    void OnExitState(State::Map, State::Type nextState) override;

    DESCRIBE(ZXAudioManager, base(engine::Component), fields(Mixers, StateSounds))

private:
    // An ambient sound that plays now and then.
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
