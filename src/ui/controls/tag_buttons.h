#pragma once
// Groups in which one item at a time is on. A tap on a TagButton selects it, but the previous one stays selected until
// SwitchButton() is called, either by the owner of the group or by the scene:
//
//   tags->onClickHandler.Add(this, [this](int id) { tags->SwitchButton(id); Show(id); });
//   "TagButtonGroup": { "tapped": "SwitchButton", ... }

#include <vector>

#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"

namespace game {

class GroupItem : public engine::Component {
public:
    int id = 0;  // index in OnlyOneEnableGroup::items
    virtual void ItemEnable() = 0;
    virtual void ItemDisable() = 0;

    DESCRIBE(GroupItem, base(engine::Component), fields(id))
};

class OnlyOneEnableGroup : public engine::Component {
public:
    std::vector<engine::Ref<GroupItem>> items;
    engine::Ref<GroupItem> currentItem;

    void SwitchItem(int itemId);

    void OnStart() override;

    DESCRIBE(OnlyOneEnableGroup, base(engine::Component), fields(items, currentItem), method(SwitchItem))
};

class TagButton final : public GroupItem {
public:
    engine::Event<TagButton*> onClickHandler;  // raised for every change, not only for taps

    bool isSelected = false;
    void SetSelect(bool selected);
    void OnClick();
    void ItemEnable() override;
    void ItemDisable() override;

    DESCRIBE(TagButton, base(GroupItem), fields(button, selectSprite, normalSprite, isSelected), method(OnClick))

private:
    engine::Ref<engine::Button> button;
    engine::Sprite selectSprite, normalSprite;
};

class TagButtonGroup final : public OnlyOneEnableGroup {
public:
    engine::ControlEvent<int> onClickHandler;  // raised when another button was tapped, with its id

    void SwitchButton(int tag);
    void OnClick(TagButton* button);

    void OnStart() override;
    void OnDestroy() override;

    DESCRIBE(TagButtonGroup, base(OnlyOneEnableGroup), stored(onClickHandler, "tapped"), method(SwitchButton))

private:
    TagButton* At(size_t place) const;
};

}  // namespace game
