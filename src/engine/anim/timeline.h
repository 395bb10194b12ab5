#pragma once
// A timeline: what happens when on a screen that plays like a film. Each track moves one component.

#include <vector>

#include "engine/core/object.h"

namespace engine {

struct TimelineClip {
    double start = 0, duration = 0;  // in seconds
    double End() const { return start + duration; }
};

struct TimelineTrack {
    Ref<Component> binding;  // what it moves
    std::vector<TimelineClip> clips;
    std::vector<TimelineTrack> children;
};

struct Timeline {
    std::vector<TimelineTrack> tracks;
};

}  // namespace engine
