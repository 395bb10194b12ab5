// Drawing of canvases.

#include <algorithm>

#include "engine/draw/painter.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

// An upright rectangle on the screen, in pixels: the part where something can be visible, or the place of a graphic.
// Graphics outside the visible part are skipped, such as rows that are scrolled away.
struct Window {
    Vec2 low, high;

    // Transforms all four corners, because a rotated rectangle can have any of them outermost. A 2
    // x 2 square around the origin, turned by 45 degrees, gives a window from about -1.41 to 1.41.
    static Window Around(const Rect& rect, const Affine& place) {
        const Vec2 first = place * Vec2{rect.x, rect.y};
        Window window{first, first};
        for (Vec2 corner : {Vec2{rect.x, rect.Top()}, Vec2{rect.Right(), rect.Top()}, Vec2{rect.Right(), rect.y}}) {
            const Vec2 point = place * corner;
            window.low = {std::min(window.low.x, point.x), std::min(window.low.y, point.y)};
            window.high = {std::max(window.high.x, point.x), std::max(window.high.y, point.y)};
        }
        return window;
    }
    // Without an overlap, low ends up above high on some axis. Shows can still compare such a
    // window: it then accepts only what spans the gap, give or take the overhang.
    Window Within(const Window& other) const {
        return {{std::max(low.x, other.low.x), std::max(low.y, other.low.y)},
                {std::min(high.x, other.high.x), std::min(high.y, other.high.y)}};
    }
    bool Shows(const Window& other) const {
        constexpr float overhang = 64;  // pixels; shadows and glows extend beyond their rectangle
        // With a window that starts at x = 0, a graphic that ends at -50 is still drawn, and one
        // that ends at -70 is skipped.
        return other.low.x < high.x + overhang && other.high.x > low.x - overhang && other.low.y < high.y + overhang &&
               other.high.y > low.y - overhang;
    }
};

void Push(Painter& painter, const Mask& mask, const Rect& area, const Affine& place) {
    painter.PushClip(area, place, {mask.round, mask.fade});
}

// Walks the hierarchy depth first and draws each object before its children, so children cover
// parents and later siblings cover earlier ones. Place, alpha and window go down as arguments, so
// what one branch changes doesn't reach its siblings.
struct Drawing {
    Painter& painter;
    const Canvas* canvas;
    const Canvas::DrawMore& more;

    void Visit(const Object& object, Affine place, float alpha, const Window& window) const {
        const RectTransform* rect = RectTransform::Of(&object);
        if (!rect) {
            alpha *= object.PoseAlpha();
            if (more) more(object, place, alpha);
            VisitChildren(object, place, alpha, window);
            return;
        }
        const RectTransform::Parts& parts = rect->GetParts();
        // Such a canvas is in InOrder itself and would otherwise be painted twice. The comparison
        // lets the canvas pass where this walk starts.
        if (parts.canvas && parts.canvas != canvas && parts.canvas->IsDrawnAlone()) return;
        if (parts.group && parts.group->Enabled())
            alpha = parts.group->IgnoresParents() ? parts.group->Alpha() : alpha * parts.group->Alpha();
        alpha *= object.PoseAlpha();
        constexpr float kMinVisibleAlpha = 0.5f / 255;
        // Skips the whole branch, including `more`, because an opacity under half a step of 255
        // rounds to nothing. This also hides groups further down that ignore their parents.
        if (alpha < kMinVisibleAlpha) return;

        const Rect area = rect->Area();
        if (rect->DrawnScale() != 1) {
            const Vec2 center = area.Center();
            // Scales around the center instead of the pivot; the factors apply from right to left.
            // With center (50, 20) and scale 0.9, the corner (0, 0) moves to (5, 2).
            place = place * Affine::Moved(center) * Affine::Scaled(rect->DrawnScale(), rect->DrawnScale()) *
                    Affine::Moved(-center);
        }
        // Only the object's own graphic is skipped outside the window. Its children are visited
        // anyway, as they may lie outside its rectangle.
        if (parts.graphic && parts.graphic->IsActiveAndEnabled() && window.Shows(Window::Around(area, place))) {
            const Color state = parts.graphic->StateColor();
            parts.graphic->Draw(painter, place, state.WithAlpha(state.a * alpha));
        }
        if (more) more(object, place, alpha);
        // Comes after the graphic, so the depth moves the mask and the children, but not the
        // object's own graphic.
        place = place * Affine::Moved({0, -rect->DrawnDepth()});
        const bool masked = parts.mask && parts.mask->Enabled();
        // The object's own graphic is already drawn, so the mask clips only what is below it. Each
        // push needs the pop after the children, or the clip would stay on for the siblings.
        if (masked) Push(painter, *parts.mask, area, place);
        const Window inside = masked ? window.Within(Window::Around(area, place)) : window;
        VisitChildren(object, place, alpha, inside);
        if (masked) painter.PopClip();
    }

    void VisitChildren(const Object& object, const Affine& place, float alpha, const Window& window) const {
        for (const Object* child : object.Children())
            if (child->ActiveInHierarchy()) Visit(*child, place * Affine(child->LocalMatrix()), alpha, window);
    }
};

// Leaves out the object itself. For a group that ignores its parents, the pose alpha of its object
// still counts before the loop ends, as in Visit.
float AlphaAbove(const Object* object) {
    float alpha = 1;
    for (object = object->Parent(); object; object = object->Parent()) {
        alpha *= object->PoseAlpha();
        const auto* group = object->Get<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        alpha *= group->Alpha();
        if (group->IgnoresParents()) break;
    }
    return alpha;
}

}  // namespace

float Canvas::AlphaOf(const Object* object) {
    const auto* own = object->Get<CanvasGroup>();
    const bool has_own = own && own->Enabled();
    const float above = has_own && own->IgnoresParents() ? 1 : AlphaAbove(object);
    return above * (has_own ? own->Alpha() : 1) * object->PoseAlpha();
}

void Canvas::Draw(Painter& painter, const DrawMore& more) const {
    const Object* object = GetObject();
    // Starts with AlphaAbove rather than AlphaOf, because Visit applies the canvas's own group and
    // pose alpha, which would otherwise count twice.
    Drawing{painter, this, more}.Visit(*object, OnScreen(), AlphaAbove(object), {{0, 0}, Device().screen_size});
}

Canvas::MaskScope::MaskScope(Painter& painter, const Object* object) : alpha(AlphaOf(object)), painter_(painter) {
    // Starts at the parent, because a mask doesn't clip the graphic of its own object.
    Enter(object->Parent());
}

Canvas::MaskScope::~MaskScope() {
    for (; clips_ > 0; --clips_) painter_.PopClip();
}

// Applies the masks from the canvas down to the object.
void Canvas::MaskScope::Enter(const Object* object) {
    if (!object) return;
    const auto* canvas = object->Get<Canvas>();
    // Going up before pushing applies the outermost mask first. The climb ends at a canvas that is
    // drawn alone, whose own mask still applies.
    if (!canvas || !canvas->IsDrawnAlone()) Enter(object->Parent());
    const auto* mask = object->Get<Mask>();
    const RectTransform* rect = RectTransform::Of(object);
    if (!mask || !mask->Enabled() || !rect) return;
    Push(painter_, *mask, rect->Area(), rect->OnScreen());
    // Counts only real pushes, so that the destructor pops exactly as many clips as this scope
    // added.
    ++clips_;
}

}  // namespace engine
