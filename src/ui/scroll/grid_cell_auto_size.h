#pragma once
// Makes the cells of a grid as large as possible. The number of cells per line can depend on the shape of the screen.

#include "engine/scene/reference.h"
#include "engine/ui/layout_groups.h"

namespace game {

DESCRIBED_ENUM(GridCellConstraint, Column, Row, Count)

class GridCellAutoSize final : public engine::UiComponent {
public:
    void SetSize(int constraintCount);  // cells per line, unless the screen decides; below 1: keeps the current number
    int CalculateGridConstraintCount() const;

    DESCRIBE(GridCellAutoSize, base(UiComponent),
             fields(ConstraintType, MaxConstrainedCellSize, MinConstraintCount, MinAspectRatio,
                    CalculatConstraintCountBasedOnScreenSize, PreserveReferenceSizeRatio, ReferenceCellSize,
                    PreserveWidth, PreserveHeight),
             optional(ContentRect, GridLayout))

private:
    GridCellConstraint ConstraintType = GridCellConstraint::Column;  // Column: cells fill the width; Row: the height
    float MaxConstrainedCellSize = 0;                                // 0: no limit
    int MinConstraintCount = 3;  // cells per line on a screen with MinAspectRatio (short side / long side)
    float MinAspectRatio = 0.46153846f;
    bool CalculatConstraintCountBasedOnScreenSize = false;
    bool PreserveReferenceSizeRatio = false;
    engine::Vec2 ReferenceCellSize;
    // If null, these two are taken from the component's own object.
    engine::Ref<engine::RectTransform> ContentRect;
    engine::Ref<engine::GridLayoutGroup> GridLayout;
    bool PreserveWidth = false, PreserveHeight = false;  // keep the current size of the cells
};

}  // namespace game
