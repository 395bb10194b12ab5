/*
 * Finds the elements under a point by walking each canvas's tree against the drawing order, from
 * the last canvas to the first. On the way down, a visit passes on the object's placement and
 * whether the groups above let it take taps. A mask or a canvas without hit testing cuts off its
 * whole branch. The same walk serves both queries: one gathers all hits, the other stops at the
 * first.
 */
#include "engine/ui/hit_test.h"

#include <algorithm>
#include <ranges>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

// Searches in reverse drawing order, so that the topmost element is found first.
struct Search {
    Vec2 point;
    const Canvas* canvas;
    bool only_top;
    std::vector<Object*> found;

    void Visit(Object& object, const Affine& place, bool takes_taps) {
        bool touches = false;
        if (const RectTransform* rect = RectTransform::Of(&object)) {
            const RectTransform::Parts& parts = rect->GetParts();
            // The comparison with canvas lets a search start at a canvas that is drawn alone,
            // while one met further down is skipped.
            if (parts.canvas && parts.canvas != canvas && parts.canvas->IsDrawnAlone()) return;
            if (parts.canvas && !parts.canvas->HitTesting()) return;
            // A group that doesn't block taps turns them off below it, but the walk goes on: a
            // deeper group that ignores its parents can turn them on again.
            if (parts.group && parts.group->Enabled())
                takes_taps = parts.group->BlocksTaps() && (takes_taps || parts.group->IgnoresParents());
            if (parts.mask && parts.mask->Enabled() && !rect->Area().Contains(place.Inverse() * point)) return;
            touches = parts.graphic && takes_taps && Touches(*parts.graphic, rect->Area(), place);
        }
        // Children go before their parent, and the last child first, since later ones are drawn on
        // top. The parent is added after them.
        for (Object* child : object.Children() | std::views::reverse) {
            if (child->ActiveInHierarchy()) Visit(*child, place * Affine(child->LocalMatrix()), takes_taps);
            if (only_top && !found.empty()) return;
        }
        if (touches) found.push_back(&object);
    }

    bool Touches(const Graphic& graphic, Rect area, const Affine& place) const {
        if (!graphic.IsActiveAndEnabled() || !graphic.TakesTaps()) return false;
        // An element that is squeezed to a line has no inverse.
        if (place.right.x * place.up.y == place.right.y * place.up.x) return false;
        const Vec2 local = place.Inverse() * point;
        return area.Contains(local) && graphic.IsSolidAt(local);
    }
};

// A search may start at a canvas deep in the tree, where Visit() doesn't see the groups above.
// This climbs from the nearest one and gives the answer that Visit() would have carried down, so
// keep the rules of both alike.
bool GroupsAboveTakeTaps(const Object* object) {
    for (object = object->Parent(); object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        if (!group->BlocksTaps()) return false;
        if (group->IgnoresParents()) break;
    }
    return true;
}

std::vector<Object*> ElementsOf(const Canvas& canvas, Vec2 screen_point, bool only_top = false) {
    Object* object = canvas.GetObject();
    Search search{screen_point, &canvas, only_top, {}};
    search.Visit(*object, canvas.OnScreen(), GroupsAboveTakeTaps(object));
    return std::move(search.found);
}

}  // namespace

std::vector<Object*> ElementsAt(Vec2 screen_point) {
    std::vector<Object*> all;
    for (const Canvas* canvas : Canvas::InOrder() | std::views::reverse)
        std::ranges::copy(ElementsOf(*canvas, screen_point), std::back_inserter(all));
    return all;
}

Object* TopElementAt(Vec2 screen_point) {
    // A lower canvas is searched only if those above it have no hit.
    for (const Canvas* canvas : Canvas::InOrder() | std::views::reverse)
        if (const auto found = ElementsOf(*canvas, screen_point, true); !found.empty()) return found.front();
    return nullptr;
}

}  // namespace engine
