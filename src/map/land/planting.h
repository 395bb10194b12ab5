#pragma once
// Decides where things grow and stand in the land. Apart from what lines the main way, nothing tall stands in front of
// a way: the player must see where it leads.

#include "engine/scene/sprite_field.h"
#include "map/land/land_plan.h"

namespace game {

// A kind of plant, or of other things, as set in a scene. Lengths are in land units.
struct Plant {
    enum class Habitat {
        Grove,   // close together, with room between the groves
        Meadow,  // on dry land
        Shore,   // where land and water meet
        Water,
        Wayside,  // left and right of the main way in turn, `room` apart; ignores `count`
    };
    std::vector<engine::Sprite> pictures;  // each plant gets one of them
    Habitat grows = Habitat::Meadow;
    float low = 60, high = 90;  // range of heights
    float count = 20;           // for each thousand units of the land's length, if there is room
    float room = 0;             // the space that each needs for itself
    float sway = 0;             // in the wind; at 1, the top moves by up to 7 % of the height
    float shade = 0;            // how far the shadow reaches to each side, as a share of the height
    float lamp = 0;             // 0: no light; else its height, as a share of the plant's (ignored for drifting things)
    float drift = 0;            // how far it drifts on the water

    DESCRIBE(Plant, fields(pictures, grows, low, high, count, room, sway, shade, lamp, drift))
};
DESCRIBE_ENUM(Plant::Habitat, Grove, Meadow, Shore, Water, Wayside)

struct Prop {
    size_t plant;
    size_t picture;
    engine::Vec2 at;
    float height;
    float bright;  // varies a little, so that they don't all look the same
};

// Returns all props from the farthest to the nearest. Adds shadows and lights, also those of the nodes, to the plan.
std::vector<Prop> PlantLand(const std::vector<Plant>& plants, LandPlan& plan);

}  // namespace game
