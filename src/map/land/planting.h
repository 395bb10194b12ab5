#pragma once
// Where things grow and stand in the land. No tree stands before the way: whoever looks at the map sees where it leads.

#include "engine/scene/sprite_field.h"
#include "map/land/land_plan.h"

namespace game {

// One kind of them, as a chapter's scene names it. Lengths are in land units.
struct Plant {
    enum class Habitat {
        Grove,   // close together, with room between the groves
        Meadow,  // anywhere on dry land
        Shore,   // where land and water meet
        Water,
        Wayside,  // in a row beside the way; `count` doesn't matter, `room` is from one to the next
    };
    std::vector<engine::Sprite> pictures;  // one of them each time
    Habitat grows = Habitat::Meadow;
    float low = 60, high = 90;  // how tall they are
    float count = 20;           // on a thousand units of the way
    float room = 0;             // that each needs for itself
    float sway = 0;             // in the wind, as a part of its height
    float shade = 0;            // how wide its shadow is, as a part of its height
    float lamp = 0;             // how high on it a light burns, as a part of its height; 0: none
    float drift = 0;            // how far it floats about

    DESCRIBE(Plant, fields(pictures, grows, low, high, count, room, sway, shade, lamp, drift))
};
DESCRIBE_ENUM(Plant::Habitat, Grove, Meadow, Shore, Water, Wayside)

struct Prop {
    size_t plant;
    size_t picture;
    engine::Vec2 at;
    float height;
    float bright;  // no two are quite alike
};

// From the farthest to the nearest. Their shadows and lights are laid into the plan.
std::vector<Prop> PlantLand(const std::vector<Plant>& plants, LandPlan& plan);

}  // namespace game
