#pragma once
// What the loudspeakers are given: the voices that play at a time, added up. They ask for it on a thread of their own,
// so everything here is used under the lock.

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
    Group* in = nullptr;  // a larger one, whose settings count, too
    struct Way {
        const Group* to;
        float decibels;
    };
    std::vector<Way> gives_way;  // steps back while another group is heard
    float stepped_back = 0;      // decibels, by now
    bool is_heard = false;

    float Loudness() const;  // as a factor
    float Pitch() const { return in ? pitch * in->Pitch() : pitch; }
};

struct Voice {
    std::shared_ptr<SoundClip> clip;
    SoundData data;       // none without loudspeakers
    double position = 0;  // seconds
    bool playing = false, paused = false, loop = false, ignores_global_pause = false;
    bool joined = false;   // in step with another piece, whether it can be heard already or not
    bool is_echo = false;  // the same sound has just begun: together they would only be louder, or blurred
    bool owned = true;     // by a source; others leave when they fall silent
    float volume = 1, pitch = 1;
    Group* group = nullptr;
    float heard = 0;   // how loud it last was: loudness glides, since a jump is heard as a click
    float height = 1;  // of its waves, a moment ago; 1 until they are loud

    bool Runs() const;
    bool MakesOthersStepBack() const;  // from its start until it has died away, which is long before it ends
    void Begin(SoundData sound);       // from the start, or in step with a piece of its family
    void Move(double seconds);
    void FadeAway();  // for the moment that it needs to fall silent, while it is free for something else
    void AddTo(SoundFrame* out, int count);

private:
    bool HasJustBegun(const Voice& other) const;
    double Speed() const { return double(pitch) * group->Pitch(); }
    float AddSamples(SoundFrame* out, int count, float target) const;  // returns how high its waves were
};

extern std::mutex lock;
extern std::vector<std::shared_ptr<Voice>> voices;
extern bool all_paused;

Group* FindGroup(const std::string& name);  // made when it is new
void Mix(SoundFrame* out, int count);
void Advance(double seconds);  // where nobody asks for sound

// What nobody hears any more, for the game to free: clips may hold what is only its own.
struct Unheard {
    std::vector<std::shared_ptr<Voice>> voices;
    std::vector<SoundData> sounds;  // of sources that are free again
};
Unheard TakeUnheard();

}  // namespace engine::mixer
