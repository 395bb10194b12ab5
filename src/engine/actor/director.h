#pragma once
// Plays a timeline, for screens that run like a film: each track tells its component once a frame where the film is. In
// a scene file, with start and length of each clip in seconds:
//
//   "Director": { "plays": true, "film": [{ "target": "Coins/Counter", "clips": [[0.5, 2], [3, 1]] }] }
//
// The time can be set: a jump past a clip skips it, and whoever finds the time behind its clip shows how it has ended.

#include "engine/anim/animated.h"
#include "engine/anim/timeline.h"
#include "engine/scene/reference.h"

namespace engine {

class Director;

// What a track can move.
class ITimelineTarget {
public:
    virtual ~ITimelineTarget() = default;
    virtual void InClip(Director& director, const TimelineClip& clip, float time) = 0;  // seconds since it began
    virtual void OutsideClip(Director& director, const TimelineClip& clip) = 0;         // before it, or behind it
};

class Director final : public Animated {
public:
    Timeline timeline;
    bool plays = false;  // each time when it appears

    Async<void> Play();  // from the start, until it has ended or was stopped
    void Stop();
    void Skip() { SetTime(Length()); }
    bool IsPlaying() const { return playing_; }

    double Time() const { return time_; }
    void SetTime(double seconds) { time_ = seconds; }  // seen with the next frame
    double Length() const;

private:
    // A track as files have it.
    struct Track {
        Ref<ITimelineTarget> target;
        std::vector<Vec2> clips;  // when it begins, how long it takes
        DESCRIBE(Track, fields(target, clips))
    };
    void TakeFilm();
    void Appear() override;
    void Vanish() override { Stop(); }
    void Animate(float seconds) override;
    void Tell(const TimelineTrack& track, double now);

    std::vector<Track> film_;
    double time_ = 0;
    bool playing_ = false;
    Completion<void> ended_;

    DESCRIBE(Director, base(Animated), fields(plays), stored(film_, "film"), after_read(TakeFilm))
};

}  // namespace engine
