#pragma once
// Shows the picture of a clip at some time on the objects that it moves. Animators and skeletons have one each.
//
// A pose adds to what others set and leaves that alone, so they may go on placing, laying out and colouring a thing
// while it is animated. Fields that hold no numbers (a sprite, a text) keep the last value shown.

#include <vector>

#include "engine/anim/clip.h"
#include "engine/core/object.h"

namespace engine {

// Sets a field from the text that a scene file would have for it.
void SetFromText(Component& component, const Field& field, const std::string& text);

class ClipPicture {
public:
    // The pictures are of this clip now (none: all rests). For its blend time the last one shown turns into it.
    void Begin(Object& root, const Clip* clip);
    void Show(float time, float age);  // age: seconds since it began, which a loop's time isn't
    void Rest();                       // everything as others left it

    // Of the animated object, in its own space: the point that stays when it is scaled or turned (the feet of a
    // creature), and how far a step of 1 goes.
    Vec2 pivot;
    float step = 1;

private:
    using Kind = ClipTrack::Kind;

    // What somebody else has set is how a field rests; what the pose itself has shown isn't.
    struct Kept {
        ClipTrack::Values rest{}, last{};
        bool known = false;
        const ClipTrack::Values& Look(const ClipTrack::Values& now) {
            if (!known || now != last) rest = now;
            known = true;
            return rest;
        }
    };

    // The pose of one object, its tint, its active flag, or one field of a component.
    struct Part {
        Kind kind = Kind::Field;  // Position stands for all that a pose has
        Ref<Object> object;
        Ref<Component> component;  // of a field or tint
        const Field* field = nullptr;
        std::string text;  // the last one shown

        std::array<float, 8> now{}, shown{}, before{};  // pose: x, y, z, angle, scale x and y, spin, alpha
        Kept values;                                    // of the others
    };

    int Bind(Object& root, const ClipTrack& track);
    static bool FindFields(Part& part, const ClipTrack& track);
    void Place(const Part& part) const;
    static void Paint(Part& part);
    static void Write(Part& part, const std::string& text);

    const Clip* clip_ = nullptr;
    Ref<Object> root_;
    std::vector<Part> parts_;
    std::vector<int> bound_;  // the part that each track moves; -1: none
};

}  // namespace engine
