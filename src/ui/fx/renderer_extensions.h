#pragma once
// Whether a rectangle can be seen on the screen. Long lists fill only the rows in sight. Only corners count: one that
// is larger than the screen may have none on it.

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
