/*
 * Fills in the details of a popup that sells a key pack, with either a chest or a picture of keys.
 * Both SetExtraDetails() first call Show(), which sets the shared texts and switches between the
 * two containers, and then set their own image. Parts that aren't set are skipped.
 */
#include "rewards/key_purchase_before_battle_popup.h"

#include "content/localisation/localise.h"
#include "rewards/chests/chest_system.h"

namespace game {

REGISTER(KeyPurchaseBeforeBattlePopup)

void KeyPurchaseBeforeBattlePopup::SetExtraDetails(int keyPackQuantity, const std::string& chestName, bool bossOrSide,
                                                   const std::string& cancelButtonText) {
    Show(keyPackQuantity, cancelButtonText, true);
    if (ChestImage) ChestImage->SetSprite(ChestSystem::Instance()->GetChestIcon(chestName));
    // The other overload doesn't touch this button, so there it stays as it was.
    if (BattleAnywayButton) BattleAnywayButton->SetActive(!bossOrSide);
}

void KeyPurchaseBeforeBattlePopup::SetExtraDetails(int keyPackQuantity, const engine::Sprite& icon,
                                                   const std::string& cancelButtonText) {
    Show(keyPackQuantity, cancelButtonText, false);
    if (KeyImage) KeyImage->SetSprite(icon);
}

void KeyPurchaseBeforeBattlePopup::Show(int keyPackQuantity, const std::string& cancelButtonText, bool with_chest) {
    if (KeyPackBuyButtonTitle) KeyPackBuyButtonTitle->SetContent(Localise("LOC_BSELECT_KEYS_GET", keyPackQuantity));
    // An empty id leaves the button's present text alone.
    if (CancelButtonText && !cancelButtonText.empty()) CancelButtonText->SetContent(Localise(cancelButtonText));
    if (ChestContainer) ChestContainer->SetActive(with_chest);
    if (KeyContainer) KeyContainer->SetActive(!with_chest);
}

}  // namespace game
