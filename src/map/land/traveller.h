#pragma once
// The first creature of the player's team, on the main path of the map. It stands at the latest open node, and hops
// along when the next one opens.

#include "bodies/figure.h"
#include "engine/anim/skeleton.h"
#include "map/path/path_controller.h"

namespace game {

class ChapterMap;

class Traveller final : public engine::Component {
public:
    engine::Ref<engine::Object> stage;  // shown and hidden with the creature
    engine::Ref<bodies::Figure> body;
    engine::Ref<engine::Skeleton> skeleton;
    float delay = 0.4f, seconds = 1.4f;  // seconds before it sets out for the next node, and on the way
    int hops = 5;

    void OnStart() override;
    void LateUpdate() override;

    DESCRIBE(Traveller, base(engine::Component), fields(stage, body, skeleton, delay, seconds, hops))

private:
    const SplinePoint* Goal() const;  // null: the creature isn't shown
    struct Stop {
        float distance;      // along the path
        engine::Vec3 aside;  // offset from the path
    };
    static Stop At(const SplinePoint& point);
    static engine::Vec3 Aside(const SplinePoint& point);
    bool ShowMonster();
    engine::Routine Walk(engine::Ref<Spline> way, Stop from, Stop to);

    engine::Ref<ChapterMap> chapter_;
    engine::Ref<const SplinePoint> at_;
    engine::TaskHandle walk_;
    engine::Vec3 rest_;  // position of the body while it stands
};

}  // namespace game
