#pragma once
// What moves through the air before the land: leaves, rain, soot, sparks, fireflies. Each layer is a number of the same
// thing, on ways that follow from the time alone.

#include "engine/view/renderer.h"
#include "map/land/ground_painter.h"

namespace game {

struct WeatherLayer {
    enum class Way {
        Fall,   // through the picture; upwards with a speed below 0
        Rain,   // the same, drawn as streaks; with rings on the water
        Hover,  // over the ground, and it blinks
    };
    engine::Sprite picture;
    Way way = Way::Fall;
    int count = 16;
    float small = 11, large = 23;
    float speed = 0.06f;  // picture heights a second
    float aside = 420;    // how far the wind carries it meanwhile
    bool turns = true, shines = false;
    engine::Color color;

    DESCRIBE(WeatherLayer, fields(picture, way, count, small, large, speed, aside, turns, shines, color))
};
DESCRIBE_ENUM(WeatherLayer::Way, Fall, Rain, Hover)

class Weather final : public engine::Renderer {
public:
    std::vector<WeatherLayer> layers;

    void Draw(engine::Painter& painter, const Stand& stand) const override;

    DESCRIBE(Weather, base(Renderer), fields(layers))
};

}  // namespace game
