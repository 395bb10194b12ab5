#include "map/land/map_canvas.h"

#include "map/land/land.h"

namespace game {

REGISTER(MapCanvas)

void MapCanvas::Awake() {
    group_ = Get<engine::CanvasGroup>();
    const engine::Object* camera = engine::Object::FindWithTag(eye);
    if (camera) Get<engine::Canvas>()->SetWorldCamera(camera->Get<engine::Camera>());
}

void MapCanvas::LateUpdate() {
    const engine::Vec3 place = GetObject()->Position();
    auto* canvas = Get<engine::Canvas>();
    if (const int order = MapLens::OrderAt(place) + above; order != canvas->SortingOrder()) canvas->SetSortingOrder(order);
    if (group_) group_->SetAlpha(Land::SightOf(place));
}

}  // namespace game
