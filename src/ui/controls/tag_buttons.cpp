/*
 * Keeps one item of a group on, and lets a tap ask for a change without making it. A tap selects
 * the button, whose event reaches its group; the group passes on the id if that button isn't
 * current, and SwitchButton() then turns the rest off and makes it current. The group listens to
 * its buttons from OnStart() to OnDestroy().
 */
#include "ui/controls/tag_buttons.h"

namespace game {

REGISTER(OnlyOneEnableGroup, TagButton, TagButtonGroup)

// ---- OnlyOneEnableGroup ----

void OnlyOneEnableGroup::OnStart() {
    if (currentItem) currentItem->ItemEnable();
}

void OnlyOneEnableGroup::SwitchItem(int itemId) {
    if (itemId < 0 || size_t(itemId) >= items.size()) return;
    const engine::Ref<GroupItem> chosen = items[size_t(itemId)];
    if (!chosen || chosen == currentItem) return;
    for (const engine::Ref<GroupItem>& item : items)
        if (item) item->ItemDisable();
    // Set before ItemEnable(), whose event makes the group compare ids: with the old item still
    // here, the switch would be reported as a tap.
    currentItem = chosen;
    chosen->ItemEnable();
}

// ---- Buttons ----

void TagButton::SetSelect(bool selected) {
    isSelected = selected;
    if (auto* image = button ? dynamic_cast<engine::Image*>(button->Target()) : nullptr)
        image->SetSprite(selected ? selectSprite : normalSprite);
    onClickHandler.Raise(this);
}

void TagButton::ItemEnable() {
    if (!isSelected) SetSelect(true);
}
void TagButton::ItemDisable() {
    if (isSelected) SetSelect(false);
}
void TagButton::OnClick() {
    if (!isSelected) SetSelect(true);
}

TagButton* TagButtonGroup::At(size_t place) const {
    return place < items.size() ? dynamic_cast<TagButton*>(items[place].Get()) : nullptr;
}

void TagButtonGroup::OnStart() {
    for (size_t i = 0; i < items.size(); ++i)
        if (TagButton* button = At(i)) button->onClickHandler.Add(this, &TagButtonGroup::OnClick);
    // The group already listens here, but drops the event this raises, because the id is the
    // current item's.
    if (auto* current = dynamic_cast<TagButton*>(currentItem.Get())) current->ItemEnable();
}

void TagButtonGroup::OnDestroy() {
    for (size_t i = 0; i < items.size(); ++i)
        if (TagButton* button = At(i)) button->onClickHandler.Remove(this, &TagButtonGroup::OnClick);
}

// Buttons also raise this event when they are switched off, which isn't a tap.
void TagButtonGroup::OnClick(TagButton* button) {
    if (button->isSelected && (!currentItem || button->id != currentItem->id)) onClickHandler.Raise(button->id);
}

void TagButtonGroup::SwitchButton(int tag) {
    if (TagButton* button = tag >= 0 ? At(size_t(tag)) : nullptr) SwitchItem(button->id);
}

}  // namespace game
