#pragma once
// Clips: what moves, and what happens when. They are written by hand; a file in assets/animations holds all that one
// kind of thing can do. An animator plays them as its states, a skeleton as its animations.
//
//   { "clips": {
//       "Hidden": { "moves": [{ "move": "alpha", "is": 0 }] },                  the first one is where it starts
//       "open": {
//           "moves": [
//               "pop-in",                                                       a common one (moves.json)
//               { "use": "fade-in", "of": "Shade", "at": 0.1 },                 the same for a child, later
//               { "move": "y", "from": -300, "for": 0.4, "ease": "OutBack" },
//               { "move": "Text.size", "of": "Title", "keys": [[0, 40], [0.2, 60, "Out"], [0.4, 40]] }
//           ],
//           "events": ["OnOpened", { "at": 0.2, "call": "PlayChime", "with": "gold" }],
//           "then": "Idle"
//       },
//       "Idle": { "moves": ["breathe"], "loop": true }
//   } }
//
// A file can be like another one, and hold only what differs: { "like": "creature", "clips": { "att_regular": ... } }
//
// Position, angle, scale, spin (about the middle), color and alpha are relative to how the object rests: in its own
// directions and size, so one move serves every object, a mirrored one as well. Alpha fades all that is below it, too. A
// missing "from" or "to" means "as it rests". What a clip doesn't mention rests. Any other field ("Component.field") gets
// the value as it is ("Slider.value"), and "active" switches the object. An event without a time comes at the end.
// A clip that is used again before it has ended begins anew.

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

    // What the events of skeletons carry.
    int number = 0;
    float value = 0;
    std::string text;
};

// One thing that changes in the course of a clip.
struct ClipTrack {
    enum class Kind { Position, Angle, Scale, Spin, Alpha, Tint, Active, Field };
    using Values = std::array<float, 4>;
    struct Key {
        float time = 0;
        Values values{};           // not a number: as it rests
        Ease ease = Ease::Linear;  // the way here from the key before
        std::string text;          // for fields that hold no numbers
    };

    std::string object;  // its path below the animated one; empty: that itself
    Kind kind = Kind::Field;
    std::string component, field;  // only of a Field; without a component: of the first that has it, if any
    std::vector<Key> keys;         // at least one
};

struct Clip {
    std::string name;
    float length = 0;
    bool loop = false;
    std::string then;  // the clip that follows at the end; empty: the last picture stays
    float blend = 0;   // seconds in which the picture before it turns into this one
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;  // in order of time

    bool HasEvent(std::string_view call) const;
};

// When an animator leaves one state for another.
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

// What one file holds.
struct ClipSet {
    std::string name;
    OrderedMap<std::string, Clip> clips;
    std::vector<Transition> transitions;
    OrderedMap<std::string, std::string> skins;  // of a skeleton: the sprite that each one shows

    const Clip* Find(std::string_view clip) const { return clips.Find(std::string(clip)); }
    const Transition* TransitionFor(std::string_view trigger) const;  // the first that asks for it

    // "panel" is assets/animations/panel.json. None, and a log line, when it is missing.
    static std::shared_ptr<const ClipSet> Load(const std::string& name);
    // For tests and tools: the same from a text instead of a file.
    static void Define(const std::string& name, std::string_view text);
};

// A fault of a file, in the log once: the game goes on, and the same clip plays again and again.
void ReportAnimation(const std::string& fault);

}  // namespace engine
