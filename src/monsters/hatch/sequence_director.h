#pragma once
// Plays a scripted scene on a timeline. Its tracks are components of the same object. Each is active for a span of
// time, and can pause the whole scene until the player goes on.
//
//   "SequenceDirector": {}, "EggRewardActivationTrack": { "Start": 1, "Duration": 2, "Reward": "Egg" }

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class SequenceDirector final : public engine::Component {
public:
    double Time() const { return time_; }
    void SetTime(double time) { time_ = time; }  // skips the tracks in between
    void Pause() { is_paused_ = true; }
    void Resume() { is_paused_ = false; }
    bool IsPaused() const { return is_paused_; }

    void Update() override;

    DESCRIBE(SequenceDirector, base(Component), method(Pause, Resume))

private:
    double time_ = 0;
    bool is_paused_ = false;
};

class SequenceTrack : public engine::Component {
public:
    float Start = 0, Duration = 1;  // seconds on the timeline
    double End() const { return double(Start) + Duration; }
    // Called in every frame, unless the scene is paused. `is_active`: the time is within this track's span.
    virtual void Process(SequenceDirector& director, bool is_active) = 0;

    DESCRIBE(SequenceTrack, base(Component), fields(Start, Duration))
};

}  // namespace game
