#pragma once
// Clips are animations that are written by hand: what moves, and which events happen when. A file in assets/animations
// holds all clips for one kind of object. Animators play them as states, skeletons as animations.
//
//   { "clips": {
//       "Hidden": { "moves": [{ "move": "alpha", "is": 0 }] },                  animators begin here by default
//       "open": {
//           "moves": [
//               "pop-in",                                                       a shared clip from moves.json
//               { "use": "fade-in", "of": "Shade", "at": 0.1 },                 another one for a child, later
//               { "move": "y", "from": -300, "for": 0.4, "ease": "OutBack" },
//               { "move": "Text.size", "of": "Title", "keys": [[0, 40], [0.2, 60, "Out"], [0.4, 40]] }
//           ],
//           "events": ["OnOpened", { "at": 0.2, "call": "PlayChime", "with": "gold" }],
//           "then": "Idle"
//       },
//       "Idle": { "moves": ["breathe"], "loop": true }
//   } }
//
// A file can build on another one, and hold only what differs: { "like": "creature", "clips": { "att_regular": ... } }
//
// Position, angle, scale, spin, color and alpha are relative to the values that the object has without the clip, and
// positions follow its own axes, so one move also fits a mirrored object. Alpha also fades all objects below. Any other
// field ("Slider.value") is set to the given value itself, and "active" shows or hides the object. A missing "from" or
// "to" means the value without the clip.
//
// Positions are in units. But a skeleton moves its own object by multiples of Skeleton::height, and turns it about the
// feet ("angle") or the middle ("spin").
//
// An event without a time comes at the end. If a clip uses another one for the same object again before the first use
// has ended, the second use replaces the remaining moves of the first, but not its events.

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/ease.h"
#include "engine/base/ordered_map.h"
#include "engine/data/type_info.h"

namespace engine {

struct ClipEvent {
    float at = 0;
    std::string call;  // on an animator: the method to call, with an argument; on a skeleton: the event's name
    Argument with;

    // Only for events of skeletons.
    int number = 0;
    float value = 0;
    std::string text;
};

// One property that changes during a clip.
struct ClipTrack {
    enum class Kind { Position, Angle, Scale, Spin, Alpha, Tint, Active, Field };
    using Values = std::array<float, 4>;
    struct Key {
        float time = 0;
        Values values{};           // NaN: the value without the clip
        Ease ease = Ease::Linear;  // from the previous key to this one
        std::string text;          // for fields that hold no numbers
    };

    std::string object;  // path below the animated object; empty: that object itself
    Kind kind = Kind::Field;
    std::string component, field;  // only for Kind::Field; no component: the first one with that field, if any
    std::vector<Key> keys;         // at least one
};

struct Clip {
    std::string name;
    float length = 0;
    bool loop = false;
    std::string then;  // on an animator: the clip that follows at the end; empty: the last pose stays
    float blend = 0;   // seconds over which the previous pose blends into this clip
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;  // in order of time

    bool HasEvent(std::string_view call) const;
};

// A rule for when an animator changes from one state to another.
struct Transition {
    struct Condition {
        std::string parameter;
        enum class Is { Set, Unset, Equal, Less, Greater } is = Is::Set;
        float value = 0;
    };
    std::string from;  // empty: any
    std::string to;
    std::vector<Condition> conditions;  // all must hold
};

// The content of one clip file.
struct ClipSet {
    std::string name;
    OrderedMap<std::string, Clip> clips;
    std::vector<Transition> transitions;
    OrderedMap<std::string, std::string> skins;  // for skeletons: the sprite of each skin

    const Clip* Find(std::string_view clip) const { return clips.Find(std::string(clip)); }
    const Transition* TransitionFor(std::string_view trigger) const;  // the first that depends on it, or null

    // "panel" is assets/animations/panel.json. Returns null if the file is missing or damaged, and logs it.
    static std::shared_ptr<const ClipSet> Load(const std::string& name);
    // For tests and tools: defines a clip set by its text, in place of a file.
    static void Define(const std::string& name, std::string_view text);
};

// Logs a fault of a clip file, but each one only once, because the same clip may play again and again.
void ReportAnimation(const std::string& fault);

}  // namespace engine
