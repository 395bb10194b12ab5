#pragma once
// What is heard: sources that play clips, in groups with a loudness and a pitch of their own.
// Without loudspeakers time runs on all the same, so that every clip ends.
//
//   PlaySound("ui/press");
//   PlaySound("board/collect", {.volume = 0.8f, .pitch = 1.12f, .group = "Board"});
//
//   SoundSource source;                       // for whoever wants to stop it, or to know when it ends
//   source.SetClip(FindSound("music/lake"));
//   source.Play();

#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/sound_table.h"

namespace engine {

namespace mixer {
struct Voice;
}

struct SoundManner {
    float volume = 1;  // 0 to 1
    float pitch = 1;   // 2 is twice as fast and an octave higher
    std::string group;
};
void PlaySound(std::string_view name, const SoundManner& manner = {});  // once; nothing when there is no such sound

// Free, playing or paused. A paused source is not playing, but not free either: Resume goes on where it was.
class SoundSource {
public:
    SoundSource();
    ~SoundSource();  // falls silent
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    std::shared_ptr<SoundClip> Clip() const;
    void SetClip(std::shared_ptr<SoundClip> clip);  // another clip than before stops the source

    // From the start. But a piece of music goes on from where another of its family is at that moment.
    void Play();
    void Stop();
    void Pause();
    void Resume();
    bool IsPlaying() const;  // also during a global pause
    bool IsPaused() const;

    float Position() const;  // seconds into the clip
    void SetPosition(float seconds);
    bool Loop() const;
    void SetLoop(bool loop);
    float Volume() const;
    void SetVolume(float volume);  // 0 to 1
    float Pitch() const;
    void SetPitch(float pitch);
    const std::string& Group() const;
    void SetGroup(const std::string& name);
    bool IgnoresGlobalPause() const;
    void SetIgnoresGlobalPause(bool ignores);

private:
    std::shared_ptr<mixer::Voice> voice_;
};

namespace Audio {

// The settings of a group go by name: "Volume_Music" in decibels (0 is full, -80 silent), "Pitch_Music" as a factor.
void SetParameter(const std::string& name, float value);
float Parameter(const std::string& name);

// How the groups belong together: those in another share its settings, and some step back while others are heard.
//   {"Music": {"gives_way": {"Speech": 4}}, "Speech": {"in": "SFX"}}          decibels
bool LoadGroups(std::string_view json, std::string_view source);

bool IsPaused();
void SetPaused(bool paused);  // all sources but those that ignore it

bool OpenDevice();  // false, and a log line, when this machine has no loudspeakers
void CloseDevice();
void Prepare(SoundClip& clip);  // will be played soon. Costs nothing without loudspeakers

// For the main loop, each frame: lets go of what has been played, and moves time on where no loudspeakers do. When they
// have gone, it looks for them.
void Advance(float seconds);

}  // namespace Audio
}  // namespace engine
