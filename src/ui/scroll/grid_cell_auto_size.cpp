/*
 * Divides the room in a grid, less padding and spacing, by the number of cells per line to get the
 * cell size. The number is settled first, by the caller or by the screen's shape, because the gaps
 * and the division both depend on it.
 */
#include "ui/scroll/grid_cell_auto_size.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/platform/device.h"
#include "engine/ui/layout.h"

using engine::Vec2;

namespace game {

REGISTER(GridCellAutoSize)

void GridCellAutoSize::SetSize(int constraintCount) {
    if (!GridLayout) GridLayout = Get<engine::GridLayoutGroup>();
    if (!ContentRect) ContentRect = GetRect();
    // Brings the size of the rectangle up to date before it is measured.
    engine::Layout::RebuildNow(GetRect());
    if (!GridLayout) return;

    if (constraintCount >= 1) GridLayout->SetConstraintCount(constraintCount);
    if (CalculatConstraintCountBasedOnScreenSize) GridLayout->SetConstraintCount(CalculateGridConstraintCount());
    const auto count = float(GridLayout->ConstraintCount());
    const engine::Margins padding = GridLayout->Padding();
    // There is one gap fewer than cells: a width of 1000 with 20 padding on each side, spacing 10
    // and 3 cells leaves 940, so each cell gets 313.
    const Vec2 room = ContentRect->Size() - Vec2{padding.left + padding.right, padding.top + padding.bottom} -
                      GridLayout->Spacing() * (count - 1);

    const auto fit = [&](float along) {
        const float size = engine::Round(along / count);
        return MaxConstrainedCellSize > 0 ? std::min(size, MaxConstrainedCellSize) : size;
    };
    const bool keeps_shape = PreserveReferenceSizeRatio && ReferenceCellSize.x > 0 && ReferenceCellSize.y > 0;
    const float shape = keeps_shape ? ReferenceCellSize.y / ReferenceCellSize.x : 1;
    Vec2 cell;
    if (ConstraintType == GridCellConstraint::Column) cell = {fit(room.x), fit(room.x) * shape};
    if (ConstraintType == GridCellConstraint::Row) cell = {fit(room.y) / shape, fit(room.y)};
    if (PreserveWidth) cell.x = GridLayout->CellSize().x;
    if (PreserveHeight) cell.y = GridLayout->CellSize().y;
    GridLayout->SetCellSize(cell);
}

int GridCellAutoSize::CalculateGridConstraintCount() const {
    const Vec2 screen = engine::Device().screen_size;
    const float shape = std::min(screen.x, screen.y) / std::max(screen.x, screen.y);
    // Short side over long side gives the same result in both orientations. With the default
    // values, a 3:4 screen yields 4.875, so 4 cells; narrower screens never go below the minimum.
    return std::max(MinConstraintCount, engine::FloorToInt(shape / MinAspectRatio * float(MinConstraintCount)));
}

}  // namespace game
