/*
 * Paints a trail along the spline between two neighbouring points. PlayTrailAnim raises the
 * progress from 0 to 1 through Set, and Draw works out from that number and the time since the
 * start how large and how bright each footprint is. No footprint has a state of its own.
 */
#include "map/fx/footprint_controller.h"

#include "engine/core/clock.h"
#include "map/land/land.h"
#include "map/path/spline.h"

namespace game {

using engine::Color;
using engine::Vec3;

REGISTER(FootprintController)

namespace {

const std::string kProgress = "_Progress";
constexpr float kFromNode = 3.1f;  // from the middle of a node to the first footprint: about the radius of its disc
constexpr float kStep = 0.55f;     // between two footprints
constexpr float kAside = 0.3f;     // left and right of the path
constexpr float kSize = 32;        // land units
constexpr float kGlow = 1.6f;      // seconds

// The search begins at the object itself and goes up through its parents, so the trail may sit
// below the node's point.
const SplinePoint* PointOf(const engine::Object* object) {
    for (; object; object = object->Parent())
        if (const auto* point = object->Get<SplinePoint>()) return point;
    return nullptr;
}

}  // namespace

void FootprintController::Set(float completion) {
    Completion = completion;
    // Draw prefers this material value to Completion, so both are written together.
    engine::MaterialValues values = Overrides();
    values.SetFloat(kProgress, completion);
    SetOverrides(values);
}

engine::Routine FootprintController::PlayTrailAnim() {
    PlayingTrail = true;
    lit_since_ = engine::Clock::Now();
    for (float time = 0; time < FadeInTime; co_await engine::NextFrame()) {
        // Time is added before it is used, so the last pass reaches 1 exactly through the clamp.
        // With a FadeInTime of 0 the loop doesn't run and the progress stays as it was.
        time += engine::Clock::Delta();
        Set(engine::Clamp01(time / FadeInTime));
    }
    PlayingTrail = false;
}

void FootprintController::OnDisable() {
    Renderer::OnDisable();
    PlayingTrail = false;
}

void FootprintController::Draw(engine::Painter& painter, const DrawContext& context) const {
    const SplinePoint* to = PointOf(GetObject());
    const SplinePoint* from = to ? to->Previous() : nullptr;
    const float progress = Overrides().GetFloat(kProgress, Completion);
    const GroundPainter ground(painter);
    // The first point of a path has no previous one, so nothing leads to it.
    if (!from || progress <= 0 || !ground) return;
    Spline& way = *to->Owner();
    // Leaves both discs free. For points at 10 and 30, the trail starts at 13.1 and is 13.8 long,
    // which gives 25 footprints. If the points are too close, the count isn't positive and the
    // loop is skipped.
    const float start = from->Distance + kFromNode, length = to->Distance - kFromNode - start;
    const int count = int(length / kStep);
    const float age = float(engine::Clock::Now() - lit_since_);
    static const engine::Sprite halo = engine::Sprite::Parse("painted:glow");
    for (int i = 0; i < count; ++i) {
        // A footprint grows while the progress moves on by two footprints. With 25 of them and a
        // progress of 0.5, number 10 is full, 11 is at 0.75, 12 at 0.25, and 13 ends the loop.
        const float part = float(i) / float(count), shown = engine::Clamp01((progress - part) * float(count) / 2);
        if (shown <= 0) break;
        const float at = start + part * length;
        // Swapping x and z with one sign changed gives the sideways direction on the ground; odd
        // and even footprints take opposite sides.
        const Vec3 along = way.Tangent(at),
                   place = way.At(at) + Vec3(along.z, 0, -along.x) * (i % 2 ? kAside : -kAside);
        // The glow fades from the moment the trail gets here: halfway along, from 0.425 to 2.025
        // seconds with the default time.
        const float glow = engine::Clamp01(1 - (age - part * FadeInTime) / kGlow);
        if (glow > 0)
            ground.Flat(halo, place, 90 * shown, engine::Paint(engine::Color(1, 0.8f, 0.45f, 0.75f * glow), true));
        engine::Paint paint(Lerp(Tint(context), engine::Color(1, 0.95f, 0.78f), glow));
        paint.tint.a *= Land::VisibilityAt(place);
        ground.Flat(sprite, place, kSize * shown, paint);
    }
}

}  // namespace game
