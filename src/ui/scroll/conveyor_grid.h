#pragma once
// A grid for long lists that only has cells for the visible rows and a few more. Rows that leave at one end are reused
// at the other end for the next items, and empty space replaces all other rows. The screen fills the cells:
//
//   class CreaturePopulator final : public ConveyorGridPopulator {
//       void Populate(ConveyorListItem& item, int index) override { item.Populate(index); }
//   };
//   grid->Initialise(int(monsters.size()));
//
// For lists that don't need a GridLayoutGroup, engine/ui/long_list.h is simpler.

#include <vector>

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace game {

class GridCellAutoSize;

class ConveyorListItem : public ListenerHandlerComponent<> {
public:
    int Index() const { return index_; }
    void SetIndex(int index) { index_ = index; }
    virtual void Populate(int index) = 0;  // shows the item with this index
    virtual void Refresh() = 0;            // shows the same item again, which may have changed

private:
    int index_ = 0;

    DESCRIBE(ConveyorListItem, base(engine::Component))
};

// Only shows the index of its item.
class ConveyorItem final : public ConveyorListItem {
public:
    void Populate(int index) override;
    void Refresh() override {}

    DESCRIBE(ConveyorItem, base(ConveyorListItem), fields(IndexLabel))

private:
    engine::Ref<engine::Text> IndexLabel;
};

class ConveyorGridPopulator : public engine::Component {
public:
    virtual void Populate(ConveyorListItem& item, int index) = 0;

    DESCRIBE(ConveyorGridPopulator, base(engine::Component))
};

class ConveyorGrid final : public engine::GridLayoutGroup {
public:
    void Initialise(int totalItems);  // 0: as many as before
    void RefreshContent();            // must be called when items or TotalItems have changed
    void ResetConveyor();             // scrolls back to the first row
    void ClearConveyor();
    // Scrolls until the rectangle is visible.
    engine::Routine BringRectIntoView(engine::Ref<engine::RectTransform> toBringIntoView);

    int TotalItems = 0;
    bool Initialised() const { return initialised_; }
    const std::vector<engine::Ref<ConveyorListItem>>& ViewableListItems() const { return cells_; }
    engine::Vec3 ViewportRelativePosition() const;

    void ScrollViewChanged(engine::Vec2 position);

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(ConveyorGrid, base(GridLayoutGroup), optional(GridCellAutoSizer),
             fields(ListItemPrefab, BufferCount, RectAlignmentTime, Populator, ParentScrollView, ViewportTransform))

private:
    engine::Axis ScrollAxis() const;
    int TargetRow() const;
    bool SizePool();         // returns whether the number of cells has changed
    void ShowFrom(int row);  // makes `row` the first row that has cells
    void Fill(size_t cell, int index);

    engine::Ref<engine::ScrollView> ParentScrollView;
    engine::Ref<ConveyorListItem> ListItemPrefab;
    engine::Ref<engine::RectTransform> ViewportTransform;
    engine::Ref<GridCellAutoSize> GridCellAutoSizer;
    int BufferCount = 1;  // spare rows beyond the visible ones; they also fill a viewport that becomes taller
    float RectAlignmentTime = 0.25f;  // seconds
    engine::Ref<ConveyorGridPopulator> Populator;

    // Item k is shown by the cell at k % size.
    std::vector<engine::Ref<ConveyorListItem>> cells_;
    std::vector<int> shown_;  // the item that each cell shows; -1: none, or the cell must be filled again
    engine::Margins InitialPadding;
    engine::Vec2 ItemSize;  // including the spacing
    // The index of the first row that has cells, and the maximum of that index.
    int CurrentConstraintIndex = 0, MaxConstraintIndex = 0;
    bool initialised_ = false;
};

}  // namespace game
