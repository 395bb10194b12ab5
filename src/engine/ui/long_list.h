#pragma once
// Shows any number of rows or tiles in a scroll view. Objects exist only for those in sight; scrolling reuses them.
//
//   list->Show(int(creatures.size()), [this](Object& row, int index) {       // called when a row gets another index
//       row.Part<Text>("Name").SetContent(creatures[size_t(index)]->name);
//   });
//   list->WhenTapped("Action", [this](int index) { Buy(index); });           // a button in the rows; "": the whole row
//
// The list sits on the same object as the ScrollView. All rows are as large as their template; with one column, they
// are as wide as the list.

#include <functional>
#include <vector>

#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace engine {

class LongList final : public UiComponent {
public:
    using Fill = std::function<void(Object& row, int index)>;
    using Tap = std::function<void(int index)>;

    // Shows `count` rows, beginning at the top. Those in sight arrive one after another.
    void Show(int count, Fill fill);
    void Refresh();  // fills the rows in sight again, after their content has changed
    void WhenTapped(std::string_view button, Tap tap);  // replaces the button's previous callback
    void SetCount(int count);                           // changes the number of rows without scrolling to the top
    // To be called after removing an item from the data: its row fades out, and those after it close the gap.
    void Remove(int index);

    int Count() const { return count_; }
    int IndexOf(const Object* row) const;  // takes a row or an object inside a row; -1 for other objects
    Object* RowAt(int index) const;        // null: the row has no object at present
    void ScrollTo(int index);              // brings a row to the top, as far as there is enough content below it

    void SetRow(Ref<Object> row);  // replaces the template

    int UpdateOrder() const override { return 1; }  // after the scroll view has moved the content
    void LateUpdate() override;

private:
    struct Row {
        Ref<Object> object;
        int index = -1;
    };
    void Place();
    void PlaceRow(Row& row, int index);
    void AddRows(size_t count);
    void Listen(Object* row, size_t tap);
    void LetArrive();
    float LineHeight() const { return cell_.y + spacing_.y; }

    Ref<Object> row_;
    Vec2 spacing_{16, 16};
    int columns_ = 1;       // 0: as many as fit
    bool centred_ = false;  // if all tiles fit on one line, they are centred
    Margins padding_;

    Ref<ScrollView> scroll_;
    Fill fill_;
    std::vector<std::pair<std::string, Tap>> taps_;
    int count_ = 0, across_ = 1;
    bool arrives_ = false;
    Vec2 cell_;
    float left_ = 0;
    std::vector<Row> rows_;  // index i is shown by the row at i % size

    DESCRIBE(LongList, base(UiComponent), stored(row_, "row"), stored(spacing_, "spacing"), stored(columns_, "columns"),
             stored(centred_, "centred"), stored(padding_, "padding"))
};

}  // namespace engine
