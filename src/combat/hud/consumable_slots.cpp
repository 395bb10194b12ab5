/*
 * Fills a row of slots with the player's equipped consumables and keeps it up to date. A change of
 * the equipment or of the amounts held leads to Refresh(), which hides the panel while
 * ShowIfKnown() says so, does the setup on its first visible run and later just redraws. Redrawing
 * passes an equipped id to a slot, which looks up the amount and the picture itself. A tap travels
 * back through the slot's event to the panel, which opens the popup for that slot.
 */
#include "combat/hud/consumable_slots.h"

#include "battle/battle_sound.h"
#include "combat/hud/consumables.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "map/node.h"

namespace game {

REGISTER(ConsumableSlotItem)
REGISTER(ConsumableSlotsPanel)

namespace {

// Mint tea (heals), a soup lid (a shield) and a clean handkerchief (a cure).
const std::vector<unsigned> kDefaultEquipment = {2933146561, 1765343616, 848792476};
constexpr int kNodeWithSlots = 6;

// Whether the player has selected the map node that shows the slots even if consumables are still locked. At present,
// they are unlocked earlier.
bool IsAtNodeWithSlots() {
    const NodeDataTableEntry* place = Node::SelectedNode ? Node::SelectedNode->NodeData() : nullptr;
    return place && place->PID == kNodeWithSlots && place->Act == 1 && place->Chapter == 1;
}

}  // namespace

void ConsumableSlotItem::Initialise(unsigned pid) {
    ConsumablePID = pid;
    const int held = consumables::Held(pid);
    if (AddItem) AddItem->SetActive(false);
    if (Quantity) {
        Quantity->GetObject()->SetActive(true);
        Quantity->SetContent(engine::ToText(held));
        Quantity->SetColor(held > 0 ? SomeItemColor : NoItemColor);
    }
    const engine::Sprite icon = CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Consumable, held, pid);
    for (const auto& image : {ItemAvailableIcon, ItemUnavailableIcon})
        if (image) image->SetSprite(icon);
    if (ItemAvailableIcon) ItemAvailableIcon->GetObject()->SetActive(true);
    // An item that has run out keeps its slot: with 0 held, the unavailable look appears, and the
    // number is a 0 in NoItemColor.
    if (ItemAvailableParent) ItemAvailableParent->SetActive(held > 0);
    if (ItemUnavailableParent) ItemUnavailableParent->SetActive(held <= 0);
}

void ConsumableSlotItem::OnClick() {
    ConsumableSlotTapped.Raise(this);
}

void ConsumableSlotsPanel::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (e.Property == "EquippedConsumables") Refresh();
}

void ConsumableSlotsPanel::HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) {
    if (e.Property == "ContentConsumableData") Refresh();
}

bool ConsumableSlotsPanel::ShowIfKnown() {
    const bool known = FeatureController::IsFeatureUnlocked(Feature::Consumables) || IsAtNodeWithSlots();
    GetObject()->SetActive(known);
    return known;
}

void ConsumableSlotsPanel::Refresh() {
    // A hidden panel returns before the setup, so Initialised stays false and a later call makes
    // up for it.
    if (initialising_ || !ShowIfKnown()) return;
    if (Initialised) return ShowSlots();

    initialising_ = true;  // setting the default equipment notifies this panel, too
    auto& equipment = DataLayer::Instance()->UserGameData->EquippedConsumables;
    // A list of any other length, say 0 or 2, is replaced as a whole rather than filled up.
    if (equipment->size() != 3) equipment = kDefaultEquipment;
    ShowSlots();
    // Belongs to the one-time part: listeners added again at a redraw could answer a single tap
    // several times.
    for (const auto& slot : ConsumablesSlots) slot->ConsumableSlotTapped.Add(this, &ConsumableSlotsPanel::OnSlotTapped);
    if (ConsumableSelectPopup) ConsumableSelectPopup->Initialise();
    initialising_ = false;
    Initialised = true;
}

void ConsumableSlotsPanel::ShowSlots() {
    const std::vector<unsigned>& equipment = DataLayer::Instance()->UserGameData->EquippedConsumables;
    // The shorter list sets the limit, so with 3 ids and 2 slots the third id isn't shown.
    for (size_t i = 0; i < std::min(ConsumablesSlots.size(), equipment.size()); ++i)
        ConsumablesSlots[i]->Initialise(equipment[i]);
}

void ConsumableSlotsPanel::OnSlotTapped(ConsumableSlotItem* slot) {
    if (ConsumableSelectPopup) ConsumableSelectPopup->Show(slot);
    PlayBattleSound(SoundEvent::BtnAlt);
}

void ConsumableSlotsPanel::GoToShop() {
    PlayBattleSound(SoundEvent::BtnAlt);
}

}  // namespace game
