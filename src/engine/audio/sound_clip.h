#pragma once
// A sound that can be played. Its length is known at once; the sound itself is made on another thread when it is first
// needed, and can be let go of: then it is made again when it is played, or read from where it is kept (see
// kept_sounds.h). Without loudspeakers nobody needs it.

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/samples.h"

namespace engine {

// The sound itself, made or not yet. It stays in memory as long as anybody has this; when nobody does, nobody makes it.
class SoundData {
public:
    struct Order;  // for the thread that makes it

    SoundData() = default;
    explicit SoundData(std::shared_ptr<Order> order) : order_(std::move(order)) {}
    explicit operator bool() const { return order_ != nullptr; }
    bool IsReady() const;
    const Recording& Get() const;  // waits until it is ready

private:
    std::shared_ptr<Order> order_;
};

class SoundClip {
public:
    SoundClip(std::string name, float length, std::function<Recording()> make, std::string family = "");
    ~SoundClip();
    SoundClip(const SoundClip&) = delete;
    SoundClip& operator=(const SoundClip&) = delete;

    const std::string& Name() const { return name_; }
    float Length() const { return length_; }  // in seconds
    bool IsLong() const { return length_ > kLong; }
    // Pieces of one family have the same bars: whichever starts while another plays goes on from there. Often none.
    const std::string& Family() const { return family_; }

    SoundData Data();    // made before all that is only prepared
    void Prepare();      // makes it when there is time, so that it is ready when it is played
    void ReleaseData();  // who plays it plays on
    void StaysHeard();   // it plays on, and is not to be released

    // Once a frame, after so many seconds: when the long sounds take more bytes than that, or the others, those go that
    // nobody has heard for longest. What was released counts for as long as it plays on.
    static void MakeRoom(float passed, size_t most_of_long, size_t most_of_others);

private:
    std::string name_;
    float length_;
    std::function<Recording()> make_;
    std::string family_;
    std::shared_ptr<SoundData::Order> order_;     // as long as it is to stay in memory
    std::weak_ptr<SoundData::Order> last_order_;  // who plays it may have it longer
    bool was_played_ = false;
    double heard_ = 0;  // when it was last, or was prepared
};

// Null, and a log line, when the file is no readable WAV.
std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes);

}  // namespace engine
