#pragma once
// Plays a timeline, for screens that run like a film. In each frame, every track tells its component the current time.
// In scene files, each clip has its start and its length in seconds:
//
//   "Director": { "plays": true, "film": [{ "target": "Coins/Counter", "clips": [[0.5, 2], [3, 1]] }] }
//
// The time can be set. A jump past a clip skips it, so a component whose clip is over must show the clip's final state.

#include "engine/anim/animated.h"
#include "engine/anim/timeline.h"
#include "engine/scene/reference.h"

namespace engine {

class Director;

// Interface for components that a track controls.
class ITimelineTarget {
public:
    virtual ~ITimelineTarget() = default;
    // `time`: seconds since the start of the clip
    virtual void DuringClip(Director& director, const TimelineClip& clip, float time) = 0;
    virtual void OutsideClip(Director& director, const TimelineClip& clip) = 0;  // before or after it
};

class Director final : public Animated {
public:
    Timeline timeline;
    bool plays = false;  // starts whenever its object appears

    Async<void> Play();  // from the start; completes when it has ended or was stopped
    void Stop();
    void Skip() { SetTime(Length()); }
    bool IsPlaying() const { return playing_; }

    double Time() const { return time_; }
    void SetTime(double seconds) { time_ = seconds; }  // shown in the next animation phase, but only while it plays
    double Length() const;

private:
    // The file format of a track.
    struct Track {
        Ref<ITimelineTarget> target;
        std::vector<Vec2> clips;  // start and length of each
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
