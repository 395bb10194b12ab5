#pragma once
// A grid for long lists of which only the rows in sight exist, and a few more: those that leave at one end come back at
// the other with the next items in them, while the padding stands for the rest. The screen says what stands in a cell:
//
//   class CreaturePopulator final : public ConveyorGridPopulator {
//       void Populate(ConveyorListItem& item, int index) override { item.Populate(index); }
//   };
//   grid->Initialise(int(creatures.size()));
//
// Lists without a layout of their own are simpler with engine/ui/long_list.h.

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
    virtual void Populate(int index) = 0;  // with that item of the data
    virtual void Refresh() = 0;            // the item that it shows has changed

private:
    int index_ = 0;

    DESCRIBE(ConveyorListItem, base(engine::Component))
};

// Shows its number.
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
    void RefreshContent();            // items have changed, or their number
    void ResetConveyor();             // back to the first row
    void ClearConveyor();
    // Moves the grid until the rectangle is in sight.
    engine::Routine BringRectIntoView(engine::Ref<engine::RectTransform> toBringIntoView);

    int TotalItems = 0;
    bool Initialised() const { return initialised_; }
    const std::vector<engine::Ref<ConveyorListItem>>& ViewableListItems() const { return cells_; }
    engine::Vec3 ViewportRelativePosition() const;

    void ScrollViewChanged(engine::Vec2 position);

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(ConveyorGrid, base(GridLayoutGroup),
             fields(ParentScrollView, ListItemPrefab, ViewportTransform, GridCellAutoSizer, BufferCount,
                    RectAlignmentTime, Populator))

private:
    engine::Axis ScrollAxis() const;
    int TargetRow() const;
    bool SizePool();         // whether the number of cells has changed
    void ShowFrom(int row);  // with the cells in their order
    void Fill(size_t cell, int index);

    engine::Ref<engine::ScrollView> ParentScrollView;
    engine::Ref<ConveyorListItem> ListItemPrefab;
    engine::Ref<engine::RectTransform> ViewportTransform;
    engine::Ref<GridCellAutoSize> GridCellAutoSizer;
    int BufferCount = 1;              // rows beyond those in sight; also for a window that is made taller
    float RectAlignmentTime = 0.25f;  // seconds
    engine::Ref<ConveyorGridPopulator> Populator;

    // Item k is shown by the cell at k % size.
    std::vector<engine::Ref<ConveyorListItem>> cells_;
    std::vector<int> shown_;  // which item each of them shows; -1: none
    engine::Margins InitialPadding;
    engine::Vec2 ItemSize;  // with the space to the next one
    int CurrentConstraintIndex = 0,
        MaxConstraintIndex = 0;  // the first row that exists, and the last one that can be it
    bool initialised_ = false;
};

}  // namespace game
