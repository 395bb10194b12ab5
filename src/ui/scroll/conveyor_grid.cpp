/*
 * Shows a long list through a small pool of cells that are reused during scrolling. Initialise()
 * records the scene's padding and the item size, RefreshContent() sizes the content and the pool,
 * and ShowFrom() moves the window: it lets the leading padding stand in for the skipped rows,
 * rotates the children and refills cells whose item has changed. cells_ and shown_ run in parallel
 * and must always have the same length. Refreshing and scrolling do nothing before Initialise().
 */
#include "ui/scroll/conveyor_grid.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number.h"
#include "engine/core/clock.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "ui/scroll/anchored_scroll_rect.h"
#include "ui/scroll/grid_cell_auto_size.h"

using engine::Along;
using engine::Axis;
using engine::Object;
using engine::Vec2;
using engine::Vec3;

namespace game {

REGISTER(ConveyorItem, ConveyorGrid)

void ConveyorItem::Populate(int index) {
    SetIndex(index);
    if (IndexLabel) IndexLabel->SetContent(std::to_string(index));
}

// ---- Called by screens ----

void ConveyorGrid::Initialise(int totalItems) {
    // May change the cell size, so it has to come before ItemSize is computed. -1 keeps the number
    // of cells per line.
    if (GridCellAutoSizer) GridCellAutoSizer->SetSize(-1);
    if (totalItems != 0) TotalItems = totalItems;
    // After scrolling, the padding is no longer the one from the scene.
    if (initialised_)
        SetPadding(InitialPadding);
    else
        InitialPadding = Padding();
    ItemSize = CellSize() + Spacing();
    BufferCount = std::max(BufferCount, 0);
    std::ranges::fill(shown_, -1);
    initialised_ = true;
    RefreshContent();
}

void ConveyorGrid::RefreshContent() {
    if (!initialised_) return;
    const bool is_resized = SizePool(), all_fit = int(cells_.size()) == TotalItems;
    // An item's cell depends on the size of the pool: item 7 is in cell 1 of 6, but in cell 0 of
    // 7. After a resize, no cell can be assumed to show the right item.
    if (is_resized || all_fit) std::ranges::fill(shown_, -1);
    // Cells that keep their item only refresh it. Those marked -1 are filled by ShowFrom().
    for (size_t i = 0; i < cells_.size(); ++i)
        if (shown_[i] >= 0) cells_[i]->Refresh();
    ShowFrom(TargetRow());
    if (auto* anchored = dynamic_cast<AnchoredScrollRect*>(ParentScrollView.Get())) anchored->CalculateContentBounds();
}

void ConveyorGrid::ResetConveyor() {
    if (!initialised_) return;
    std::ranges::fill(shown_, -1);
    RefreshContent();
    // The new size must be laid out before the normalized position is set, as that position is
    // relative to the size.
    engine::Layout::RebuildNow(GetRect());
    if (ParentScrollView) {
        Vec2 position = ParentScrollView->NormalizedPosition();
        // The start of the list is 1 on the vertical axis, which counts from the bottom, and 0 on
        // the horizontal one.
        Along(position, ScrollAxis()) = ScrollAxis() == Axis::Vertical ? 1 : 0;
        ParentScrollView->SetNormalizedPosition(position);
    }
    ShowFrom(0);
}

void ConveyorGrid::ClearConveyor() {
    // Both lists are emptied together to stay parallel. The grid remains initialised, so
    // RefreshContent() can build a new pool.
    GetObject()->DestroyChildren();
    cells_.clear();
    shown_.clear();
}

// ---- The pool of cells ----

Axis ConveyorGrid::ScrollAxis() const {
    return ParentScrollView && !ParentScrollView->Vertical() ? Axis::Horizontal : Axis::Vertical;
}

Vec3 ConveyorGrid::ViewportRelativePosition() const {
    const engine::RectTransform *rect = GetRect(), *parent = rect->Parent();
    return rect->AnchoredPosition3D() + (parent ? parent->AnchoredPosition3D() : Vec3{});
}

bool ConveyorGrid::SizePool() {
    const Axis axis = ScrollAxis();
    const float item = std::max(Along(ItemSize, axis), 1.0f);
    // Rounds up, so that a partly filled last row counts: 10 items at 3 per row make 4 rows.
    const int rows = (TotalItems + ConstraintCount() - 1) / ConstraintCount();
    const float view = ViewportTransform ? Along(ViewportTransform->Size(), axis) : 0;
    const int rows_in_view = engine::ToInt(std::ceil(view / item));

    Vec2 size = GetRect()->SizeDelta();
    // The content is as long as if each row had cells, which keeps the scroll range right.
    // InitialPadding is used because the current padding also contains the skipped rows.
    Along(size, axis) = item * float(rows) + (axis == Axis::Vertical ? InitialPadding.top + InitialPadding.bottom
                                                                     : InitialPadding.left + InitialPadding.right);
    GetRect()->SetSizeDelta(size);

    // With 60 items at 3 per row and 5 rows in view, the first row goes up to 20 - 5 = 15. One
    // buffer row makes 6 rows, or 18 cells. A list that fits gets no buffer.
    MaxConstraintIndex = std::max(rows - rows_in_view, 0);
    const int rows_needed = rows_in_view + (MaxConstraintIndex > 0 ? BufferCount : 0);
    const auto needed = size_t(std::clamp(rows_needed * ConstraintCount(), 0, TotalItems));

    const size_t before = cells_.size();
    // Scrolling has rotated the cells. Put them back in order, so that new cells come after the last one.
    if (before < needed)
        for (const auto& cell : cells_) cell->GetObject()->SetSiblingIndex(int(GetObject()->Children().size()));
    while (cells_.size() < needed) {
        ConveyorListItem* cell = engine::Copy(ListItemPrefab, GetObject());
        // Without this exit, a copy that fails would keep the loop running forever.
        if (!cell) break;
        cells_.emplace_back(cell);
    }
    while (cells_.size() > needed) {
        if (cells_.back()) cells_.back()->GetObject()->Destroy();
        cells_.pop_back();
    }
    shown_.resize(cells_.size(), -1);
    return cells_.size() != before;
}

// ---- The items in the cells ----

int ConveyorGrid::TargetRow() const {
    const Vec3 place = ViewportRelativePosition();
    // Content that is pulled past either end gives a row outside the range, which the clamp
    // corrects. At y 250 with items of 120, the row is 2.
    if (ScrollAxis() == Axis::Vertical)
        return std::clamp(engine::FloorToInt(place.y / ItemSize.y), 0, MaxConstraintIndex);
    // Cells can't be reused in a horizontal grid with several rows: its items would have to be ordered column by
    // column.
    return ConstraintCount() > 1 ? 0 : std::clamp(engine::FloorToInt(-place.x / ItemSize.x), 0, MaxConstraintIndex);
}

void ConveyorGrid::ScrollViewChanged(Vec2) {
    if (!initialised_) return;
    const int row = TargetRow();
    if (row != CurrentConstraintIndex) ShowFrom(row);
}

void ConveyorGrid::ShowFrom(int row) {
    const Axis axis = ScrollAxis();
    engine::Margins padding = InitialPadding;
    (axis == Axis::Vertical ? padding.top : padding.left) += float(row) * std::floor(Along(ItemSize, axis));
    SetPadding(padding);
    // Must be read before the index is overwritten. The direction lets a small step move only a
    // few children, instead of nearly the whole ring.
    const bool forward = row >= CurrentConstraintIndex;
    CurrentConstraintIndex = row;
    if (cells_.empty()) return;

    // The cells form a ring. Rotate it until the cell of the first shown item is the first child.
    const size_t size = cells_.size(), first = size_t(row) * size_t(ConstraintCount());
    const auto& children = GetObject()->Children();
    const Object* leading = cells_[first % size]->GetObject();
    // The count of turns ends the loop even if the leading cell is not among the children.
    for (size_t turns = 0; turns < size && children.front() != leading; ++turns) {
        if (forward)
            children.front()->SetSiblingIndex(int(children.size()));
        else
            children.back()->SetSiblingIndex(0);
    }
    // Going from row 0 to row 1 with 18 cells at 3 per row, items 3 to 17 stay in their cells, and
    // only cells 0 to 2 are filled again, with items 18 to 20.
    for (size_t i = first; i < first + size; ++i) Fill(i % size, int(i));
}

void ConveyorGrid::Fill(size_t cell, int index) {
    if (index >= TotalItems) index = -1;
    // An empty cell is not skipped, because a new one is marked -1 too and still has to be hidden.
    if (shown_[cell] == index && index >= 0) return;
    shown_[cell] = index;
    cells_[cell]->GetObject()->SetActive(index >= 0);
    if (index >= 0 && Populator) Populator->Populate(*cells_[cell], index);
}

void ConveyorGrid::OnEnable() {
    GridLayoutGroup::OnEnable();
    if (ParentScrollView) ParentScrollView->Changed.Add(this, &ConveyorGrid::ScrollViewChanged);
}

void ConveyorGrid::OnDisable() {
    GridLayoutGroup::OnDisable();
    if (ParentScrollView) ParentScrollView->Changed.Remove(this, &ConveyorGrid::ScrollViewChanged);
}

// ---- Bringing an item into view ----

engine::Routine ConveyorGrid::BringRectIntoView(engine::Ref<engine::RectTransform> toBringIntoView) {
    if (!toBringIntoView || !ViewportTransform) co_return;
    const auto target = toBringIntoView->WorldCorners(), view = ViewportTransform->WorldCorners();
    const Vec3 from = GetObject()->Position();
    Vec3 to = from;
    if (ScrollAxis() == Axis::Vertical) {
        // Moves the grid just far enough: a target whose lower edge is 60 below the view goes up
        // by 60. If it sticks out at both ends, its lower edge is aligned.
        if (target[0].y < view[0].y)
            to.y += view[0].y - target[0].y;
        else if (target[1].y > view[1].y)
            to.y -= target[1].y - view[1].y;
    } else {
        if (target[0].x < view[0].x)
            to.x += view[0].x - target[0].x;
        else if (target[3].x > view[3].x)
            to.x -= target[3].x - view[3].x;
    }
    if (to == from) co_return;
    for (float way = 0; way < 1; way += engine::Clock::Delta() / RectAlignmentTime) {
        GetObject()->SetPosition(engine::Lerp(from, to, way));
        co_await engine::NextFrame();
    }
    // The loop ends without having placed the grid at the full distance, so the exact target is
    // set here.
    GetObject()->SetPosition(to);
}

}  // namespace game
