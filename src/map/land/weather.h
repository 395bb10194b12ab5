#pragma once
// Things that move through the air in front of the land: leaves, rain, soot, sparks, fireflies. Each layer draws one
// picture many times. All positions are recalculated from the time in each frame.

#include "engine/view/renderer.h"
#include "map/land/ground_painter.h"

namespace game {

struct WeatherLayer {
    enum class Way {
        Fall,   // falls down the screen; rises if the speed is negative
        Rain,   // like Fall, but drawn as streaks, with rings on the water
        Hover,  // above the ground; blinks if it shines, otherwise flaps its wings
    };
    engine::Sprite picture;
    Way way = Way::Fall;
    int count = 16;
    float small = 11, large = 23;
    float speed = 0.06f;  // screen heights per second
    float aside = 420;    // how far the wind blows things sideways during their fall
    bool turns = true, shines = false;
    engine::Color color;

    DESCRIBE(WeatherLayer, fields(picture, way, count, small, large, speed, aside, turns, shines, color))
};
DESCRIBE_ENUM(WeatherLayer::Way, Fall, Rain, Hover)

class Weather final : public engine::Renderer {
public:
    std::vector<WeatherLayer> layers;

    void Draw(engine::Painter& painter, const DrawContext& context) const override;

    DESCRIBE(Weather, base(Renderer), fields(layers))
};

}  // namespace game
