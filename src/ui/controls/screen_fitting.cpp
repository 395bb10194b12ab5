/*
 * Adapts the interface to the device's screen in three independent ways: anchors and scale for the
 * safe area, a new width for one element, and the canvas's choice between fitting height and
 * width. Only the element's width follows later changes of the screen size by itself.
 */
#include "ui/controls/screen_fitting.h"

#include <algorithm>

#include "engine/platform/device.h"

using engine::Vec2;

namespace game {

REGISTER(SafeZoneRectScaler, ScreenBoundsScaler, CanvasScalerEx)

namespace {

constexpr Vec2 kUsualScreen{1080, 1920};
constexpr float kUsualAspect = 0.5625f;
constexpr float kTabletAspect = 0.67f;

}  // namespace

engine::Rect SafeZoneRectScaler::GetSafeAreaRect() {
    return engine::Device().safe_area;
}

void SafeZoneRectScaler::ManualStart() {
    if (!SafeRect) return;
    SetSafeArea(GetSafeAreaRect());
    if (ApplyAspectScalingFactor) SetAspectScale(engine::Device().screen_size.x, engine::Device().screen_size.y);
}

void SafeZoneRectScaler::SetSafeArea(engine::Rect safeArea) {
    const Vec2 screen = engine::Device().screen_size;
    if (!SafeRect || screen.x <= 0 || screen.y <= 0) return;
    // Anchors are fractions of the screen: a safe area that begins 100 pixels up on a screen 2000
    // high gives 0.05.
    SafeRect->SetAnchors({safeArea.x / screen.x, safeArea.y / screen.y},
                         {safeArea.Right() / screen.x, safeArea.Top() / screen.y});
}

void SafeZoneRectScaler::SetAspectScale(float screenWidth, float screenHeight) {
    // Adding the usual size softens the effect: 1080 x 2400 gives 2160 / 4320 = 0.5, thus a scale
    // of about 0.89 instead of 0.8. Wider screens stay at 1.
    const float aspect = (screenWidth + kUsualScreen.x) / (screenHeight + kUsualScreen.y);
    const float scale = std::min(aspect, kUsualAspect) / kUsualAspect;
    if (SafeRect) SafeRect->GetObject()->SetLocalScale({scale, scale, scale});
}

void ScreenBoundsScaler::Awake() {
    if (!contentHolder) return;
    // Measured once, so that repeated rescaling starts from the original size and doesn't add up.
    initialWidth = contentHolder->Size().x;
    initialHeight = contentHolder->Size().y;
    initialAspect = initialHeight > 0 ? initialWidth / initialHeight : 1;
}

void ScreenBoundsScaler::Update() {
    if (engine::Device().screen_size != cachedScreen) RescaleObject();
}

void ScreenBoundsScaler::RescaleObject() {
    cachedScreen = engine::Device().screen_size;
    if (!contentHolder || cachedScreen.y <= 0 || initialAspect <= 0) return;
    contentHolder->SetSizeDelta({initialWidth * (cachedScreen.x / cachedScreen.y / initialAspect), initialHeight});
}

void CanvasScalerEx::Awake() {
    SetNewScaleFactor(engine::Device().screen_size.x / engine::Device().screen_size.y);
}

void CanvasScalerEx::SetNewScaleFactor(float aspectRatio) {
    auto* canvas = Get<engine::Canvas>();
    // 1080 x 1920 gives 0.5625 and fits the height; a 3:4 screen gives 0.75 and fits the width.
    if (canvas)
        canvas->SetScreenFit(aspectRatio < kTabletAspect ? engine::Canvas::Fit::Height : engine::Canvas::Fit::Width);
}

}  // namespace game
