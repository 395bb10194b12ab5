#pragma once
// Sounds that can be played, by name. A table names them all; each is a described tone or a WAV file beside the table:
//
//   {
//     "click": {"voices": [{"wave": "pluck", "notes": "E5"}]},
//     "roar": {"file": "sounds/roar.wav"}
//   }

#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/samples.h"

namespace engine {

class Folder;
struct Tone;

// A sound of known length. Its samples are made when it is first heard, on another thread, and can be let go of;
// without loudspeakers nobody asks for them.
class SoundClip {
public:
    SoundClip(std::string name, float length, std::function<Samples()> make);

    const std::string& Name() const { return name_; }
    float Length() const { return length_; }  // in seconds

    std::shared_future<Samples> Data();
    void ReleaseData() { data_ = {}; }  // who plays it plays on

private:
    std::string name_;
    float length_;
    std::function<Samples()> make_;
    std::shared_future<Samples> data_;
};

// Null, and a log line, when the description or the file is unusable.
std::shared_ptr<SoundClip> ToneClip(const std::string& name, const Tone& tone);
std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes);

// Adds the sounds of a table; a name that is known already gets the new sound. False when the table is unreadable.
bool LoadSounds(const Folder& folder, std::string_view table);
std::shared_ptr<SoundClip> FindSound(std::string_view name);  // null when there is none

}  // namespace engine
