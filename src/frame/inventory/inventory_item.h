/*
 * Pairs an item that reports its own taps with the pop-up for its details. The two don't know each
 * other: OnClick() raises the event with the item itself, and the listener reads the type, PID and
 * quantity from it to fill in the pop-up.
 */
#pragma once
// An item in the bag with its quantity, and the pop-up that describes it.

#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class InventoryItem final : public engine::Component {
public:
    engine::Event<InventoryItem*> InventoryItemTapped;

    engine::Ref<engine::Image> Icon, Rarity, Background;
    engine::Ref<engine::Text> Amount;
    int RewardType = 0;  // a ZXObjectType
    // 0 for the currencies, which RewardType alone tells apart.
    unsigned PID = 0;
    int Quantity = 0;

    void Initialise(int amount, int rewardType, unsigned pid);
    void OnClick() { InventoryItemTapped.Raise(this); }

    DESCRIBE(InventoryItem, base(engine::Component), fields(Icon, Amount), optional(Rarity, Background),
             method(OnClick))
};

class InspectItemPopup final : public engine::Component {
public:
    // Reuses the item's class for its picture; InventoryContent sets only the icon of General.
    engine::Ref<InventoryItem> General, Monster;
    engine::Ref<engine::Text> Type, Name, Amount, Description;

    void Show();
    void Hide();

    DESCRIBE(InspectItemPopup, base(engine::Component), fields(General, Type, Name, Amount, Description),
             optional(Monster), method(Hide))
};

}  // namespace game
