#pragma once
// The bubble of a tool tip: a short text above its target, or below it if there is no room above, with a pointer to the
// target. The bubble stays between the sides of the screen. Positions are in pixels.

#include <array>

#include "engine/anim/animator.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

namespace game {

// Bottom left, top left, top right, bottom right.
using ScreenCorners = std::array<engine::Vec3, 4>;

class ToolTip final : public engine::Component {
public:
    float LayoutMaxWidth = 800;            // units
    float VerticalPaddingFromTarget = 60;  // units between the target and the bubble
    bool ShowFinished = false, CloseFinished = false;

    void SetScreenBounds(const ScreenCorners& corners) { ScreenBoundCorners = corners; }
    void SetCanvas(engine::Canvas* canvas) { DisplayCanvas = canvas; }

    // Both return when their animation has ended. In a paused game, the bubble appears and disappears without one.
    // `color` tints the text.
    engine::Routine Show(std::string message, ScreenCorners targetScreenCorners, engine::Color color,
                         bool ignoreMaxWidth);
    engine::Routine Close();
    void ForceReset();  // hides the bubble at once
    // Places the bubble. Returns true if it is above the target.
    bool SetContentScreenPosition(const ScreenCorners& target);

    // ---- Called by the animations ----
    void HandleShowFinished() { ShowFinished = true; }
    void HandleCloseFinished();

    DESCRIBE(ToolTip, base(engine::Component),
             fields(OriginPointer, ContentRoot, LayoutMaxWidth, VerticalPaddingFromTarget, ToolTipLayout, Message,
                    AnimController),
             method(HandleShowFinished, HandleCloseFinished))

private:
    void LimitWidth(float units);
    const engine::Camera* Eye() const { return DisplayCanvas ? DisplayCanvas->WorldCamera().Get() : nullptr; }
    float UnitsToPixels() const { return DisplayCanvas ? DisplayCanvas->ScaleFactor() : 1; }

    engine::Ref<engine::RectTransform> OriginPointer, ContentRoot;
    engine::Ref<engine::LayoutElement> ToolTipLayout;
    engine::Ref<engine::Text> Message;
    engine::Ref<engine::Animator> AnimController;

    ScreenCorners ScreenBoundCorners{};
    engine::Ref<engine::Canvas> DisplayCanvas;
};

}  // namespace game
