#pragma once
// The data of a timeline, which a Director plays (actor/director.h). Each track controls one component.

#include <vector>

#include "engine/core/object.h"

namespace engine {

struct TimelineClip {
    double start = 0, duration = 0;  // in seconds
    double End() const { return start + duration; }
};

struct TimelineTrack {
    Ref<Component> binding;  // the component that the track controls
    std::vector<TimelineClip> clips;
    std::vector<TimelineTrack> children;
};

struct Timeline {
    std::vector<TimelineTrack> tracks;
};

}  // namespace engine
