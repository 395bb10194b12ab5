/*
 * Shows a long list with just enough row objects to fill the window, and reuses them while it
 * scrolls. Place() works out the grid from the size of the window and the row template, sets the
 * height of the content, and assigns each object an index; PlaceRow() then moves and fills those
 * whose index has changed. LateUpdate() calls Place() in each frame, and changes to the data go
 * through Refresh(), which makes all rows count as outdated. Taps are stored by button name and
 * connected to each row object once.
 */
#include "engine/ui/long_list.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/motion.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/rearrange.h"

namespace engine {

void LongList::Show(int count, Fill fill) {
    fill_ = std::move(fill);
    count_ = std::max(count, 0);
    if (!scroll_) scroll_ = Get<ScrollView>();
    if (!scroll_ || !scroll_->Content()) return;
    scroll_->StopMovement();
    scroll_->Content()->SetAnchoredPosition({0, 0});
    Refresh();
    // Only noted here; the next LateUpdate() starts the entrance, after it has placed the rows.
    arrives_ = true;
}

// While a screen is opening, the list doesn't know until here how many rows are in sight.
void LongList::LateUpdate() {
    // Follows the scrolling. Rows that keep their index return early in PlaceRow(), so `fill_`
    // isn't called for them again.
    Place();
    if (std::exchange(arrives_, false)) LetArrive();
}

void LongList::Refresh() {
    // No row is ever placed at -1, so Place() fills each one again, even at the same index.
    for (Row& row : rows_) row.index = -1;
    Place();
}

void LongList::WhenTapped(std::string_view button, Tap tap) {
    const auto known = std::ranges::find(taps_, button, &std::pair<std::string, Tap>::first);
    if (known != taps_.end()) {
        // Replaced where it is, since the listeners find their callback by its position in
        // `taps_`. The buttons need no second listener.
        known->second = std::move(tap);
        return;
    }
    taps_.emplace_back(button, std::move(tap));
    for (const Row& row : rows_) Listen(row.object, taps_.size() - 1);
}

// An empty name stands for the button on the row itself. The listener keeps the row object and
// looks up its index at the tap, because the object shows different indexes over time.
void LongList::Listen(Object* row, size_t tap) {
    const std::string& button = taps_[tap].first;
    const Object* part = button.empty() || !row ? row : row->Child(button);
    if (auto* found = part ? part->Get<Button>() : nullptr)
        found->Clicked.Add(this, [this, row, tap] {
            const Tap call = taps_[tap].second;  // a copy, because the callback may replace itself
            call(IndexOf(row));
        });
    else
        LogError("The rows of '" + GetObject()->Path() + "' have no button '" + button + "'");
}

void LongList::SetCount(int count) {
    count_ = std::max(count, 0);
    Refresh();
}

// Removes one row from view: a copy of it fades out while the rows after it glide into the gap.
// The caller's data has to be without the entry already, because SetCount() fills the rows again.
void LongList::Remove(int index) {
    if (index < 0 || index >= count_) return;
    if (const Object* removed = RowAt(index)) {
        // Copied before SetCount(), which gives the original object to another entry.
        Ref<Object> fading = Copy(removed, scroll_->Content()->GetObject());
        FadeAway(fading);
    }
    std::vector<std::pair<int, Vec3>> before;
    // Notes old places under new indexes: after index 3 is removed, the row at 4 is noted as 3.
    // Whichever object shows 3 afterwards then starts from there. Objects past the end hold an
    // index too, hence the check against the count.
    for (const Row& row : rows_)
        if (row.object && row.index > index && row.index < count_)
            before.emplace_back(row.index - 1, row.object->LocalPosition());
    SetCount(count_ - 1);
    // Brings the layout up to date before the rows start to glide to their new places.
    Layout::Update();
    for (const auto& [new_index, place] : before) GlideFrom(RowAt(new_index), place);
}

// The tap callbacks stay, and AddRows() connects them to the copies of the new row.
void LongList::SetRow(Ref<Object> row) {
    for (const Row& old : rows_)
        if (old.object) old.object->Destroy();
    rows_.clear();
    row_ = row;
    Place();
}

// Accepts any object inside a row, such as a button, and returns -1 if it belongs to none.
int LongList::IndexOf(const Object* object) const {
    for (const Row& row : rows_)
        if (object && row.object && object->IsChildOf(row.object)) return row.index;
    return -1;
}

Object* LongList::RowAt(int index) const {
    // Objects that aren't placed yet have index -1, so a negative index must not match them.
    for (const Row& row : rows_)
        if (row.index == index && index >= 0) return row.object;
    return nullptr;
}

void LongList::ScrollTo(int index) {
    if (!scroll_ || !scroll_->Content()) return;
    // Brings the cell size, the columns and the height of the content up to date, since the target
    // is computed from them. The second call fills the rows at the new position right away.
    Place();
    const float hidden = std::max(scroll_->Content()->Size().y - scroll_->Viewport()->Size().y, 0.0f);
    // Leaves one spacing visible above the line. The limit below keeps the end of the list from
    // rising above the bottom of the window.
    const float top = padding_.top + float(index / across_) * LineHeight() - spacing_.y;
    scroll_->StopMovement();
    scroll_->Content()->SetAnchoredPosition({0, std::clamp(top, 0.0f, hidden)});
    Place();
}

void LongList::Place() {
    const RectTransform* original = RectTransform::Of(row_.Get());
    if (!fill_ || !original || !scroll_ || !scroll_->Content()) return;
    RectTransform& content = *scroll_->Content();
    const Vec2 window = scroll_->Viewport()->Size();
    const float room = window.x - padding_.left - padding_.right;
    cell_ = original->Size();
    // As in a grid, the last cell needs no spacing: a room of 320 with cells of 100 and a spacing
    // of 10 gives 330.5 / 110, so 3. The half unit makes up for rounding.
    across_ = columns_ > 0 ? columns_ : std::max(int((room + spacing_.x + 0.5f) / (cell_.x + spacing_.x)), 1);
    // Fewer entries than columns make a narrower line, which `left_` then centres. An empty list
    // still counts as one column, because it is divided by below.
    if (centred_) across_ = std::clamp(count_, 1, across_);
    if (columns_ == 1) cell_.x = room;
    // Half of the room that the cells leave: with a room of 340, 3 cells of 100 and a spacing of
    // 10, it is (340 - 330 + 10) / 2 = 10.
    left_ = padding_.left + (room - float(across_) * (cell_.x + spacing_.x) + spacing_.x) / 2;

    const int lines = (count_ + across_ - 1) / across_;
    const float height = padding_.top + padding_.bottom + std::max(float(lines) * LineHeight() - spacing_.y, 0.0f);
    if (content.Size().y != height) content.SetSize(Axis::Vertical, height);

    const float scrolled = content.AnchoredPosition().y - padding_.top;
    // The first line in sight, times the columns. Pulling the list down beyond its start gives a
    // negative line, which counts as 0.
    const int first = std::max(int(std::floor(scrolled / LineHeight())), 0) * across_;
    // One line more than fits, because a line may be cut off at both ends: a window of 400 with
    // lines of 110 needs 4 + 1 lines.
    const size_t needed = size_t(int(std::ceil(window.y / LineHeight())) + 1) * size_t(across_);
    if (rows_.size() < needed) AddRows(needed);
    for (int index = first; index < first + int(rows_.size()); ++index)
        PlaceRow(rows_[size_t(index) % rows_.size()], index);
}

void LongList::AddRows(size_t count) {
    // Which object shows an index depends on the number of objects, so all are assigned again when
    // it grows.
    for (Row& row : rows_) row.index = -1;
    while (rows_.size() < count) {
        Object* row = Copy(row_.Get(), scroll_->Content()->GetObject());
        RectTransform* rect = RectTransform::Of(row);
        // PlaceRow() counts from the upper left corner of the content to the centre of the cell,
        // which needs these anchors and this pivot.
        rect->SetAnchors({0, 1}, {0, 1});
        rect->SetPivot({0.5f, 0.5f});
        for (size_t tap = 0; tap < taps_.size(); ++tap) Listen(row, tap);
        rows_.push_back({row});
    }
}

void LongList::PlaceRow(Row& row, int index) {
    if (row.index == index || !row.object) return;
    // Set before `fill_` is called, so IndexOf() already gives the new index there.
    row.index = index;
    const bool used = index < count_;
    row.object->SetActive(used);
    if (!used) return;
    RectTransform* rect = RectTransform::Of(row.object);
    rect->SetSizeDelta(cell_);
    // With `left_` 10, 3 columns, cells of 100 and a spacing of 10, index 4 is in column 1, at 10
    // + 110 + 50 = 170.
    rect->SetAnchoredPosition({left_ + float(index % across_) * (cell_.x + spacing_.x) + cell_.x / 2,
                               -padding_.top - float(index / across_) * LineHeight() - cell_.y / 2});
    // An entrance that is still running belongs to the entry that the object showed before.
    Motion::Finish(row.object, "entrance");
    fill_(*row.object, index);
}

void LongList::LetArrive() {
    Motion::Entrance entrance = across_ > 1 ? Motion::kPop : Motion::kRise;
    entrance.real_time = true;
    // There may be more objects than entries, and the spare ones are inactive.
    const int shown = std::min(count_, int(rows_.size()));
    for (int index = 0; index < shown; ++index) {
        Motion::Arrive(RowAt(index), entrance);
        // Each row starts a little later than the one before, but at most 0.5 seconds after the
        // start. Wide grids use smaller steps: with 4 columns, half of `apart`.
        entrance.delay = std::min(entrance.delay + entrance.apart / float(std::max(across_ / 2, 1)), 0.5f);
    }
}

}  // namespace engine
