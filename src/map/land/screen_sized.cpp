/*
 * Scales its object each frame by the picture's unit over the parent's unit on screen: 2 / 0.5
 * gives 4.
 */
#include "map/land/screen_sized.h"

#include "engine/ui/rect_transform.h"
#include "map/land/map_lens.h"

namespace game {

REGISTER(ScreenSized)

void ScreenSized::LateUpdate() {
    const auto* ground = engine::RectTransform::Of(GetObject()->Parent());
    const float unit = ground ? ground->OnScreen().right.x : 0;
    // Without a usable unit there is nothing to divide by, so the last scale stays.
    if (unit > 0) {
        const float scale = MapLens::Picture().right.x / unit;
        GetObject()->SetLocalScale({scale, scale, 1});
    }
}

}  // namespace game
