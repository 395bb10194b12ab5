/*
 * Pairs a panel with its slots: the panel listens to the player's data and hands out consumable
 * ids, and a slot draws itself and reports taps through its event. Showing, setup and redrawing
 * all go through the panel's Refresh().
 */
#pragma once
// The three consumables that the player has equipped for battles, as the screen before a battle shows them. A tap on
// one lets the player replace it.

#include "combat/hud/battle_consumables.h"
#include "data/records/user_data.h"

namespace game {

class ConsumableSlotItem final : public engine::Component {
public:
    engine::Event<ConsumableSlotItem*> ConsumableSlotTapped;
    // Initialise() activates the first if the player holds at least one, otherwise the second, and
    // hides AddItem.
    engine::Ref<engine::Object> ItemAvailableParent, ItemUnavailableParent, AddItem;
    engine::Ref<engine::Image> ItemAvailableIcon, ItemUnavailableIcon;
    engine::Ref<engine::Text> Quantity;
    engine::Color NoItemColor, SomeItemColor;
    unsigned ConsumablePID = 0;

    void Initialise(unsigned pid);
    void OnClick();

    DESCRIBE(ConsumableSlotItem, base(Component),
             fields(ItemAvailableParent, ItemUnavailableParent, ItemAvailableIcon, ItemUnavailableIcon, Quantity,
                    NoItemColor, SomeItemColor),
             optional(AddItem), method(OnClick))
};

class ConsumableSlotsPanel final
    : public ListenerHandlerComponent<IDataObserver<UserData>, IDataObserver<UserCurrencyData>> {
public:
    engine::Ref<game::ConsumableSelectPopup> ConsumableSelectPopup;
    std::vector<engine::Ref<ConsumableSlotItem>> ConsumablesSlots;
    // Turns true at the end of the first Refresh() that finds the panel visible.
    bool Initialised = false;

    void Refresh();
    void GoToShop();

    DESCRIBE(ConsumableSlotsPanel, base(Component), fields(ConsumablesSlots), optional(ConsumableSelectPopup),
             method(Refresh, GoToShop))

private:
    bool ShowIfKnown();
    void ShowSlots();
    void OnSlotTapped(ConsumableSlotItem* slot);
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;
    // True during the setup, so that a change made there can't start Refresh() again from within.
    bool initialising_ = false;
};

}  // namespace game
