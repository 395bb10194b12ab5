#pragma once
// Plays sounds. Sources play clips, and belong to groups, which have their own volume and pitch.
// Playback time also advances without an audio device, so that sounds end there, too.
//
//   PlaySound("ui/press");
//   PlaySound("board/collect", {.volume = 0.8f, .pitch = 1.12f, .group = "Board"});
//
//   SoundSource source;                       // for code that must stop the sound or know when it ends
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

struct SoundOptions {
    float volume = 1;  // 0 to 1
    float pitch = 1;   // 2 is twice as fast and an octave higher
    std::string group;
};
// Plays a sound once. Does nothing if there is no such sound.
void PlaySound(std::string_view name, const SoundOptions& options = {});

// A source is stopped, playing or paused. While it is paused, IsPlaying is false. Resume continues where it paused.
class SoundSource {
public:
    SoundSource();
    ~SoundSource();  // the sound fades out
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    std::shared_ptr<SoundClip> Clip() const;
    void SetClip(std::shared_ptr<SoundClip> clip);  // a different clip stops the source

    // Plays from the start. But a loop takes over the position of a playing piece of the same SoundClip::Family.
    void Play();
    void Stop();
    void Pause();
    void Resume();
    bool IsPlaying() const;  // also true during a global pause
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

// Group settings have names: "Volume_Music" is in decibels (0 is full, -80 silent), "Pitch_Music" is a factor.
void SetParameter(const std::string& name, float value);
float Parameter(const std::string& name);

// Loads how groups depend on each other. A group also follows the settings of the group that it is "in". "gives_way"
// turns a group down by so many decibels while another one is heard.
//   {"Music": {"gives_way": {"Speech": 4}}, "Speech": {"in": "SFX"}}
bool LoadGroups(std::string_view json, std::string_view source);

bool IsPaused();
void SetPaused(bool paused);  // the global pause, which some sources ignore

bool OpenDevice();  // returns false and logs a warning if there is no audio device
void CloseDevice();
void Prepare(SoundClip& clip);  // starts to make a sound that will be played soon

// Called by the main loop once a frame. Frees sounds that are no longer needed, advances playback time if there is no
// audio device, and looks for a device that was lost.
void Advance(float seconds);

}  // namespace Audio
}  // namespace engine
