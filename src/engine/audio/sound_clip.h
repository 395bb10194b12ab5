#pragma once
// A sound that can be played. Its length is known at once, but its data is made on another thread when it is first
// needed. The data can be released; when the clip is played again, it is read from the disk cache (sound_cache.h) or
// made again. Without an audio device no data is needed.

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/samples.h"

namespace engine {

// A reference to the data of a sound, which may still be in the making. The data stays in memory as long as there are
// references to it. If the last one disappears before a thread has begun to make the data, the job is skipped.
class SoundData {
public:
    struct Job;  // the job for the thread that makes it

    SoundData() = default;
    explicit SoundData(std::shared_ptr<Job> job) : job_(std::move(job)) {}
    explicit operator bool() const { return job_ != nullptr; }
    bool IsReady() const;
    const Recording& Get() const;  // waits until it is ready

private:
    std::shared_ptr<Job> job_;
};

class SoundClip {
public:
    SoundClip(std::string name, float length, std::function<Recording()> make, std::string family = "");
    ~SoundClip();
    SoundClip(const SoundClip&) = delete;
    SoundClip& operator=(const SoundClip&) = delete;

    const std::string& Name() const { return name_; }
    float Length() const { return length_; }  // in seconds
    bool IsLong() const { return length_ > kMaxFullRateLength; }
    // The name that a piece shares with its twins (see Score::twin), or "" for most sounds. A loop that starts while
    // another piece of its family plays takes over that piece's position.
    const std::string& Family() const { return family_; }

    SoundData Data();    // has priority over sounds that are only prepared
    void Prepare();      // makes the data when there is time, so that it is ready when it is played
    void ReleaseData();  // sources that play it keep the data until they end
    void MarkInUse();    // it is still playing, so EvictUnheard must not release it

    // Called once a frame, with the seconds that have passed. Long sounds and others each have a maximum number of
    // bytes; beyond it, the least recently heard sounds are released. Data that is still playing after its release
    // also counts.
    static void EvictUnheard(float passed, size_t most_of_long, size_t most_of_others);

private:
    std::string name_;
    float length_;
    std::function<Recording()> make_;
    std::string family_;
    std::shared_ptr<SoundData::Job> job_;     // keeps the data in memory; null before the first use and after a release
    std::weak_ptr<SoundData::Job> last_job_;  // valid as long as this clip or any source keeps the data
    bool was_played_ = false;
    double heard_ = 0;  // when it was last heard or prepared
};

// Returns null and logs an error if the file isn't a readable WAV.
std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes);

}  // namespace engine
