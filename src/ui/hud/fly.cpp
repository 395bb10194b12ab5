/*
 * Sends copies of a template piece from one object to another, and animates counting numbers. Fly
 * puts the pieces on a sheet, hands each to Land and waits for them all before it destroys the
 * sheet. Land wraps FlyOne, which bursts, flies and destroys one piece, and then reports the
 * landing. Waits lie between these steps and objects can disappear meanwhile, so several Refs are
 * tested again afterwards.
 */
#include "ui/hud/fly.h"

#include <cmath>

#include "content/util/time_text.h"
#include "engine/anim/motion.h"
#include "engine/base/number.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"

using engine::Async;
using engine::Ease;
using engine::Object;
using engine::Ref;
using engine::Vec2;
using engine::Motion::Timing;

namespace game {
namespace {

constexpr float kStaggerSeconds = 0.07f, kBurstSeconds = 0.2f, kFlightSeconds = 0.46f, kRiseSeconds = 0.5f;

Async<void> FlyOne(Ref<Object> piece, Ref<Object> to, int number, float bursts) {
    namespace Motion = engine::Motion;
    // Piece 0 starts at once, and piece 3 waits 0.21 seconds. The piece may be gone after the
    // wait.
    if (number > 0) co_await engine::RealSeconds(float(number) * kStaggerSeconds);
    if (!piece) co_return;
    piece->SetActive(true);
    Motion::Scale(piece, {1.25f, 1.25f}, Timing(kBurstSeconds, Ease::Out).InRealTime());
    if (bursts > 0) {
        constexpr float kGoldenAngle = 2.4f;  // in radians; no two pieces burst in the same direction
        const float angle = float(number) * kGoldenAngle;
        // With `bursts` at 90, piece 1 turns by 2.4 radians and moves by about (-66, 61) from its
        // starting place.
        const Vec2 place = piece->LocalPosition().XY() + Vec2{std::cos(angle), std::sin(angle)} * bursts;
        co_await Motion::Move(piece, place, Timing(kBurstSeconds, Ease::Out).InRealTime());
    }
    // Tested only after the burst, so a target that has vanished by then makes the piece rise and
    // fade instead.
    if (to) {
        Motion::Scale(piece, {0.8f, 0.8f}, Timing(kFlightSeconds, Ease::In).InRealTime());
        co_await Motion::FlyTo(piece, to, number % 2 ? 120.0f : -90.0f, Timing(kFlightSeconds, Ease::In).InRealTime());
    } else if (piece) {
        Motion::Fade(piece, 0, Timing(kRiseSeconds, Ease::In).InRealTime());
        co_await Motion::Move(piece, piece->LocalPosition().XY() + Vec2{0, 160},
                              Timing(kRiseSeconds, Ease::Out).InRealTime());
    }
    if (piece) piece->Destroy();
    if (!to) co_return;
    const engine::RectTransform* goal = engine::RectTransform::Of(to.Get());
    // A target wider than 150 gets the weaker punch; one without a RectTransform counts as small.
    const bool is_large = goal && goal->Size().x > 150;
    Motion::Punch(to, is_large ? 0.04f : 0.2f, 0.22f);
}

Async<void> Land(Async<void> flight, int number, std::function<void(int)> landed) {
    // FlyOne also completes when its piece or target is gone, so `landed` is still called.
    co_await flight;
    if (landed) landed(number);
}

}  // namespace

Async<void> Fly(Swarm swarm, Ref<Object> from, Ref<Object> to, std::function<void(int)> landed) {
    if (!from || swarm.pieces <= 0) co_return;
    Ref<Object> sheet = Copy(engine::Template::Load("effects/flight"));
    const Object* original = sheet->Child("Piece");
    std::vector<Async<void>> flights;
    for (int i = 0; i < swarm.pieces; ++i) {
        Object* piece = Copy(original, sheet);
        engine::RectTransform::Of(piece)->SetSizeDelta({swarm.size, swarm.size});
        piece->Get<engine::Image>()->SetSprite(swarm.picture);
        piece->SetPosition(from->Position());
        piece->SetLocalScale({0.4f, 0.4f, 1});
        // The delay counts from 0, but `landed` counts from 1.
        flights.push_back(Land(FlyOne(piece, to, i, swarm.bursts), i + 1, landed));
    }
    for (Async<void>& flight : flights) co_await flight;
    if (sheet) sheet->Destroy();
}

Async<void> CountTo(Ref<engine::Text> text, int from, int to, float seconds, std::function<std::string(int)> words) {
    if (!words) words = UtilityMethods::LocaliseNumberSeperators;
    return engine::Motion::Tween(text, "count", Timing(seconds, Ease::Out).InRealTime(), [=](float way) {
        // From 912 to 940, halfway gives 912 + 14 = 926. When counting down, the difference is
        // negative.
        text->SetContent(words(from + engine::RoundToInt(float(double(to) - from) * way)));
    });
}

}  // namespace game
