// Long lists that only have cells for the visible rows.
#include "ui/scroll/conveyor_grid.h"

#include "allocations.h"
#include "engine/scene/template.h"
#include "engine/ui/ui_test.h"
#include "ui/scroll/grid_cell_auto_size.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

struct NumberPopulator final : ConveyorGridPopulator {
    void Populate(ConveyorListItem& item, int index) override {
        // With `same_text`, each cell shows 0 whatever its item is, so refilling a cell never
        // changes its label.
        item.Populate(same_text ? 0 : index);
        filled.push_back(index);
    }
    std::vector<int> Filled() { return std::exchange(filled, {}); }  // the items filled since the last call
    std::vector<int> filled;
    bool same_text = false;
    DESCRIBE(NumberPopulator, base(ConveyorGridPopulator))
};
// The template below creates the populator by its name, so the type has to be registered.
REGISTER(NumberPopulator)

// A viewport of 1000 units, with cells of 250 units and three cells per row.
class ConveyorGridTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        engine::Template::Define("test/cell", R"({"ConveyorItem": {"IndexLabel": "."}, "rect": {}, "Text": {}})");
        engine::Template::Define("test/conveyor", R"({
            "rect": {"size": [780, 1000]}, "Graphic": {}, "ScrollView": {"content": "Grid", "horizontal": false},
            "children": [{"name": "Grid", "rect": "TopEdge", "NumberPopulator": {}, "ConveyorGrid": {
                "cell_size": [240, 240], "spacing": [10, 10], "constraint": "Columns", "constraint_count": 3,
                "ParentScrollView": "/conveyor", "ViewportTransform": "/conveyor", "ListItemPrefab": "template:test/cell", "Populator": "."}}]})");
        Object* list = engine::Copy(engine::Template::Load("test/conveyor"), canvas);
        scroll = list->Get<engine::ScrollView>();
        grid = list->GetInChildren<ConveyorGrid>();
        populator = list->GetInChildren<NumberPopulator>();
    }
    void ScrollTo(float units) {
        // A positive y moves the content up, which scrolls down. The frames after it let the grid
        // move its rows.
        scroll->Content()->SetAnchoredPosition({0, units});
        Loop::RunFrames(2);
    }
    // Returns the index of the first shown item, and the number of cells that are in the right place.
    std::pair<int, int> InSight() {
        engine::Layout::Update();
        int first = -1, in_order = 0;
        for (const Object* cell : grid->GetObject()->Children()) {
            // Cells that are kept but not in use are inactive and don't count.
            if (!cell->ActiveSelf()) continue;
            const int index = cell->Get<ConveyorItem>()->Index();
            // The centre of the first row is at -240 / 2 = -120, and each row is 240 + 10 = 250
            // lower. Item 4 is in row 4 / 3 = 1 and belongs at -370. This holds for reused cells
            // too, because the top padding stands in for the rows that have left.
            const float expected = -120 - 250 * float(index / 3);
            const float place = cell->Get<engine::RectTransform>()->AnchoredPosition().y;
            if (std::abs(place - expected) < 0.1f) ++in_order;
            if (first < 0) first = index;
        }
        return {first, in_order};
    }

    engine::ScrollView* scroll = nullptr;
    ConveyorGrid* grid = nullptr;
    NumberPopulator* populator = nullptr;
};

TEST_F(ConveyorGridTest, RowsThatLeaveAreReusedForTheNextItems) {
    grid->Initialise(40);
    Loop::Step();
    // Four rows fill the viewport of 1000 units, and a fifth is ready for scrolling: 5 * 3 = 15
    // cells. The height still counts all 14 rows of the 40 items, 14 * 250 = 3500.
    EXPECT_EQ(grid->ViewableListItems().size(), 15u);
    EXPECT_EQ(grid->GetRect()->Size().y, 3500);
    EXPECT_EQ(InSight(), std::pair(0, 15));

    // Drops the record of the first filling, so that the next call returns only what scrolling has
    // caused.
    populator->Filled();
    ScrollTo(260);
    // At 260 the first row of 250 units is out of sight. Its three cells move to the end and take
    // items 15 to 17, while the other twelve aren't filled again.
    EXPECT_EQ(populator->Filled(), (std::vector<int>{15, 16, 17}));
    EXPECT_EQ(grid->Padding().top, 250);
    EXPECT_EQ(InSight(), std::pair(3, 15));
    ScrollTo(0);
    EXPECT_EQ(InSight(), std::pair(0, 15));
    ScrollTo(2500);  // jumps over many rows
    // 2500 / 250 = 10 rows are above the viewport, so the first item is 10 * 3 = 30, and only
    // items 30 to 39 are left.
    EXPECT_EQ(InSight(), std::pair(30, 10)) << "the last row has one item";

    // The list gets shorter while it is scrolled down.
    grid->TotalItems = 20;
    grid->RefreshContent();
    Loop::RunFrames(30);
    // 20 items make 7 rows or 1750 units, so the view has to come back to 1750 - 1000 = 750.
    // There, row 3 comes first, and items 9 to 19 make 11 cells.
    EXPECT_EQ(InSight().second, 11);
    grid->Initialise(40);
    grid->ResetConveyor();
    Loop::RunFrames(2);
    EXPECT_EQ(InSight(), std::pair(0, 15));
    EXPECT_EQ(grid->Padding().top, 0);
}

TEST_F(ConveyorGridTest, ItemsCanBeAddedWhileTheListIsScrolled) {
    grid->Initialise(14);  // fewer items than the list could have cells, but too many for the viewport
    ScrollTo(260);
    grid->TotalItems = 40;
    grid->RefreshContent();
    // Rows 1 to 5 hold items 3 to 17, one cell more than the 14 items had. No frame runs after the
    // refresh, so the new cells must be there at once.
    EXPECT_EQ(InSight(), std::pair(3, 15));
}

TEST_F(ConveyorGridTest, ScrollingThroughALongListAllocatesNothing) {
    populator->same_text = true;  // new texts would allocate memory
    // Each pass goes through about 400 rows or 1200 items, so two passes stay far below this, and
    // the record itself never allocates.
    populator->filled.reserve(10'000);
    grid->Initialise(1800);
    const auto scroll_down = [&] {
        for (float place = 0; place < 100'000; place += 130) {
            scroll->Content()->SetAnchoredPosition({0, place});
            Loop::Step();
        }
    };
    // The first pass lets cells and buffers grow to their full size; only the second one is
    // measured.
    scroll_down();
    const size_t before = allocations;
    scroll_down();
    EXPECT_EQ(allocations, before);
}

TEST_F(ConveyorGridTest, AShortListDoesNotScroll) {
    grid->Initialise(10);
    // Ten items take 4 rows, exactly the 1000 units of the viewport, so there is nothing to
    // scroll.
    EXPECT_EQ(InSight(), std::pair(0, 10));
    ScrollTo(100);
    EXPECT_EQ(InSight(), std::pair(0, 10));
    grid->ClearConveyor();
    EXPECT_TRUE(grid->ViewableListItems().empty());
    grid->Initialise(0);
    EXPECT_EQ(grid->ViewableListItems().size(), 10u) << "0 keeps the number of items";
}

TEST_F(ConveyorGridTest, ACellBelowTheViewportCanBeBroughtIntoView) {
    grid->Initialise(40);
    Loop::Step();
    // The last cell is in the fifth row, from 1000 to 1240 units, just below the viewport.
    // Scrolling by 240 brings it in without pushing the first row of 250 out, so the cell keeps
    // its item.
    const engine::Ref<engine::RectTransform> last = grid->ViewableListItems().back()->Get<engine::RectTransform>();
    grid->Start(grid->BringRectIntoView(last));
    Loop::RunFrames(15);
    EXPECT_NEAR(last->WorldCorners()[0].y, scroll->GetRect()->WorldCorners()[0].y, 0.5f);
}

TEST_F(ConveyorGridTest, CellsFillTheWidth) {
    auto* sizer = grid->GetObject()->Add<GridCellAutoSize>();
    sizer->SetSize(2);
    // Two columns share the width of 780 less one gap: (780 - 10) / 2 = 385.
    EXPECT_EQ(grid->CellSize(), (engine::Vec2{385, 385}));
    engine::SetScreen({1500, 2000}, 100);
    // The count follows the shape of the screen, not the size set above: the wider screen has room
    // for 4 columns, the narrow one for 3.
    EXPECT_EQ(sizer->CalculateGridConstraintCount(), 4);
    engine::SetScreen({1080, 2340}, 100);
    EXPECT_EQ(sizer->CalculateGridConstraintCount(), 3);
}
