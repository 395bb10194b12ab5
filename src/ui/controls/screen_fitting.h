#pragma once
// Fits the user interface to the safe area and the aspect ratio of the screen.

#include "engine/base/math.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

class SafeZoneRectScaler final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> SafeRect;
    bool ApplyAspectScalingFactor = false;  // scales the content down if the screen is narrower than usual

    void ManualStart();  // must be called again when SafeRect has changed
    void SetSafeArea(engine::Rect safeArea);
    void SetAspectScale(float screenWidth, float screenHeight);
    static engine::Rect GetSafeAreaRect();

    void OnStart() override { ManualStart(); }

    DESCRIBE(SafeZoneRectScaler, base(engine::Component), fields(SafeRect, ApplyAspectScalingFactor),
             method(ManualStart))
};

// Gives an element the aspect ratio of the screen by changing its width.
class ScreenBoundsScaler final : public engine::Component {
public:
    void RescaleObject();

    void Awake() override;
    void OnStart() override { RescaleObject(); }
    void Update() override;

    DESCRIBE(ScreenBoundsScaler, base(engine::Component), fields(contentHolder))

private:
    engine::Ref<engine::RectTransform> contentHolder;
    float initialWidth = 0, initialHeight = 0, initialAspect = 1;
    engine::Vec2 cachedScreen;
};

// On a canvas: fits its height to the screen on phones, and its width on tablets.
class CanvasScalerEx final : public engine::Component {
public:
    void SetNewScaleFactor(float aspectRatio);  // width / height

    void Awake() override;

    DESCRIBE(CanvasScalerEx, base(engine::Component))
};

}  // namespace game
