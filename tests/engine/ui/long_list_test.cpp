// A list of any length needs only as many rows as are in sight.
#include "engine/ui/long_list.h"

#include "allocations.h"
#include "engine/anim/motion.h"
#include "engine/data/formats.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/text.h"
#include "ui_test.h"

using namespace engine;

// Show fills the rows through a callback that reads names at the moment a row is filled, so a test
// can change names and see the result once rows are filled again. A row is 100 units high and the
// window 600.
class LongListTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        Object* original = Object::CreateInactive("Row");
        original->Add<RectTransform>()->SetSizeDelta({300, 100});
        original->Add<Text>()->SetTakesTaps(true);
        original->Add<Button>()->SetPressedScale(1);

        Object* object = Panel("List", canvas, {}, {1000, 600});
        auto* scroll = object->Add<ScrollView>();
        RectTransform* content = Box("Rows", object);
        content->SetDocked(Dock::TopEdge);
        scroll->SetContent(content);
        scroll->SetHorizontal(false);
        list = object->Add<LongList>();
        list->SetRow(original);
        list->WhenTapped("", [this](int index) { tapped = index; });
    }
    void Show(int count) {
        list->Show(count, [this](Object& row, int index) {
            row.Get<Text>()->SetContent(names[size_t(index)]);
            ++filled;
        });
        // Sixty frames let the entrance of the rows finish, so a test goes on with rows at rest.
        Loop::RunFrames(60);
    }
    // RowAt returns null for an item out of sight, so ask only about a row that exists.
    const std::string& NameAt(int index) const { return list->RowAt(index)->Get<Text>()->Content(); }

    std::vector<std::string> names = [] {
        std::vector<std::string> all;
        for (int i = 0; i < 600; ++i) all.push_back("Creature " + std::to_string(i));
        return all;
    }();
    LongList* list = nullptr;
    int filled = 0, tapped = -1;
};

TEST_F(LongListTest, OnlyRowsInSightExistAndScrollingReusesThem) {
    Show(600);
    const size_t rows = list->Get<ScrollView>()->Content()->GetObject()->Children().size();
    // With the gap of 16 the rows lie 116 units apart, so a window of 600 touches at most seven of
    // them; eight leaves room for one spare.
    EXPECT_LE(rows, 8u);
    EXPECT_EQ(NameAt(0), "Creature 0");
    EXPECT_EQ(list->RowAt(100), nullptr);

    list->ScrollTo(100);
    Loop::RunFrames(5);
    EXPECT_EQ(list->RowAt(0), nullptr);
    EXPECT_EQ(NameAt(100), "Creature 100");
    EXPECT_EQ(list->Get<ScrollView>()->Content()->GetObject()->Children().size(), rows);
    Finger::Tap(list->RowAt(102));
    Loop::RunFrames(5);
    EXPECT_EQ(tapped, 102);
    // A screen sets its callback whenever it is shown. Each call must replace the previous callback.
    list->WhenTapped("", [this](int index) { tapped += index; });
    list->WhenTapped("", [this](int index) { tapped += index; });
    Finger::Tap(list->RowAt(103));
    Loop::RunFrames(5);
    // One callback gives 102 + 103 = 205; if both had run, the sum would be 308.
    EXPECT_EQ(tapped, 102 + 103);

    list->ScrollTo(599);
    Loop::RunFrames(5);
    EXPECT_EQ(NameAt(599), "Creature 599");
}

TEST_F(LongListTest, AShorterListHidesSpareRows) {
    Show(600);
    Show(2);
    EXPECT_EQ(NameAt(1), "Creature 1");
    // The third row still exists after the list got shorter, but it is switched off.
    EXPECT_FALSE(list->RowAt(2)->ActiveSelf());
    filled = 0;
    names[1] = "Renamed";
    list->Refresh();
    EXPECT_EQ(NameAt(1), "Renamed");
    EXPECT_EQ(filled, 2);
    Show(0);
    EXPECT_FALSE(list->RowAt(0)->ActiveSelf());
}

TEST_F(LongListTest, RowsAlsoMakeTheirEntranceWhenTheScreenIsJustOpening) {
    canvas->SetActive(false);
    // The list's own Show is called here, because the helper would run 60 frames and the entrance
    // would be over.
    list->Show(3, [](Object&, int) {});
    canvas->SetActive(true);
    Loop::Step();
    EXPECT_TRUE(Motion::IsMoving(list->RowAt(2), "entrance"));
    Loop::RunFrames(60);
    EXPECT_FALSE(Motion::IsMoving(list->RowAt(2), "entrance"));
}

TEST_F(LongListTest, ScrollingAllocatesNothing) {
    Show(600);
    RectTransform* content = list->Get<ScrollView>()->Content().Get();
    const auto scroll = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            content->SetAnchoredPosition({0, content->AnchoredPosition().y + 17});
            Loop::Step();
        }
    };
    for (std::string& name : names) name = "Owl";  // no text changes, so only the list is measured
    // The first 200 frames are a warm-up: 200 * 17 = 3400 units bring in about 29 rows, so the
    // rows in sight carry the new text before the counting starts.
    scroll(200);
    allocations = 0;
    scroll(200);
    EXPECT_EQ(allocations, 0);
}

TEST_F(LongListTest, ARemovedRowFadesAndTheOthersCloseTheGap) {
    Show(600);
    // The item must be gone from names first, since Remove fills the rows again at once.
    names.erase(names.begin() + 1);
    list->Remove(1);
    EXPECT_EQ(list->Count(), 599);
    EXPECT_EQ(NameAt(1), "Creature 2") << "the rows show the remaining items at once";
    // Row 1 still stands where item 2 stood, one row below its final place, so it has 100 + 16 =
    // 116 units to climb.
    const float height = list->RowAt(1)->WorldMatrix().origin.y;
    const size_t things = list->Get<ScrollView>()->Content()->GetObject()->Children().size();
    Loop::RunFrames(40);
    EXPECT_FLOAT_EQ(list->RowAt(1)->WorldMatrix().origin.y, height + 116);
    EXPECT_EQ(list->Get<ScrollView>()->Content()->GetObject()->Children().size(), things - 1)
        << "the fading copy of the row must be destroyed";
}
