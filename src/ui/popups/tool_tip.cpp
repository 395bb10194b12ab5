/*
 * Lays out one bubble, places it by its target and runs its opening and closing as routines. Show
 * measures the text before it places the bubble, because the place depends on the size. The
 * animations report their end through the two handlers, and the routines wait frame by frame for
 * the flags these set. The canvas and the screen bounds must be set before Show, which takes its
 * scale and limits from them.
 */
#include "ui/popups/tool_tip.h"

#include <algorithm>

#include "engine/base/colors.h"
#include "engine/core/clock.h"
#include "engine/ui/text_styles.h"

using engine::Vec2;
using engine::Vec3;

namespace game {

REGISTER(ToolTip)

namespace {

// Pairs each animation with the handler it has to call. Without that call, the routine waiting for
// the flag would not end.
const engine::Expects<ToolTip> expects{{"Show", {"HandleShowFinished"}}, {"Hide", {"HandleCloseFinished"}}};

constexpr float kPointerToCorner = 64;  // units; keeps the pointer on the straight part of the bubble's edge
constexpr int kPausedClosingFrames = 10;

bool IsPaused() {
    return engine::Clock::Scale() <= 0;
}

// Returns the untinted colour of the text's style. The text itself still has the tint of the previous tool tip.
engine::Color Ink(const engine::Text& text) {
    const engine::NamedTextStyle* style = engine::FindTextStyle(text.StyleName());
    return style ? style->color : engine::Color();
}

}  // namespace

engine::Routine ToolTip::Show(std::string message, ScreenCorners targetScreenCorners, engine::Color color,
                              bool ignoreMaxWidth) {
    ShowFinished = false;
    // Moves the pivot back to the middle after an earlier Show put it on an edge. The placing
    // below takes the position as the middle of the bubble.
    ForceReset();
    Message->SetColor(Ink(*Message) * color);
    Message->SetContent(std::move(message));
    // The bounds are in pixels, the layout in units: 2000 pixels at a scale of 2 are 1000 units.
    // The limit is then 800 with the default LayoutMaxWidth, or 1000 with ignoreMaxWidth.
    const float safe_width = (ScreenBoundCorners[2].x - ScreenBoundCorners[0].x) / UnitsToPixels();
    LimitWidth(ignoreMaxWidth ? safe_width : std::min(LayoutMaxWidth, safe_width));

    const bool above = SetContentScreenPosition(targetScreenCorners);
    if (IsPaused()) {
        AnimController->Play("ShowInstant");
        ShowFinished = true;
        co_return;
    }
    // Sets the pivot to the edge next to the target, so that the bubble grows out of it.
    const Vec3 place = ContentRoot->GetObject()->Position();
    // The new pivot is first put where the middle was, and the shift then brings the bubble back
    // to its place. A bubble 100 units high above its target has its lower edge 50 below the
    // middle, so the pivot moves by -50.
    const float half = ContentRoot->Size().y / 2;
    ContentRoot->SetPivot({0.5f, above ? 0.0f : 1.0f});
    ContentRoot->GetObject()->SetPosition(place);
    ContentRoot->SetAnchoredPosition(ContentRoot->AnchoredPosition() + Vec2{0, above ? -half : half});
    AnimController->ResetTrigger("Hide");  // a "Hide" that is still pending would start after this "Show"
    engine::Play(AnimController, "Show", this);
    while (!ShowFinished) co_await engine::NextFrame();
}

void ToolTip::LimitWidth(float units) {
    // Lifts the limit of the previous text and measures the natural width. A bubble of 300 units
    // keeps it; one of 1200 with a limit of 800 is laid out again at 800.
    ToolTipLayout->SetPreferredWidth(-1);
    engine::Layout::RebuildNow(ContentRoot);
    if (ContentRoot->Size().x <= units) return;
    ToolTipLayout->SetPreferredWidth(units);
    engine::Layout::RebuildNow(ContentRoot);
}

bool ToolTip::SetContentScreenPosition(const ScreenCorners& target) {
    const float scale = UnitsToPixels(), depth = target[0].z;
    const Vec2 size = ContentRoot->Size() * scale;
    const Vec3 &low = ScreenBoundCorners[0], &high = ScreenBoundCorners[2];
    const float middle = (target[0].x + target[2].x) / 2;
    const float left = middle - size.x / 2, right = middle + size.x / 2;
    // Pushes the bubble back between the sides. With a left bound of 0, a width of 400 and a
    // middle of 100, the left edge would be at -100, so x becomes 200.
    const float x = middle + (left < low.x ? low.x - left : right > high.x ? high.x - right : 0);

    const float padding = VerticalPaddingFromTarget * scale;
    float y = target[2].y + size.y / 2 + padding;
    // With the target's top at 900, a height of 100 and a padding of 60, the upper edge would be
    // at 1060. That fits under a bound of 1080, but under 1000 the bubble goes below the target.
    const bool above = y + size.y / 2 < high.y;
    if (!above) y = target[0].y - size.y / 2 - padding;

    ContentRoot->GetObject()->SetPosition(engine::ScreenToWorld(Eye(), {x, y, depth}));
    // Never negative, since std::clamp needs its lower bound not to exceed the upper one. A bubble
    // narrower than twice the corner distance gets its pointer in the middle.
    const float reach = std::max(size.x / 2 - kPointerToCorner * scale, 0.0f);
    const Vec3 tip{std::clamp(middle, x - reach, x + reach), above ? y - size.y / 2 : y + size.y / 2, depth};
    OriginPointer->GetObject()->SetPosition(engine::ScreenToWorld(Eye(), tip));
    OriginPointer->GetObject()->SetLocalAngles({above ? 0.0f : 180.0f, 0, 0});
    return above;
}

engine::Routine ToolTip::Close() {
    if (IsPaused()) {
        ForceReset();
        // The bubble is already reset here; the wait only delays the end of the routine for its
        // caller.
        for (int frame = 0; frame < kPausedClosingFrames; ++frame) co_await engine::NextFrame();
        co_return;
    }
    CloseFinished = false;
    AnimController->ResetTrigger("Show");
    engine::Play(AnimController, "Hide", this);
    while (!CloseFinished) co_await engine::NextFrame();
}

void ToolTip::HandleCloseFinished() {
    CloseFinished = true;
    ForceReset();
}

void ToolTip::ForceReset() {
    ContentRoot->SetPivot({0.5f, 0.5f});
    AnimController->Play("Init");
}

}  // namespace game
