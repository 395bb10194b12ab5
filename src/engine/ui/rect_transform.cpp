/*
 * Turns anchors, pivot, anchored position and size delta into a rectangle and an object position.
 * Setters store their input and let Place() work out the result, which continues down through the
 * children as long as areas change. Layout marks travel the other way, from a changed rectangle up
 * to the topmost one, which is queued for the layout pass.
 */
#include "engine/ui/rect_transform.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_pass.h"

namespace engine {

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    anchor_min_ = min;
    anchor_max_ = max;
    Place();
}

void RectTransform::SetPivot(Vec2 pivot) {
    pivot_ = pivot;
    Place();
}

namespace {

struct DockPlace {
    Dock dock;
    Vec2 min, max, pivot;
};
constexpr DockPlace docks[] = {
    {Dock::Center, {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}},
    {Dock::Left, {0, 0.5f}, {0, 0.5f}, {0, 0.5f}},
    {Dock::Right, {1, 0.5f}, {1, 0.5f}, {1, 0.5f}},
    {Dock::Top, {0.5f, 1}, {0.5f, 1}, {0.5f, 1}},
    {Dock::Bottom, {0.5f, 0}, {0.5f, 0}, {0.5f, 0}},
    {Dock::TopLeft, {0, 1}, {0, 1}, {0, 1}},
    {Dock::TopRight, {1, 1}, {1, 1}, {1, 1}},
    {Dock::BottomLeft, {0, 0}, {0, 0}, {0, 0}},
    {Dock::BottomRight, {1, 0}, {1, 0}, {1, 0}},
    {Dock::Fill, {0, 0}, {1, 1}, {0.5f, 0.5f}},
    {Dock::TopEdge, {0, 1}, {1, 1}, {0.5f, 1}},
    {Dock::BottomEdge, {0, 0}, {1, 0}, {0.5f, 0}},
    {Dock::LeftEdge, {0, 0}, {0, 1}, {0, 0.5f}},
    {Dock::RightEdge, {1, 0}, {1, 1}, {1, 0.5f}},
};

}  // namespace

Dock RectTransform::Docked() const {
    for (const DockPlace& place : docks)
        if (place.min == anchor_min_ && place.max == anchor_max_ && place.pivot == pivot_) return place.dock;
    return Dock::Free;
}

void RectTransform::SetDocked(Dock dock) {
    for (const DockPlace& place : docks) {
        if (place.dock != dock) continue;
        // The pivot is stored directly, since SetAnchors() places the rectangle with it anyway. A
        // delta left on a stretched side would make it differ from the parent: 100 would mean 100
        // units longer.
        pivot_ = place.pivot;
        if (place.min.x != place.max.x) size_delta_.x = 0;
        if (place.min.y != place.max.y) size_delta_.y = 0;
        SetAnchors(place.min, place.max);
    }
}

Vec2 RectTransform::AnchoredPosition() const {
    // Includes what other code has added to the object's position since MoveTo(): with 10 anchored
    // and 110 written, an object now at 115 gives 15.
    return anchored_ + (GetObject()->LocalPosition().XY() - written_);
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    MoveTo(position);
}

Vec3 RectTransform::AnchoredPosition3D() const {
    const Vec2 position = AnchoredPosition();
    return {position.x, position.y, GetObject()->LocalPosition().z};
}

void RectTransform::SetAnchoredPosition3D(Vec3 position) {
    // Sets z first, because MoveTo() keeps the z it finds; it also replaces the zeros in x and y.
    GetObject()->SetLocalPosition({0, 0, position.z});
    MoveTo(position.XY());
}

void RectTransform::SetSizeDelta(Vec2 delta) {
    if (delta == size_delta_) return;
    size_delta_ = delta;
    Place();
}

Vec2 RectTransform::OffsetMin() const {
    return AnchoredPosition() - size_delta_ * pivot_;
}

Vec2 RectTransform::OffsetMax() const {
    return AnchoredPosition() + size_delta_ * (Vec2{1, 1} - pivot_);
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    // The size comes first, as the next line needs the new delta. Offsets of 10 and -10 with a
    // central pivot give a delta of -20 and a position of 10 - 10 = 0.
    SetSizeDelta(max - min);
    MoveTo(min + size_delta_ * pivot_);
}

void RectTransform::Fill() {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({0, 0}, {0, 0});
}

void RectTransform::SetSize(Axis axis, float size) {
    Vec2 delta = size_delta_;
    // The share from the anchors stays the same, so the delta takes up the whole difference: at a
    // size of 260 with a delta of -40, asking for 200 gives -100.
    Along(delta, axis) += size - Along(Size(), axis);
    SetSizeDelta(delta);
}

void RectTransform::SetSize(Vec2 size) {
    SetSizeDelta(size_delta_ + size - Size());
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Matrix world = GetObject()->WorldMatrix();
    return {world * Vec3(area_.x, area_.y), world * Vec3(area_.x, area_.Top()),
            world * Vec3(area_.Right(), area_.Top()), world * Vec3(area_.Right(), area_.y)};
}

Vec2 RectTransform::LocalPoint(Vec2 screen_point) const {
    return OnScreen().Inverse() * screen_point;
}

Affine RectTransform::OnScreen() const {
    Affine place;
    for (const Object* object = GetObject(); object; object = object->Parent()) {
        const auto* canvas = object->Get<Canvas>();
        // The root canvas supplies the rest of the way to the screen, so its own local matrix and
        // its parents are left out.
        if (canvas && canvas->Root() == canvas) return canvas->OnScreen() * place;
        place = Affine(object->LocalMatrix()) * place;
    }
    return place;
}

void RectTransform::MoveTo(Vec2 anchored) {
    anchored_ = anchored;
    written_ = reference_ + anchored;
    GetObject()->SetLocalPosition({written_.x, written_.y, GetObject()->LocalPosition().z});
}

void RectTransform::Place() {
    // Has to be read before MoveTo() overwrites the object's position, or movements by other code
    // would be lost.
    const Vec2 anchored = AnchoredPosition();
    const RectTransform* parent = Parent();
    // Without a parent rectangle, the anchors have no effect: the size is the delta, and the
    // reference point is (0, 0).
    const Rect around = parent ? parent->area_ : Rect();
    // For a parent from x = -200 to 200, anchors 0 and 1, a delta of -40 and a central pivot: low
    // is -200, between 400, the size 360, the reference 0, and the area begins at -180.
    const Vec2 low = Vec2{around.x, around.y} + around.Size() * anchor_min_;
    const Vec2 between = around.Size() * (anchor_max_ - anchor_min_);
    const Vec2 size = between + size_delta_;
    reference_ = low + between * pivot_;
    MoveTo(anchored);

    const Rect area{-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
    // Children depend on this area but not on the position, so they can be skipped if just the
    // position has changed.
    if (area == area_) return;
    // True for a narrower area as well.
    const bool wider = area.width != area_.width;
    area_ = area;
    for (const Object* child : GetObject()->Children())
        if (RectTransform* rect = Of(child)) rect->Place();
    LayoutPass::Resized(*this, wider);
}

void RectTransform::OnEnable() {
    // Set directly, because MarkForLayout() returns early on a rectangle that is already stale,
    // and the parents would not hear of this one.
    stale_ = true;
    MarkParents();
}

void RectTransform::OnDisable() {
    if (RectTransform* parent = Parent()) parent->MarkForLayout();
}

void RectTransform::OnParentChanged(Keep kept) {
    Canvas::HierarchyChanged();  // Canvas::IsDrawnAlone() may change for a canvas in this branch
    if (kept == Keep::World) {
        // The object keeps its place in the world, so the anchored position has to follow from that.
        const Vec2 here = GetObject()->LocalPosition().XY();
        // Place() updates the reference point but also moves the object, so its x and y are put
        // back afterwards. AnchoredPosition() then counts that as a movement by other code: with
        // the object at 80 and the new reference at 50, it returns 30.
        Place();
        const Vec3 moved = GetObject()->LocalPosition();
        GetObject()->SetLocalPosition({here.x, here.y, moved.z});
    } else {
        Place();
    }
    stale_ = true;
    MarkParents();
}

void RectTransform::MarkForLayout() {
    // Ends the way up at the first stale rectangle, whose parents were marked along with it.
    if (stale_) return;
    stale_ = true;
    measured_[0] = measured_[1] = false;
    MarkParents();
}

void RectTransform::MarkParents() {
    if (RectTransform* parent = Parent())
        parent->MarkForLayout();
    else
        LayoutPass::QueueRoot(*this);
}

const RectTransform::Parts& RectTransform::GetParts() const {
    // Components are only ever added at the end, and ids are never reused: count and last id tell whether any changed.
    const auto& components = GetObject()->Components();
    // The list has a last element, since this rectangle is itself one of the components.
    if (parts_count_ == components.size() && last_part_ == components.back()->Id()) return parts_;
    parts_count_ = components.size();
    last_part_ = components.back()->Id();
    parts_ = {};
    for (const auto& component : components) {
        auto* part = dynamic_cast<UiComponent*>(component.get());
        if (!part) continue;
        parts_.all.push_back(part);
        // If an object has several components of one kind, the last one is kept here and in the
        // fields below.
        if (auto* canvas = dynamic_cast<Canvas*>(part)) parts_.canvas = canvas;
        if (auto* group = dynamic_cast<CanvasGroup*>(part)) parts_.group = group;
        if (auto* mask = dynamic_cast<Mask*>(part)) parts_.mask = mask;
        if (auto* graphic = dynamic_cast<Graphic*>(part)) parts_.graphic = graphic;
    }
    return parts_;
}

}  // namespace engine
