#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "engine/audio/loudness.h"
#include "engine/audio/render.h"

namespace engine::mixer {
namespace {

constexpr int kVolumeStepFrames = 256;  // over which a volume changes to its next value
constexpr float kSilentDecibels = -80;
constexpr double kEchoSeconds = 0.04;  // two starts within this time sound like one

constexpr float kMinPeakBesideMusic = 0.1f, kMinPeakBesideDuckedMusic = 0.03f;
constexpr float kStillHeard = 0.97f;  // decay of the peak level per step, so that short rests don't matter

// Turns a group down quickly, and up again slowly, though faster while it is far down.
void UpdateDucking(Group& group) {
    constexpr float block = float(kVolumeStepFrames) / kSampleRate;  // seconds
    constexpr float down = 40 * block;                               // 40 decibels per second
    const float up = std::max(8.0f, 3 * group.ducked_by) * block;
    float wanted = 0;
    for (const Group::Way& way : group.gives_way)
        if (way.to->is_heard) wanted = std::max(wanted, way.decibels);
    group.ducked_by += std::clamp(wanted - group.ducked_by, -up, down);
}

std::map<std::string, Group>& Groups() {
    static auto* groups = new std::map<std::string, Group>;
    return *groups;
}

void UpdateAllDucking() {
    for (auto& [name, group] : Groups()) group.is_heard = false;
    for (const auto& voice : voices)
        if (voice->DucksOthers())
            for (Group* group = voice->group; group; group = group->in) group->is_heard = true;
    for (auto& [name, group] : Groups()) UpdateDucking(group);
}

// Interpolates between `now` and `next` with a cubic curve. A straight line would lose the high tones of music, which
// has only half the sample rate.
float OnCurve(float before, float now, float next, float after, float at) {
    const float bend = 3 * (now - next) + after - before;
    return now + at / 2 * (next - before + at * (2 * before - 5 * now + 4 * next - after + at * bend));
}

}  // namespace

std::mutex lock;
std::vector<std::shared_ptr<Voice>> voices;
bool all_paused = false;

Group* FindGroup(const std::string& name) {
    Group& group = Groups()[name];
    group.name = name;
    return &group;
}

float Group::Loudness() const {
    if (decibels <= kSilentDecibels) return 0;
    return FromDecibels(decibels - ducked_by) * (in ? in->Loudness() : 1);
}

// ---- Voices ----

bool Voice::Runs() const {
    return playing && !paused && (!all_paused || ignores_global_pause);
}

bool Voice::DucksOthers() const {
    return Runs() && !is_echo && volume > 0 && height > kMinPeakBesideDuckedMusic && group->Loudness() > 0;
}

// One sound is often started many times at once, for example when all columns of the board rise together.
bool Voice::HasJustBegun(const Voice& other) const {
    return &other != this && other.clip == clip && other.group == group && other.Runs() && !other.loop &&
           !other.is_echo && other.position < kEchoSeconds;
}

void Voice::Begin(SoundData sound) {
    FadeAway();
    is_echo = !loop && std::ranges::any_of(voices, [this](const auto& other) { return HasJustBegun(*other); });
    data = std::move(sound);
    position = 0;
    height = 1;
    const auto leader = std::ranges::find_if(voices, [this](const auto& other) {
        return loop && other.get() != this && other->Runs() && !clip->Family().empty() &&
               other->clip->Family() == clip->Family();
    });
    joined = leader != voices.end();
    if (joined) position = (*leader)->position / (*leader)->clip->Length() * clip->Length();
    playing = true;
    paused = false;
}

void Voice::Move(double seconds) {
    position += seconds * Speed();
    const double length = clip->Length();
    if (position < length) return;
    position = loop ? std::fmod(position, length) : 0;
    if (!loop) playing = false, heard = 0;
}

void Voice::FadeAway() {
    if (heard <= 0) return;
    auto rest = std::make_shared<Voice>(*this);
    rest->owned = false;
    rest->paused = true;
    voices.push_back(rest);
    heard = 0;
}

// Adds the next `count` frames to the output, and advances. Voices that began before the device was opened stay silent.
void Voice::AddTo(SoundFrame* out, int count) {
    const bool waits = data && !data.IsReady();
    if (waits && !joined) return;
    const float target = Runs() && !waits && !is_echo ? volume * group->Loudness() : 0;
    const bool moves = Runs() || heard > 0;
    if (data.IsReady() && (target > 0 || heard > 0)) {
        const float now = AddSamples(out, count, target);
        if (height < 1)
            height = std::max(height * kStillHeard, now);
        else if (now > kMinPeakBesideMusic)
            height = now;
    }
    heard = target;
    if (moves) Move(double(count) / kSampleRate);
}

float Voice::AddSamples(SoundFrame* out, int count, float target) const {
    const auto& [sound, rate] = data.Get();
    if (sound.empty()) return 0;  // rendering was stopped, because the program ends
    int highest = 0;
    const double step = Speed() * rate / kSampleRate;
    double at = position * rate;
    for (int i = 0; i < count; ++i, at += step) {
        const auto index = size_t(at);
        if (!loop && index + 3 >= sound.size()) break;
        const auto frame = [&](size_t k) {
            return sound[index + k < sound.size() ? index + k : (index + k) % sound.size()];
        };
        const StoredFrame before = frame(0), now = frame(1), next = frame(2), after = frame(3);
        highest = std::max({highest, std::abs(now.left), std::abs(now.right)});
        const float between = float(at - double(index));
        const float loudness = (heard + (target - heard) * float(i) / float(count)) / 32768;
        out[i].left += loudness * OnCurve(before.left, now.left, next.left, after.left, between);
        out[i].right += loudness * OnCurve(before.right, now.right, next.right, after.right, between);
    }
    return float(highest) / 32768;
}

// ---- All voices ----

FinishedSounds TakeFinished() {
    const auto silent = std::ranges::partition(voices, [](const auto& voice) {
        const bool over = !voice->playing || (voice->paused && voice->heard <= 0);
        return voice->owned || !over;
    });
    FinishedSounds taken{.voices = {silent.begin(), silent.end()}};
    voices.erase(silent.begin(), silent.end());
    for (const auto& voice : voices)
        if (!voice->playing && voice->data) taken.sounds.push_back(std::exchange(voice->data, {}));
    return taken;
}

void Mix(SoundFrame* out, int count) {
    std::fill(out, out + count, SoundFrame{});
    for (int at = 0; at < count; at += kVolumeStepFrames) {
        UpdateAllDucking();
        for (const auto& voice : voices) voice->AddTo(out + at, std::min(kVolumeStepFrames, count - at));
    }
    // Many loud sounds at once are compressed instead of clipped.
    for (SoundFrame* frame = out; frame != out + count; ++frame)
        *frame = {SoftClip(frame->left), SoftClip(frame->right)};
}

void Advance(double seconds) {
    for (const auto& voice : voices)
        if (voice->Runs()) voice->Move(seconds);
}

}  // namespace engine::mixer
