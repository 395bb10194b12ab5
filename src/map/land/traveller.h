#pragma once
// The first creature of the player's team. It stands at the place that he has come to, and hops along when the next one
// has opened. It only comes where the story goes on.

#include "bodies/figure.h"
#include "engine/anim/skeleton.h"
#include "map/path/path_controller.h"

namespace game {

class ChapterMap;

class Traveller final : public engine::Component {
public:
    engine::Ref<engine::Object> stage;  // shown with it
    engine::Ref<bodies::Figure> body;
    engine::Ref<engine::Skeleton> skeleton;
    float delay = 0.4f, seconds = 1.4f;  // of its way to the next place
    int hops = 5;

    void OnStart() override;
    void LateUpdate() override;

    DESCRIBE(Traveller, base(engine::Component), fields(stage, body, skeleton, delay, seconds, hops))

private:
    const SplinePoint* Goal() const;  // null where it has no business
    struct Stop {
        float distance;      // on the way
        engine::Vec3 aside;  // of it
    };
    static Stop At(const SplinePoint& point);
    static engine::Vec3 Aside(const SplinePoint& point);
    bool Dress();
    engine::Routine Walk(engine::Ref<Spline> way, Stop from, Stop to);

    engine::Ref<ChapterMap> chapter_;
    engine::Ref<const SplinePoint> at_;
    engine::TaskHandle walk_;
    engine::Vec3 rest_;  // of the body
};

}  // namespace game
