#pragma once
// Plays a scripted scene by the clock: each track beside it has its turn from one time to another, and can hold the
// whole scene up until the player has seen enough.
//
//   "SequenceDirector": {}, "EggRewardActivationTrack": { "Start": 1, "Duration": 2, "Reward": "Egg" }

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class SequenceDirector final : public engine::Component {
public:
    double Time() const { return time_; }
    void SetTime(double time) { time_ = time; }  // skips what lies between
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
    float Start = 0, Duration = 1;  // seconds of the scene
    double End() const { return double(Start) + Duration; }
    virtual void Process(SequenceDirector& director, bool has_turn) = 0;  // once a frame, unless it is paused

    DESCRIBE(SequenceTrack, base(Component), fields(Start, Duration))
};

}  // namespace game
