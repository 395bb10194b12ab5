#include "ui/zx_audio_manager.h"

#include <algorithm>

#include "battle/battle_loader.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/ui/event_system.h"
#include "engine/ui/toggle.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "ui/audio/audio_source_wrapper.h"
#include "ui/audio/audio_table.h"
#include "ui/audio/sound_components.h"

namespace game {

SYSTEM(ZXAudioManager)

namespace {

constexpr float kMapFade = 1;       // seconds; for the map's music and ambient loop
constexpr float kUsualFadeOut = 2;  // seconds; used if the previous screen had no music
constexpr float kRandomEventFade = 0.5f;

struct FightMusic {
    SoundEvent Event = SoundEvent::Invalid;
    int Part = AudioTable::kArena;  // part of the land where the battle is fought
};

constexpr FightMusic kArenaMusic{SoundEvent::MusBattle101, AudioTable::kArena};

FightMusic StoryMusic() {
    const BattleLoader* loader = BattleLoader::IsNull() ? nullptr : BattleLoader::Instance();
    if (!loader || !loader->BattleEntry) return {};
    const ChapterData* chapter = ChaptersDataTable::Instance()->GetValue(loader->BattleEntry->Chapter);
    const int part = loader->SubChapterID - 1;  // SubChapterID counts from 1
    if (!chapter || part < 0 || part >= int(chapter->SubchapterPIDs.size())) return {};
    const int pid = chapter->SubchapterPIDs[size_t(part)];
    return {SubchaptersDataTable::Instance()->GetBattleMusicForSubchapterIdx(pid), pid};
}

SoundEvent BattleMusic() {
    return ZXAudioManager::IsNull() ? SoundEvent::Invalid : ZXAudioManager::Instance()->CurrentBattleBGM;
}

// Called in every round. Music that is already playing continues instead of starting again.
void SetBattleMusic(SoundEvent ev) {
    if (ZXAudioManager::IsNull() || ev == SoundEvent::Invalid) return;
    if (BattleMusic() == ev) {
        ZXAudioManager::Resume(ev);
        if (ZXAudioManager::GetRemainingDuration(ev) > 0) return;
    }
    ZXAudioManager::Instance()->CurrentBattleBGM = ev;
    ZXAudioManager::PlayLooping(ev);
}

// Also switches all events to the sounds of the place where the battle is fought.
void SetFightMusic(const FightMusic& music) {
    if (ZXAudioManager::IsNull() || music.Event == SoundEvent::Invalid) return;
    if (AudioTable* table = ZXAudioManager::Instance()->AudioDatabase) table->GoTo(music.Part);
    SetBattleMusic(music.Event);
}

// Called while a battle loads. If the battle's part of the land has several pieces, the next one takes its turn.
void PrepareFight(AudioTable& table, const FightMusic& music) {
    AudioObject* piece = table.GetAudioObject(music.Event);
    if (!piece) return;
    piece->TakeTurn(music.Part);
    table.GoTo(music.Part);
    table.Prepare(music.Event);
}

}  // namespace

// ---- Battles ----

void ZXAudioManager::PlayBattleMusic() {
    SetFightMusic(StoryMusic());
}

void ZXAudioManager::PlayArenaBattleMusic() {
    SetFightMusic(kArenaMusic);
}

void ZXAudioManager::PlayMusicAfterDefeat() {
    SetBattleMusic(SoundEvent::MusDefeatPost);
}

void ZXAudioManager::PauseBattleMusic(float fadeTime) {
    Pause(BattleMusic(), fadeTime);
}

void ZXAudioManager::ResumeBattleMusic(float fadeTime) {
    Resume(BattleMusic(), fadeTime);
}

void ZXAudioManager::StopBattleMusic() {
    if (IsNull()) return;
    Instance()->EndPaused(BattleMusic());  // a battle may end while a special has paused its music
    Stop(BattleMusic(), 0.25f);
    Instance()->CurrentBattleBGM = SoundEvent::Invalid;
}

SoundEvent ZXAudioManager::GetEventFromMaterial(PhysicalMaterialType type) {
    switch (type) {
        case PhysicalMaterialType::Null:
            return SoundEvent::Invalid;
        case PhysicalMaterialType::Metal:
            return SoundEvent::HitMetal;
        case PhysicalMaterialType::Rock:
            return SoundEvent::HitRock;
        case PhysicalMaterialType::Rubber:
            return SoundEvent::HitRubber;
        default:
            return SoundEvent::HitDefault;
    }
}

void ZXAudioManager::PlayMonsterHitSound(SoundEvent ev, bool playerTeam) {
    PlayOneShot(ev);
}

void ZXAudioManager::PlayMonsterSound(AudioObject* ao, bool playerTeam) {
    PlayOneShot(ao, 0, playerTeam ? AudioChannel::Invalid : AudioChannel::MonsterVO2);
}

// ---- Conversations ----

void ZXAudioManager::StartCinematicMusic(SoundEvent cinematicEv) {
    if (IsNull()) return;
    ZXAudioManager* manager = Instance();
    for (const SoundEvent ev : manager->ActiveBGEvents) Stop(ev);
    manager->ActiveBGEvents.clear();
    Stop(manager->CurrentCinematicBGM, 0.5f);
    manager->CurrentCinematicBGM = cinematicEv;
    PlayLooping(cinematicEv, 0.5f);
}

void ZXAudioManager::StopCinematicMusic() {
    if (IsNull()) return;
    Stop(Instance()->CurrentCinematicBGM, 1);
    Instance()->CurrentCinematicBGM = SoundEvent::Invalid;
}

void ZXAudioManager::ReturnToMap() {
    if (!IsNull()) Instance()->SubChapterChanged(Instance()->part_of_map_, Instance()->part_of_map_);
}

// ---- Screens ----

const StateAudioData* ZXAudioManager::FindStateSound(State::Type state) const {
    const auto found = std::ranges::find(StateSounds, state, &StateAudioData::StateName);
    return found == StateSounds.end() ? nullptr : &*found;
}

// Prepares the sounds of the next screen while it loads.
void ZXAudioManager::OnExitState(State::All, State::Type nextState) {
    if (!Initialised) return;
    if (StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>()) {
        StopBattleMusic();  // the player may leave in the middle of a battle
        for (const SoundEvent jingle : {SoundEvent::MusVictory, SoundEvent::MusDefeat}) Stop(jingle, 0.5f);
        for (const SoundEvent result : {SoundEvent::MusVictoryPost, SoundEvent::MusDefeatPost}) Stop(result, 1);
    }
    if (const StateAudioData* next = FindStateSound(nextState)) AudioDatabase->Prepare(next->Sound);
    if (nextState == State::Battle()) PrepareFight(*AudioDatabase, StoryMusic());
    if (nextState == State::BattlePvP()) PrepareFight(*AudioDatabase, kArenaMusic);
    AudioDatabase->LoadObjectsForState(nextState.Name());
}

void ZXAudioManager::OnEnterState(State::All, State::Type previousState) {
    if (!Initialised) return;
    const StateAudioData* next = FindStateSound(StateManager::CurrentState());
    const auto last = std::ranges::find(StateSounds, CurrentStateSound, &StateAudioData::Sound);
    const bool had_sound = CurrentStateSound != SoundEvent::Invalid && last != StateSounds.end();
    const float fade_out = had_sound ? last->FadeOutTime : kUsualFadeOut;

    AudioDatabase->MarkClipsForUnload(previousState.Name());
    AudioDatabase->LoadObjectsForState(StateManager::CurrentState().Name());
    if (next && next->Sound != CurrentStateSound) {
        Stop(CurrentStateSound, fade_out);
        CurrentStateSound = next->Sound;
        PlayLooping(CurrentStateSound, next->FadeInTime);
    }
    TimerManager::AddTimer(fade_out, 1, this,
                           [this, previousState] { AudioDatabase->UnloadObjectsForState(previousState.Name()); });
}

// ---- Buttons ----

void ZXAudioManager::AnswerClick(engine::Object* clicked) {
    const auto* control = clicked->Get<engine::Control>();
    if (!control || !control->IsInteractable()) return;
    const auto* own = clicked->Get<AudioPlayOneShot>();
    const SoundEvent usual = clicked->Get<engine::Toggle>() ? SoundEvent::BtnAlt : SoundEvent::BtnSelect;
    Start(PlayUnlessAnswered(own ? engine::ParseEnum(own->EnumName, SoundEvent::Invalid) : usual));
}

// Plays nothing if the button's action has started a sound in the same frame.
engine::Routine ZXAudioManager::PlayUnlessAnswered(SoundEvent ev) {
    const int started = Started;
    co_await engine::EndOfFrame();
    if (Started == started) PlayOneShot(ev);
}

// ---- The map ----

// Adds the handler to each new MapManager, once it is initialised.
engine::Routine ZXAudioManager::RegisterEventHandlers() {
    for (;;) {
        co_await engine::Until(
            [this] { return Initialised && !MapManager::IsNull() && MapManager::Instance()->Initialised; });
        const engine::Ref<MapManager> map = MapManager::Instance();
        map->SubchapterChangedEvent.Add(this, &ZXAudioManager::HandleSubchapterChange);
        co_await engine::Until([&] { return !map; });
    }
}

void ZXAudioManager::OnAwake() {
    engine::EventSystem::Clicking.Add(this, &ZXAudioManager::AnswerClick);
    Start(RegisterEventHandlers());
}

void ZXAudioManager::HandleSubchapterChange(const MapTransitionEventArgs& e) {
    SubChapterChanged(e.CurrentSubchapterId, e.PreviousSubchapterId);
}

void ZXAudioManager::OnEnterState(State::Map, State::Type previousState) {
    UnmuteGroup(SoundGroup::Amb);
}

void ZXAudioManager::OnExitState(State::Map, State::Type nextState) {
    MuteGroup(SoundGroup::Amb);
    for (const SoundEvent ev : ActiveBGEvents) Stop(ev, kMapFade);
    ActiveBGEvents.clear();
    StopRandomEvents();
}

// The music and the ambient loop continue without a break if they are the same in both parts.
void ZXAudioManager::SubChapterChanged(int newSubchapterID, int oldSubchapterID) {
    part_of_map_ = newSubchapterID;
    StopRandomEvents();
    // If the player leaves while the map still scrolls, the sounds of the next part would play on in the next screen.
    const bool is_heard = StateManager::IsState<State::Map>() && StateManager::IsNextState<State::Map>();
    if (!Initialised) return;
    const SubchaptersDataTable* parts = SubchaptersDataTable::Instance();
    if (newSubchapterID >= 0) {
        AudioDatabase->GoTo(newSubchapterID);
        if (!is_heard && StateManager::IsNextState<State::Map>())  // the map is still loading
            AudioDatabase->Prepare(parts->GetMusicForSubchapterIdx(newSubchapterID));
    }
    if (!is_heard) return;
    SoundEvent ambient = SoundEvent::Invalid, music = SoundEvent::Invalid;
    if (newSubchapterID >= 0) {
        for (const SoundEvent ev : parts->GetAmbientRandomSoundsForSubchapterIdx(newSubchapterID)) {
            const AudioObject* ao = AudioDatabase->GetAudioObject(ev);
            if (!ao) continue;
            RandomEvents.push_back({ev, ao->RandomTimeMin, ao->RandomTimeMax, {}});
            ScheduleRandomEvent(RandomEvents.size() - 1);
        }
        StartBackground(ambient = parts->GetAmbientForSubchapterIdx(newSubchapterID));
        StartBackground(music = parts->GetMusicForSubchapterIdx(newSubchapterID));
    }
    if (oldSubchapterID >= 0) {
        LeaveBackground(parts->GetAmbientForSubchapterIdx(oldSubchapterID), ambient);
        LeaveBackground(parts->GetMusicForSubchapterIdx(oldSubchapterID), music);
    }
}

void ZXAudioManager::StartBackground(SoundEvent ev) {
    if (engine::Contains(ActiveBGEvents, ev)) return;
    PlayLooping(ev, kMapFade);
    ActiveBGEvents.push_back(ev);
}

void ZXAudioManager::LeaveBackground(SoundEvent ev, SoundEvent next) {
    if (ev == next) return;
    Stop(ev, kMapFade);
    std::erase(ActiveBGEvents, ev);
}

void ZXAudioManager::ScheduleRandomEvent(size_t index) {
    RandomEventWrapper& random = RandomEvents[index];
    random.PlayHandle =
        TimerManager::AddTimer(engine::RandomFloat(random.MinTime, random.MaxTime), 1, this, [this, index] {
            PlayOneShot(RandomEvents[index].Event);
            ScheduleRandomEvent(index);
        });
}

void ZXAudioManager::StopRandomEvents() {
    for (const RandomEventWrapper& random : RandomEvents) {
        Stop(random.Event, kRandomEventFade);
        TimerManager::ClearTimer(random.PlayHandle);
    }
    RandomEvents.clear();
}

// ---- Stopping all sounds ----

void ZXAudioManager::StopAllInternal() {
    for (const auto& [channel, pool] : AudioSources)
        for (const auto& source : pool) {
            const bool is_button = source->Playing && (source->Playing->Group == SoundGroup::Interface ||
                                                       source->Playing->Group == SoundGroup::BattleUI);
            if (!is_button) source->Stop();
        }
}

}  // namespace game
