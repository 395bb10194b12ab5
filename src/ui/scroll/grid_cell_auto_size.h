#pragma once
// Makes the cells of a grid as large as the room allows, with so many in a line as suit the shape of the screen.

#include "engine/scene/reference.h"
#include "engine/ui/layout_groups.h"

namespace game {

DESCRIBED_ENUM(GridCellConstraint, Column, Row, Count)

class GridCellAutoSize final : public engine::UiComponent {
public:
    void SetSize(int constraintCount);  // so many in a line; below 1: as many as now
    int CalculateGridConstraintCount() const;

    DESCRIBE(GridCellAutoSize, base(UiComponent),
             fields(ConstraintType, MaxConstrainedCellSize, MinConstraintCount, MinAspectRatio,
                    CalculatConstraintCountBasedOnScreenSize, PreserveReferenceSizeRatio, ReferenceCellSize,
                    ContentRect, GridLayout, PreserveWidth, PreserveHeight))

private:
    GridCellConstraint ConstraintType = GridCellConstraint::Column;  // fill the width, or the height
    float MaxConstrainedCellSize = 0;                                // 0: none
    int MinConstraintCount = 3;  // on a screen of that shape: its short side by its long one
    float MinAspectRatio = 0.46153846f;
    bool CalculatConstraintCountBasedOnScreenSize = false;
    bool PreserveReferenceSizeRatio = false;
    engine::Vec2 ReferenceCellSize;
    engine::Ref<engine::RectTransform> ContentRect;  // its own, unless set; so is the grid
    engine::Ref<engine::GridLayoutGroup> GridLayout;
    bool PreserveWidth = false, PreserveHeight = false;  // those of the cells
};

}  // namespace game
