#pragma once
// The rows of a scroll view, or its tiles, however many there are: objects exist only for those in sight, and take the
// place of the next ones while it scrolls.
//
//   list->Show(int(creatures.size()), [this](Object& row, int index) {       // called whenever a row changes its place
//       row.Part<Text>("Name").SetContent(creatures[size_t(index)]->name);
//   });
//   list->WhenTapped("Action", [this](int index) { Buy(index); });           // a button in the rows; "": the whole row
//
// It sits beside the ScrollView. All rows are as large as their template; one alone in its line is as wide as the list.

#include <functional>
#include <vector>

#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace engine {

class LongList final : public UiComponent {
public:
    using Fill = std::function<void(Object& row, int index)>;
    using Tap = std::function<void(int index)>;

    // From the top. Those in sight arrive one after another.
    void Show(int count, Fill fill);
    void Refresh();                                     // something in the rows has changed: fills those in sight again
    void WhenTapped(std::string_view button, Tap tap);  // in place of what this button did before
    void SetCount(int count);                           // some came or went; stays where it is
    // One has gone from what the rows show: it fades, and those after it close the gap.
    void Remove(int index);

    int Count() const { return count_; }
    int IndexOf(const Object* row) const;  // of a row, or of anything in it; -1 when it isn't in sight
    Object* RowAt(int index) const;        // none when it isn't in sight
    void ScrollTo(int index);              // to the top of the list, as far as there is enough below it

    void SetRow(Ref<Object> row);  // another template

    int UpdateOrder() const override { return 1; }  // after the scroll view has moved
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
    bool centred_ = false;  // a few that don't fill a line stand in its middle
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
