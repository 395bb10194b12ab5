/*
 * Holds one row of the sound table with its clips, and controls how long their data stays in
 * memory. LoadClips() and UnloadClips() count users: the first one loads the clips, the last one
 * drops them. GetClip(), GetVolume() and GetPitch() supply the values for a single play. Long
 * clips are also released by a timer, which OnPlay() and OnLoopEnd() control. GoTo() swaps the
 * paths for a part of the land, and TakeTurn() sets which clip comes next there.
 */
#include "ui/audio/audio_object.h"

#include "content/loader/data_loader.h"
#include "content/util/parsing.h"
#include "engine/audio/audio.h"
#include "engine/audio/sound_clip.h"
#include "engine/base/contains.h"
#include "engine/base/date.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"

namespace game {
namespace {

using engine::Empty;
using UtilityMethods::ParseEnum;

constexpr float kKeptUnheard = 60;  // seconds for which a long clip stays in memory after it has ended

// The preference that stores which clip's turn it is in this part of the land.
std::string TurnKey(SoundEvent ev, int part) {
    return "Turn_" + std::string(engine::EnumName(ev)) + "_" + engine::ToText(part);
}

}  // namespace

// ---- Clips ----

AudioObject::AudioClipWrapper::AudioClipWrapper(std::shared_ptr<engine::SoundClip> clip)
    : Clip(std::move(clip)), ManualLoad(Clip->IsLong()), Loaded(!ManualLoad) {
    if (Loaded) engine::Audio::Prepare(*Clip);
}

// A loop holds a long clip until OnLoopEnd(), while a single play holds it by time: 90 seconds of
// sound are released 150 seconds after the start, unless another play clears the timer first.
void AudioObject::AudioClipWrapper::OnPlay(bool looping) {
    if (!ManualLoad) return;
    Loaded = true;  // playing a clip also loads it
    TimerManager::ClearTimer(UnloadHandle);
    if (looping)
        ++loops_;
    else if (loops_ == 0)
        KeepFor(Clip->Length() + kKeptUnheard);
}

void AudioObject::AudioClipWrapper::OnLoopEnd() {
    if (ManualLoad && --loops_ == 0) KeepFor(kKeptUnheard);
}

void AudioObject::AudioClipWrapper::KeepFor(float seconds) {
    UnloadHandle = TimerManager::AddTimer(seconds, 1, this, &AudioClipWrapper::Release);
}

void AudioObject::AudioClipWrapper::Release() {
    Clip->ReleaseData();
    Loaded = false;
}

// ---- Rows ----

AudioObject::AudioObject(const AudioObjectData& row)
    : Type(ParseEnum(row.Name, SoundEvent::Invalid)),
      Paths(CalculatePaths(row)),
      Channel(ParseEnum(row.AudioChannel, AudioChannel::Invalid)),
      Group(ParseEnum(row.SoundGroup, SoundGroup::Invalid)),
      Playlist(ParseEnum(row.Playlist, AudioPlaylistType::Invalid)),
      BehaviourOverride(ParseEnum(row.BehaviourOverride, AudioBehaviour::Invalid)),
      LoadType(ParseEnum(row.LoadType, AudioLoadType::Invalid)),
      Priority(row.Priority),
      VolMin(row.VolMin),
      VolMax(row.VolMax),
      PitchMin(row.PitchMin),
      PitchMax(row.PitchMax),
      RandomTimeMin(row.RandomTimeMin),
      RandomTimeMax(row.RandomTimeMax),
      usual_paths_(Paths),
      parts_(row.Parts) {
    if (LoadType == AudioLoadType::AssetBundles) {
        // Such a row is known by its Name, not by an event. Count, unlike Invalid, passes the type
        // check in IsValid().
        Type = SoundEvent::Count;
        Name = row.Name;
        return;
    }
    LoadedStates = UtilityMethods::SplitToStrings(row.States, '|');
    Persistent = LoadedStates.empty();
    if (Persistent && IsValid()) LoadClips();
}

std::vector<std::string> AudioObject::CalculatePaths(const AudioObjectData& row) {
    const std::vector<std::string> season = engine::Split(row.SeasonalPathOverride, '|', Empty::Drop);
    // The form is paths|from|until, with commas between the paths. Anything else, or a time
    // outside the two dates, leads to the usual paths. This is decided once, when the row is
    // built.
    if (season.size() == 3) {
        const auto from = engine::ParseDate(season[1], engine::Zone::Local);
        const auto until = engine::ParseDate(season[2], engine::Zone::Local);
        const double now = TimerManager::GetTime();
        if (from && until && from->TotalSeconds() < now && now < until->TotalSeconds())
            return engine::Split(season[0], ',');
    }
    return engine::Split(row.Paths, ',');
}

bool AudioObject::IsValid() const {
    return Type != SoundEvent::Invalid && Channel != AudioChannel::Invalid && Group != SoundGroup::Invalid &&
           !Paths.empty();
}

bool AudioObject::IsNeededBy(std::string_view state) const {
    return engine::Contains(LoadedStates, state);
}

// ---- Loading ----

void AudioObject::LoadClips() {
    Unload = false;
    if (users_++ == 0) AddClips();
}

void AudioObject::AddClips() {
    for (const std::string& path : Paths) {
        if (path.empty()) continue;
        if (LoadType == AudioLoadType::Resources) {
            if (auto clip = engine::FindSound(path)) Clips.push_back(std::make_unique<AudioClipWrapper>(clip));
        } else if (LoadType == AudioLoadType::AssetBundles) {
            const std::vector<std::string> parts = engine::Split(path, '/');
            // For "a/b/c", clip c comes from bundle b. The load isn't awaited, so the clip joins
            // Clips later.
            if (parts.size() == 3) LoadFromBundle(parts[2], parts[1]);
        }
    }
}

engine::Async<void> AudioObject::LoadFromBundle(std::string clip, std::string bundle) {
    const engine::Ref<AudioObject> self = this;
    const int unloads = unloads_;
    const auto asset = co_await DataLoader::LoadAsync<engine::SoundClip>(clip, bundle, AssetBundleLoadType::Cached);
    if (!asset) co_return;
    // The object may be gone by now, so self is checked before unloads_ is read. The count catches
    // clips that were dropped during the load, even if they were requested again: a load that
    // began at 3 and finds 4 returns its asset.
    if (self && unloads == unloads_)
        Clips.push_back(std::make_unique<AudioClipWrapper>(asset));
    else
        DataLoader::ReturnAsset(clip, true, true, false);
}

void AudioObject::UnloadClips() {
    Unload = false;
    // With two users, the first call changes nothing and the second drops the clips; a surplus
    // call is ignored.
    if (users_ > 0 && --users_ == 0) DropClips();
}

void AudioObject::DropClips() {
    for (const auto& wrapper : Clips) {
        if (LoadType == AudioLoadType::AssetBundles)
            DataLoader::ReturnAsset(wrapper->Clip->Name(), true, true, false);
        else
            wrapper->Clip->ReleaseData();
    }
    Clips.clear();
    LastClip = nullptr;
    ++unloads_;
}

void AudioObject::GoTo(int part) {
    const std::vector<std::string>* own = parts_.Find(part);
    const bool has_own = own && !own->empty();
    // Reads the turn without moving it on, so coming back gives the same clip until TakeTurn() is
    // called. The modulo below covers a number beyond the list: 5 with 3 clips picks index 2.
    const size_t turn = has_own && own->size() > 1 ? size_t(engine::Preferences::GetInt(TurnKey(Type, part))) : 0;
    const std::vector<std::string> paths = has_own ? std::vector{(*own)[turn % own->size()]} : usual_paths_;
    // Keeping the wrappers also keeps their loop counts and timers.
    if (paths == Paths) return;
    Paths = paths;
    if (users_ == 0) return;
    Clips.clear();  // their data stays in memory while there is room, since the player may be back soon
    LastClip = nullptr;
    AddClips();
}

void AudioObject::TakeTurn(int part) {
    const std::vector<std::string>* own = parts_.Find(part);
    if (!own || own->size() < 2) return;
    const std::string key = TurnKey(Type, part);
    // With nothing stored, -1 becomes 0 by unsigned wrap-around. Three clips then go 0, 1, 2, 0.
    const auto turn = size_t(engine::Preferences::GetInt(key, -1)) + 1;  // starts with the first clip
    engine::Preferences::SetInt(key, int(turn % own->size()));
}

// ---- Playing ----

float AudioObject::GetVolume() const {
    // A maximum of 0 means that no range is set, and gives full volume.
    return VolMax != 0 ? engine::RandomFloat(VolMin, VolMax) : 1;
}

float AudioObject::GetPitch() const {
    return PitchMax != 0 ? engine::RandomFloat(PitchMin, PitchMax) : 1;
}

AudioObject::AudioClipWrapper* AudioObject::GetClip() {
    if (Clips.empty()) return nullptr;
    size_t next = 0;
    if (Clips.size() > 1 && Playlist == AudioPlaylistType::Sequential) {
        // GoTo() may have put in a shorter list since the last call; an index past its end starts
        // over.
        next = CurrClipIdx < Clips.size() ? CurrClipIdx : 0;
        CurrClipIdx = (next + 1) % Clips.size();
    } else if (Clips.size() > 1 && Playlist == AudioPlaylistType::Random) {
        // Draws again until the clip differs from the last one, which takes at least two clips to
        // end.
        do next = size_t(engine::RandomInt(0, int(Clips.size())));
        while (Clips[next].get() == LastClip);
    }
    return LastClip = Clips[next].get();
}

}  // namespace game
