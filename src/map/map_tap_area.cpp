/*
 * Decides which object on the map gets a tap. Enabled areas enter themselves in a shared list;
 * At() projects each one through the current lens, drops those that are out of sight, and picks
 * one by layer and depth.
 */
#include "map/map_tap_area.h"

#include "engine/ui/rect_transform.h"
#include "map/land/land.h"
#include "map/land/map_lens.h"

namespace game {

REGISTER(MapTapArea)

namespace {

constexpr float kLeastVisibility = 0.1f;  // an object that is less visible than this can't be tapped

std::vector<MapTapArea*>& Active() {
    // Never deleted, so areas that are disabled while the program exits still find the list.
    static auto* active = new std::vector<MapTapArea*>;
    return *active;
}

}  // namespace

void MapTapArea::OnEnable() {
    Active().push_back(this);
}
void MapTapArea::OnDisable() {
    std::erase(Active(), this);
}

// The edges count as inside: with a size of 200 by 140 and no offset, x may reach 100 and y 70
// either way.
bool MapTapArea::Contains(engine::Vec2 screen_point, engine::Vec2 from_object) const {
    const auto* rect = fits_rect ? engine::RectTransform::Of(GetObject()) : nullptr;
    if (rect) return rect->Area().Contains(rect->LocalPoint(screen_point));
    const engine::Vec2 from = from_object - offset;
    return std::abs(from.x) <= size.x / 2 && std::abs(from.y) <= size.y / 2;
}

engine::Object* MapTapArea::At(engine::Vec2 screen_point) {
    const MapLens* lens = MapLens::Now();
    if (!lens) return nullptr;
    const engine::Vec2 point = MapLens::Picture().Inverse() * screen_point;
    const MapTapArea* seen = nullptr;
    float depth = MapLens::kFarthest;
    for (const MapTapArea* area : Active()) {
        const engine::Vec3 place = area->GetObject()->Position();
        if (lens->ToScreen(place).z < 0) continue;  // behind the camera
        if (Land::VisibilityAt(place) < kLeastVisibility) continue;
        const MapLens::Spot spot = lens->See(place);
        if (!area->Contains(screen_point, (point - spot.at) / spot.scale)) continue;
        const bool is_alike = !seen || seen->is_on_top == area->is_on_top;
        // Within a layer the nearer area wins, and at equal depth the one enabled earlier. Between
        // layers depth is ignored: the area on top replaces the other or stays.
        if (is_alike ? spot.depth >= depth : seen->is_on_top) continue;
        seen = area;
        depth = spot.depth;
    }
    return seen ? seen->GetObject() : nullptr;
}

}  // namespace game
