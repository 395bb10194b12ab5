#include "engine/ui/hit_test.h"

#include <algorithm>
#include <ranges>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

struct Search {
    Vec2 point;
    const Canvas* canvas;
    std::vector<Object*> found;  // in drawing order

    void Visit(Object& object, const Matrix& parent, bool takes_taps) {
        if (!object.ActiveInHierarchy()) return;
        const Matrix world = parent * object.LocalMatrix();
        if (const RectTransform* rect = RectTransform::Of(&object)) {
            const RectTransform::Parts& parts = rect->GetParts();
            if (parts.canvas && parts.canvas != canvas && parts.canvas->IsDrawnAlone()) return;
            if (parts.canvas && !parts.canvas->HitTesting()) return;
            if (parts.group && parts.group->Enabled())
                takes_taps = parts.group->BlocksTaps() && (takes_taps || parts.group->IgnoresParents());
            if (parts.mask && parts.mask->Enabled() && !rect->Area().Contains(Inside(world))) return;
            if (parts.graphic && takes_taps && Touches(*parts.graphic, rect->Area(), Inside(world)))
                found.push_back(&object);
        }
        for (Object* child : object.Children()) Visit(*child, world, takes_taps);
    }

    static bool Touches(const Graphic& graphic, Rect area, Vec2 local) {
        return graphic.IsActiveAndEnabled() && graphic.TakesTaps() && area.Contains(local) && graphic.IsSolidAt(local);
    }

    // The point as the object sees it.
    Vec2 Inside(const Matrix& world) const {
        const Vec2 right = world.right.XY(), up = world.up.XY(), from = point - world.origin.XY();
        const float area = right.x * up.y - right.y * up.x;
        if (area == 0) return {INFINITY, INFINITY};
        return {(from.x * up.y - from.y * up.x) / area, (from.y * right.x - from.x * right.y) / area};
    }
};

bool GroupsAboveTakeTaps(const Object* object) {
    for (object = object->Parent(); object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        if (!group->BlocksTaps()) return false;
        if (group->IgnoresParents()) break;
    }
    return true;
}

}  // namespace

std::vector<Object*> ElementsAt(Vec2 screen_point) {
    std::vector<Object*> all;
    for (const Canvas* canvas : Canvas::InOrder() | std::views::reverse) {
        Object* object = canvas->GetObject();
        Search search{screen_point, canvas, {}};
        search.Visit(*object, object->Parent() ? object->Parent()->WorldMatrix() : Matrix(),
                     GroupsAboveTakeTaps(object));
        std::ranges::copy(search.found | std::views::reverse, std::back_inserter(all));
    }
    return all;
}

Object* TopElementAt(Vec2 screen_point) {
    const std::vector<Object*> all = ElementsAt(screen_point);
    return all.empty() ? nullptr : all.front();
}

}  // namespace engine
