/*
 * Counts the corners of a rectangle that land on the screen after projection by the camera.
 */
#include "ui/fx/renderer_extensions.h"

#include <algorithm>

#include "engine/platform/device.h"

namespace game {

int RendererExtensions::CountCornersVisibleFrom(const engine::RectTransform& rectTransform,
                                                const engine::Camera* camera) {
    const engine::Vec2 size = engine::Device().screen_size;
    const engine::Rect screen{0, 0, size.x, size.y};
    return int(std::ranges::count_if(rectTransform.WorldCorners(), [&](engine::Vec3 corner) {
        const engine::Vec3 point = engine::WorldToScreen(camera, corner);
        // On a screen 1920 wide, a corner at x = 2000 doesn't count.
        return screen.Contains({point.x, point.y});
    }));
}

}  // namespace game
