#pragma once
// Shows a clip at a given time on the objects that it moves. Every Animator and every Skeleton has a ClipPlayback.
//
// The clip's pose and tint are combined with the values that other code sets. So other code may place, lay out and
// colour an object while it is animated. Numeric fields return to their own value after the clip; others (a sprite, a
// text) keep the last value shown.

#include <vector>

#include "engine/anim/clip.h"
#include "engine/core/object.h"

namespace engine {

// Sets a field from the text that a scene file would have for it.
void SetFromText(Component& component, const Field& field, const std::string& text);

class ClipPlayback {
public:
    // Switches to another clip (null: none). During its blend time, the last pose shown blends into the clip's.
    void Begin(Object& root, const Clip* clip);
    void Show(float time, float age);  // age: seconds since the clip began, counting all rounds of a loop
    void Rest();                       // ends the clip, and shows the objects without it

    // For the animated object, in its own space: the point that stays in place when a clip scales or turns it (the feet
    // of a creature), and the length of a move by 1.
    Vec2 pivot;
    float step = 1;

private:
    using Kind = ClipTrack::Kind;

    // Distinguishes a field's own value (`rest`), set by other code, from the value that the clip has shown (`last`).
    struct Kept {
        ClipTrack::Values rest{}, last{};
        bool known = false;
        const ClipTrack::Values& Look(const ClipTrack::Values& now) {
            if (!known || now != last) rest = now;
            known = true;
            return rest;
        }
    };

    // One thing that a clip's tracks animate: an object's pose, its tint, its active flag, or a field of a component.
    struct Part {
        Kind kind = Kind::Field;  // Position stands for the whole pose
        Ref<Object> object;
        Ref<Component> component;  // for a field or tint
        const Field* field = nullptr;
        std::string text;  // the last text shown

        // The clip's values, the values after blending, and those when the clip began. A pose has x, y, z, angle,
        // scale x and y, spin, alpha.
        std::array<float, 8> now{}, shown{}, before{};
        Kept values;  // for everything but a pose
    };

    int Bind(Object& root, const ClipTrack& track);
    static bool FindFields(Part& part, const ClipTrack& track);
    void Place(const Part& part) const;
    static void Paint(Part& part);
    static void Write(Part& part, const std::string& text);

    const Clip* clip_ = nullptr;
    Ref<Object> root_;
    std::vector<Part> parts_;
    std::vector<int> bound_;  // for each track, the index of the part that it changes; -1: none
};

}  // namespace engine
