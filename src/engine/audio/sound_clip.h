#pragma once
// A sound that can be played. Its length is known at once; the sound itself is made on another thread when it is first
// needed, and can be let go of: then it is made again when it is played, or read from where it is kept (see
// kept_sounds.h). Without loudspeakers nobody needs it.

#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/samples.h"

namespace engine {

class SoundClip {
public:
    struct Order;  // for the thread that makes it

    SoundClip(std::string name, float length, std::function<Recording()> make, std::string family = "");
    ~SoundClip() { ReleaseData(); }
    SoundClip(const SoundClip&) = delete;
    SoundClip& operator=(const SoundClip&) = delete;

    const std::string& Name() const { return name_; }
    float Length() const { return length_; }  // in seconds
    // Pieces of one family have the same bars: whichever starts while another plays goes on from there. Often none.
    const std::string& Family() const { return family_; }

    std::shared_future<Recording> Data();  // made before all that is only prepared
    void Prepare();                        // makes it when there is time, so that it is ready when it is played
    void ReleaseData();                    // who plays it plays on
    void StaysHeard();                     // it plays on, and is not to be released

    // Once a frame, after so many seconds: when all sounds take more than that, those go that are long and were heard
    // long ago.
    static void MakeRoom(float passed, size_t most_bytes);

private:
    std::string name_;
    float length_;
    std::function<Recording()> make_;
    std::string family_;
    std::shared_ptr<Order> order_;
    double heard_ = 0;  // when it was last, or was prepared
};

// Null, and a log line, when the file is no readable WAV.
std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes);

}  // namespace engine
