#pragma once
// Mixes all playing voices for the audio device. The device calls Mix on its own thread, so hold `lock` while you use
// anything here. Only the main thread may read without `lock`, and only what Mix doesn't change.

#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/audio/sound_clip.h"

namespace engine::mixer {

struct Group {
    std::string name;
    float decibels = 0, pitch = 1;
    Group* in = nullptr;  // the parent group, whose settings also apply, or null
    struct Way {
        const Group* to;
        float decibels;
    };
    std::vector<Way> gives_way;  // groups that turn this one down while they are heard
    float ducked_by = 0;         // decibels by which it is turned down now
    bool is_heard = false;

    float Loudness() const;  // as a factor, including the parent groups
    float Pitch() const { return in ? pitch * in->Pitch() : pitch; }
};

struct Voice {
    std::shared_ptr<SoundClip> clip;
    SoundData data;       // also empty while it plays without an audio device
    double position = 0;  // seconds
    bool playing = false, paused = false, loop = false, ignores_global_pause = false;
    bool joined = false;   // in step with another piece, so it advances even before its data is ready
    bool is_echo = false;  // muted, because the same sound has just begun: two would only be louder, or blurred
    bool owned = true;     // by a SoundSource; other voices are removed when they end
    float volume = 1, pitch = 1;
    Group* group = nullptr;
    float heard = 0;   // the last volume; it changes gradually, because a jump is heard as a click
    float height = 1;  // recent peak level; 1 until the sound first gets loud

    bool Runs() const;
    bool DucksOthers() const;     // whether it can be heard: many sounds die away long before their end
    void Begin(SoundData sound);  // from the start, or in step with a playing piece of its family
    void Move(double seconds);
    void FadeAway();  // leaves a copy that fades out quickly, so that this voice can be reused at once
    void AddTo(SoundFrame* out, int count);

private:
    bool HasJustBegun(const Voice& other) const;
    double Speed() const { return double(pitch) * group->Pitch(); }
    float AddSamples(SoundFrame* out, int count, float target) const;  // returns the peak level
};

extern std::mutex lock;
extern std::vector<std::shared_ptr<Voice>> voices;
extern bool all_paused;

Group* FindGroup(const std::string& name);  // created if there is none
void Mix(SoundFrame* out, int count);
void Advance(double seconds);  // replaces Mix if there is no audio device

// Voices and data that are no longer heard. The main thread must destroy them, because the destructor of a clip changes
// a list that only the main thread may use.
struct FinishedSounds {
    std::vector<std::shared_ptr<Voice>> voices;
    std::vector<SoundData> sounds;  // the data of SoundSources that have stopped
};
FinishedSounds TakeFinished();

}  // namespace engine::mixer
