#pragma once
// Tells whether a rectangle is visible on the screen. Only the corners are checked, so a rectangle that is larger than
// the screen and covers it counts as invisible.

#include "engine/ui/camera.h"
#include "engine/ui/rect_transform.h"

namespace game::RendererExtensions {

int CountCornersVisibleFrom(const engine::RectTransform& rectTransform, const engine::Camera* camera);
inline bool IsVisibleFrom(const engine::RectTransform& rectTransform, const engine::Camera* camera) {
    return CountCornersVisibleFrom(rectTransform, camera) > 0;
}
inline bool IsFullyVisibleFrom(const engine::RectTransform& rectTransform, const engine::Camera* camera) {
    return CountCornersVisibleFrom(rectTransform, camera) == 4;
}

}  // namespace game::RendererExtensions
