#pragma once
// What is heard: sources that play clips, in groups with a loudness and a pitch of their own.
// Without loudspeakers time runs on all the same, so that every clip ends.
//
//   SoundSource source;
//   source.SetClip(FindSound("click"));
//   source.Play();

#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/sound_clip.h"

namespace engine {

struct SoundVoice;

// Free, playing or paused. A paused source is not playing, but not free either: Resume goes on where it was.
class SoundSource {
public:
    SoundSource();
    ~SoundSource();  // falls silent
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    std::shared_ptr<SoundClip> Clip() const;
    void SetClip(std::shared_ptr<SoundClip> clip);  // another clip than before stops the source

    void Play();                                            // from the start
    void PlayOnce(const std::shared_ptr<SoundClip>& clip);  // beside whatever the source plays, and to its end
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
    void SetPitch(float pitch);  // 2 is twice as fast and an octave higher
    const std::string& Group() const;
    void SetGroup(const std::string& name);
    bool IgnoresGlobalPause() const;
    void SetIgnoresGlobalPause(bool ignores);

private:
    std::shared_ptr<SoundVoice> voice_;
};

namespace Audio {

// The settings of a group go by name: "Volume_Music" in decibels (0 is full, -80 silent), "Pitch_Music" as a factor.
void SetParameter(const std::string& name, float value);
float Parameter(const std::string& name);

bool IsPaused();
void SetPaused(bool paused);  // all sources but those that ignore it

bool OpenDevice();  // false, and a log line, when this machine has no loudspeakers
void CloseDevice();

// For the main loop, each frame: moves time on where no loudspeakers do.
void Advance(float seconds);

}  // namespace Audio
}  // namespace engine
