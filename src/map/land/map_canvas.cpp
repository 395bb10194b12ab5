#include "map/land/map_canvas.h"

#include "map/land/land.h"

namespace game {

REGISTER(MapCanvas)

void MapCanvas::Awake() {
    group_ = Get<engine::CanvasGroup>();
    const engine::Object* camera = engine::Object::FindWithTag(eye);
    if (!camera) return;
    camera_ = camera->Get<engine::Camera>();
    Get<engine::Canvas>()->SetWorldCamera(camera_);
}

void MapCanvas::LateUpdate() {
    const engine::Vec3 place = GetObject()->Position();
    auto* canvas = Get<engine::Canvas>();
    if (const int order = MapLens::OrderAt(place) + above; order != canvas->SortingOrder())
        canvas->SetSortingOrder(order);
    // Behind the camera, the size on the screen would be arbitrary, so the canvas is hidden.
    const bool is_behind = camera_ && camera_->WorldToScreen(place).z < 0;
    if (group_) group_->SetAlpha(is_behind ? 0 : Land::VisibilityAt(place));
}

}  // namespace game
