#pragma once
// Fits the interface to the screen: to the part of it that nothing covers, and to its shape.

#include "engine/base/math.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

class SafeZoneRectScaler final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> SafeRect;
    bool ApplyAspectScalingFactor = false;  // smaller where the screen is narrower than usual

    void ManualStart();  // once the content of a screen is there
    void SetSafeArea(engine::Rect safeArea);
    void SetAspectScale(float screenWidth, float screenHeight);
    static engine::Rect GetSafeAreaRect();

    void OnStart() override { ManualStart(); }

    DESCRIBE(SafeZoneRectScaler, base(engine::Component), fields(SafeRect, ApplyAspectScalingFactor),
             method(ManualStart))
};

// Makes something as wide as the screen's shape allows at its height.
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

// On a canvas: on a phone its height fits the screen exactly, on a tablet its width.
class CanvasScalerEx final : public engine::Component {
public:
    void SetNewScaleFactor(float aspectRatio);  // width by height

    void Awake() override;

    DESCRIBE(CanvasScalerEx, base(engine::Component))
};

}  // namespace game
