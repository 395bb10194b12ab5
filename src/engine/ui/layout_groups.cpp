/*
 * Measures and places the children of rows, columns and grids. For each axis, a layout pass first
 * calls Measure(), which turns the wishes of the children into the wish of the group, and later
 * ArrangeChildren(), which divides the size that the group really got. Both start from Children(),
 * which fills one list shared by all groups. Begin() turns padding and alignment into a starting
 * place, and Put() writes the result into the child's rectangle.
 */
#include "engine/ui/layout_groups.h"

#include <algorithm>

namespace engine {

// The returned list is overwritten by the next call for any group, so nothing that runs while a
// caller loops over it may call Children() again.
std::vector<RectTransform*>& LayoutGroup::Children() const {
    static std::vector<RectTransform*> children;  // shared by all groups: layout never uses two at once
    children.clear();
    for (const Object* object : GetObject()->Children()) {
        if (!object->ActiveInHierarchy()) continue;
        RectTransform* child = RectTransform::Of(object);
        if (!child) continue;
        // One component that ignores layout is enough to leave the child out. That also holds for
        // a nested row or column without active children, which then costs no spacing either.
        if (std::ranges::none_of(child->GetParts().all, &UiComponent::IgnoresLayout)) children.push_back(child);
    }
    return children;
}

float LayoutGroup::PaddingAlong(Axis axis) const {
    return axis == Axis::Horizontal ? padding_.left + padding_.right : padding_.top + padding_.bottom;
}

float LayoutGroup::Begin(Axis axis, float total) const {
    // Becomes negative if the children need more than there is; centred children then stick out
    // equally on both sides.
    const float spare = Along(GetRect()->Size(), axis) - PaddingAlong(axis) - total;
    // Align counts row by row, so the remainder is the column and the quotient the row, each 0 to
    // 2. MiddleCenter is 4, which gives 1 and 1, or half the spare room. With a width of 300,
    // padding of 10 on both sides and a total of 100, children begin at 10 + 180 / 2 = 100. The
    // order of Align must stay as it is for this.
    const int place = axis == Axis::Horizontal ? int(alignment_) % 3 : int(alignment_) / 3;
    return (axis == Axis::Horizontal ? padding_.left : padding_.top) + spare * float(place) / 2;
}

void LayoutGroup::Put(RectTransform& child, Axis axis, float from_edge, float size) {
    const bool is_horizontal = axis == Axis::Horizontal;
    Vec2 min = child.AnchorMin(), max = child.AnchorMax(), delta = child.SizeDelta(),
         position = child.AnchoredPosition();
    // Vertical positions grow upwards, so the upper edge is anchor 1 and places below it are
    // negative.
    const float edge = is_horizontal ? 0.0f : 1.0f, pivot = Along(child.Pivot(), axis);
    // Both anchors at one point make the size delta the actual size. The values of the other axis
    // are written back as they were read.
    Along(min, axis) = Along(max, axis) = edge;
    Along(delta, axis) = size;
    // The position is that of the pivot. For a child 20 from the upper edge, 40 high and with its
    // pivot at 0.5, it is -20 - 40 * 0.5 = -40.
    Along(position, axis) = is_horizontal ? from_edge + size * pivot : -from_edge - size * (1 - pivot);
    if (min != child.AnchorMin() || max != child.AnchorMax()) child.SetAnchors(min, max);
    child.SetSizeDelta(delta);
    if (position != child.AnchoredPosition()) child.SetAnchoredPosition(position);
}

// ---- LinearLayoutGroup ----

LayoutSize LinearLayoutGroup::WantedChildSize(const RectTransform& child, Axis axis) const {
    const bool expands = expands_[int(axis)];
    LayoutSize wants = Layout::WantedSize(&child, axis);
    // A child without any wish keeps its present size. If the group expands it, it starts from 0
    // instead, and in line its size comes only from its share of the extra room.
    if (!Layout::HasWantedSize(&child, axis) && !expands) wants.min = wants.preferred = Along(child.Size(), axis);
    if (expands) wants.flexible = std::max(wants.flexible, 1.0f);
    return wants;
}

// Along the group's direction the wishes add up; across it, the largest counts. Children of 50 and
// 80 want 130 in line, but 80 across.
LayoutSize LinearLayoutGroup::Measure(Axis axis) {
    LayoutSize total{0, 0, 0};
    const std::vector<RectTransform*>& children = Children();
    for (const RectTransform* child : children) {
        const LayoutSize wants = WantedChildSize(*child, axis);
        if (axis == along_) {
            total = {total.min + wants.min, total.preferred + wants.preferred, total.flexible + wants.flexible};
        } else {
            total = {std::max(total.min, wants.min), std::max(total.preferred, wants.preferred),
                     std::max(total.flexible, wants.flexible)};
        }
    }
    // The size is unsigned, so an empty list has to be caught before 1 is subtracted. Three
    // children with a spacing of 10 have gaps of 20.
    const float gaps = axis == along_ && !children.empty() ? spacing_ * float(children.size() - 1) : 0;
    return {total.min + gaps + PaddingAlong(axis), total.preferred + gaps + PaddingAlong(axis), total.flexible};
}

// Also true if there are no children at all.
bool LinearLayoutGroup::IgnoresLayout() const {
    return std::ranges::none_of(GetObject()->Children(), &Object::ActiveSelf);
}

void LinearLayoutGroup::ArrangeChildren(Axis axis) {
    if (axis == along_)
        ArrangeInLine(axis);
    else
        ArrangeAcross(axis);
}

void LinearLayoutGroup::ArrangeAcross(Axis axis) {
    const float room = Along(GetRect()->Size(), axis) - PaddingAlong(axis);
    for (RectTransform* child : Children()) {
        const LayoutSize wants = WantedChildSize(*child, axis);
        // The upper limit is never below the minimum, as std::clamp requires. With a minimum of 50
        // and a preferred size of 120, a room of 200 gives 120, or 200 if the child is flexible; a
        // room of 30 gives 50.
        const float size =
            std::clamp(room, wants.min, std::max(wants.min, wants.flexible > 0 ? room : wants.preferred));
        Put(*child, axis, Begin(axis, size), size);
    }
}

// Works in two rounds over the children: the totals decide `share` and `extra`, which then apply
// to each child alike. Two children with minimum 50 and preferred 100 in a room of 150 have a
// share of 0.5 and get 75 each. In a room of 300, if one of them has flexible 1 and the other 0,
// they get 200 and 100.
void LinearLayoutGroup::ArrangeInLine(Axis axis) {
    const std::vector<RectTransform*>& children = Children();
    if (children.empty()) return;
    LayoutSize total{0, 0, 0};
    for (const RectTransform* child : children) {
        const LayoutSize wants = WantedChildSize(*child, axis);
        total = {total.min + wants.min, total.preferred + wants.preferred, total.flexible + wants.flexible};
    }
    const float gaps = spacing_ * float(children.size() - 1);
    const float room = Along(GetRect()->Size(), axis) - PaddingAlong(axis) - gaps;
    // Too little room: all children shrink evenly, down to their minimum. Too much: the flexible ones share the rest.
    const float share = total.preferred > total.min ? Clamp01((room - total.min) / (total.preferred - total.min)) : 1;
    const float extra = total.flexible > 0 ? std::max(room - total.preferred, 0.0f) / total.flexible : 0;
    // Flexible children use up the whole room, so the line starts at the padding whatever the
    // alignment. Otherwise the line is aligned by the size it really takes.
    float place = extra > 0 ? Begin(axis, room + gaps) : Begin(axis, Lerp(total.min, total.preferred, share) + gaps);
    for (RectTransform* child : children) {
        const LayoutSize wants = WantedChildSize(*child, axis);
        const float size = Lerp(wants.min, wants.preferred, share) + extra * wants.flexible;
        Put(*child, axis, place, size);
        place += size + spacing_;
    }
}

// ---- GridLayoutGroup ----

float GridLayoutGroup::Span(Axis axis, int cells) const {
    // Without this, no cells would count as minus one spacing. Three cells of 100 with a spacing
    // of 10 take 320, plus padding.
    if (cells <= 0) return PaddingAlong(axis);
    return float(cells) * (Along(cell_size_, axis) + Along(spacing_, axis)) - Along(spacing_, axis) +
           PaddingAlong(axis);
}

// Returns at least 1, as callers divide by the result.
int GridLayoutGroup::Columns(int children) const {
    if (constraint_ == Limit::Columns) return constraint_count_;
    // Rounds up: 7 children in 3 rows need 3 columns. Since cells are filled row by row, fewer
    // rows may result: 5 children with a limit of 4 rows get 2 columns and so 3 rows.
    if (constraint_ == Limit::Rows) return std::max((children + constraint_count_ - 1) / constraint_count_, 1);
    // The last cell needs no spacing after it, so one is added to the room: a width of 320 holds
    // (320 + 10) / 110 = 3 cells of 100. The small addition below keeps rounding errors from
    // costing a column.
    const float room = GetRect()->Size().x - PaddingAlong(Axis::Horizontal) + spacing_.x;
    return std::max(int((room + 0.001f) / std::max(cell_size_.x + spacing_.x, 1.0f)), 1);
}

LayoutSize GridLayoutGroup::Measure(Axis axis) {
    const int children = int(Children().size());
    if (axis == Axis::Vertical) {
        // Without a constraint this depends on the current width, so the width has to be arranged
        // before the height is measured.
        const int columns = Columns(children);
        const float height = Span(axis, (children + columns - 1) / columns);
        return {height, height, -1};
    }
    if (constraint_ != Limit::None) {
        const float width = Span(axis, Columns(children));
        return {width, width, -1};
    }
    // At least one column, and preferably about as many columns as rows: 10 children prefer 4
    // columns.
    return {Span(axis, 1), Span(axis, int(std::ceil(std::sqrt(float(children))))), -1};
}

void GridLayoutGroup::ArrangeChildren(Axis axis) {
    const std::vector<RectTransform*>& children = Children();
    const int count = int(children.size()), columns = Columns(count);
    const float step = Along(cell_size_, axis) + Along(spacing_, axis);
    // Begin() takes the padding into account itself, so it is subtracted from the span here.
    const auto begin = [&](int cells) { return Begin(axis, Span(axis, cells) - PaddingAlong(axis)); };
    for (int i = 0; i < count; ++i) {
        const int column = i % columns, row = i / columns;
        // A last row with fewer cells is aligned on its own: in a centred grid it is centred.
        const float place = axis == Axis::Horizontal
                                ? begin(std::min(columns, count - row * columns)) + step * float(column)
                                : begin((count + columns - 1) / columns) + step * float(row);
        Put(*children[size_t(i)], axis, place, Along(cell_size_, axis));
    }
}

}  // namespace engine
