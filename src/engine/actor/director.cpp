/*
 * Plays a timeline by passing the current time to the components its tracks are bound to. Play
 * rewinds and returns an awaitable, Animate advances the time and tells the tracks, nested ones
 * included, and Stop completes the awaitable, whether the end, hiding or a new Play led to it.
 */
#include "engine/actor/director.h"

#include <algorithm>

namespace engine {

REGISTER(Director)

namespace {

double LengthOf(const std::vector<TimelineTrack>& tracks) {
    double length = 0;
    for (const TimelineTrack& track : tracks) {
        for (const TimelineClip& clip : track.clips) length = std::max(length, clip.End());
        length = std::max(length, LengthOf(track.children));
    }
    return length;
}

}  // namespace

void Director::TakeFilm() {
    timeline.tracks.clear();
    for (const Track& track : film_) {
        TimelineTrack& played = timeline.tracks.emplace_back();
        played.binding = dynamic_cast<Component*>(track.target.Get());
        for (const Vec2 clip : track.clips) played.clips.push_back({clip.x, clip.y});
    }
}

double Director::Length() const {
    return LengthOf(timeline.tracks);
}

void Director::Appear() {
    if (timeline.tracks.empty()) TakeFilm();  // reading a file that sets only "Director.film" doesn't call it
    if (plays && !playing_) Play();
}

Async<void> Director::Play() {
    Stop();
    time_ = 0;
    playing_ = true;
    return ended_.Get();
}

void Director::Stop() {
    // Both members are reset before Complete, so code that it resumes finds the director stopped
    // and can call Play again.
    if (std::exchange(playing_, false)) std::exchange(ended_, {}).Complete();
}

void Director::Animate(float seconds) {
    if (!playing_) return;
    // With film clips [0.5, 2] and [3, 1] the length is 4, so a full hurry jumps to 5: both clips
    // are over and playback ends in this frame.
    time_ = GetHurry() == Hurry::Everything ? Length() + 1 : time_ + seconds;
    const double now = time_;
    for (size_t i = 0; i < timeline.tracks.size(); ++i) Tell(timeline.tracks[i], now);
    if (now > Length()) Stop();
}

void Director::Tell(const TimelineTrack& track, double now) {
    auto* target = dynamic_cast<ITimelineTarget*>(track.binding.Get());
    for (const TimelineClip& clip : track.clips) {
        if (!target) break;
        if (now >= clip.start && now < clip.End())
            target->DuringClip(*this, clip, float(now - clip.start));
        else
            target->OutsideClip(*this, clip);
    }
    for (const TimelineTrack& child : track.children) Tell(child, now);
}

}  // namespace engine
