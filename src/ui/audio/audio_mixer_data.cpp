#include "ui/audio/audio_mixer_data.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/platform/preferences.h"

namespace game {
namespace {

constexpr float kSilentDecibels = -80;

std::string Preference(SoundGroup group) {
    return "Volume_" + std::string(engine::EnumName(group));
}

}  // namespace

std::string AudioMixerData::GroupName() const {
    return MixerGroup.empty() ? std::string(engine::EnumName(GroupType)) : MixerGroup;
}

void AudioMixerData::Apply(float decibels) {
    CurrentVolume = decibels;
    engine::Audio::SetParameter("Volume_" + GroupName(), decibels);
}

// At half the slider, sounds are hardly softer than at full volume. Only near zero do they fall to silence.
void AudioMixerData::SetVolume(float vol) {
    engine::Preferences::SetFloat(Preference(GroupType), vol);
    const float decibels = (std::pow(vol - 1, 5.0f) + 1) * -kSilentDecibels + kSilentDecibels;
    if (IsMuted)
        PreviousVolume = decibels;
    else
        Apply(decibels);
}

void AudioMixerData::SetPitch(float pitch) {
    engine::Audio::SetParameter("Pitch_" + GroupName(), pitch);
}

void AudioMixerData::Reset() {
    Apply(0);
    SetPitch(1);
}

float AudioMixerData::GetSavedVolume() const {
    if (!engine::Preferences::Has(Preference(GroupType))) engine::Preferences::SetFloat(Preference(GroupType), 1);
    // The stored value may be damaged or edited by hand. Anything above 1 would be painfully loud.
    return std::clamp(engine::Preferences::GetFloat(Preference(GroupType), 1), 0.0f, 1.0f);
}

bool AudioMixerData::Mute() {
    if (IsMuted) return false;
    PreviousVolume = CurrentVolume;
    Apply(kSilentDecibels);
    return IsMuted = true;
}

bool AudioMixerData::Unmute() {
    if (!IsMuted) return false;
    IsMuted = false;
    Apply(PreviousVolume);
    return true;
}

}  // namespace game
