/*
 * Stores in the item what a later tap needs, and shows or hides the pop-up through ShowMessage().
 */
#include "frame/inventory/inventory_item.h"

#include "content/localisation/localise_count.h"
#include "online/message_popup.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(InventoryItem, InspectItemPopup)

void InventoryItem::Initialise(int amount, int rewardType, unsigned pid) {
    // Only the text is shortened; Quantity keeps the exact number.
    if (Amount) Amount->SetContent(WriteShortly(amount));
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
