/*
 * Stores what an inventory entry holds and shows its amount, and opens or closes the popup for
 * inspecting an item.
 */
#include "ui/inventory/inventory_item.h"

#include "data/util/time_text.h"
#include "persistence/message_popup.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(InventoryItem, InspectItemPopup)

void InventoryItem::Initialise(int amount, int rewardType, unsigned pid) {
    // The label is optional; the values below are stored even without it.
    if (Amount) Amount->SetContent(UtilityMethods::GetLocalisedNumberAbbreviation(amount));
    PID = pid;
    Quantity = amount;
    RewardType = rewardType;
}

void InspectItemPopup::Show() {
    ShowMessage(GetObject());
}

void InspectItemPopup::Hide() {
    ShowMessage(GetObject(), false);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
}

}  // namespace game
