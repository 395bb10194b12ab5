#pragma once
// A sound that can be played. Its length is known at once; the sound itself is made on another thread when it is first
// needed, and can be let go of. Without loudspeakers nobody needs it.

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

    const std::string& Name() const { return name_; }
    float Length() const { return length_; }  // in seconds
    // Pieces of one family have the same bars: whichever starts while another plays goes on from there. Often none.
    const std::string& Family() const { return family_; }

    std::shared_future<Recording> Data();     // made before all that is only prepared
    void Prepare();                           // makes it when there is time, so that it is ready when it is played
    void ReleaseData() { order_ = nullptr; }  // who plays it plays on

private:
    std::string name_;
    float length_;
    std::function<Recording()> make_;
    std::string family_;
    std::shared_ptr<Order> order_;
};

Recording Store(const Samples& samples);

// Null, and a log line, when the file is no readable WAV.
std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes);

}  // namespace engine
