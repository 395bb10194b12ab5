#pragma once
// The player has no key left, and is about to miss a chest. He can buy keys, or go without.

#include "shop/purchase_confirmation.h"

namespace game {

class KeyPurchaseBeforeBattlePopup final : public PurchaseConfirmation {
public:
    // With the chest of the battle that he wants to begin. Great battles can't be fought without a key.
    void SetExtraDetails(int keyPackQuantity, const std::string& chestName, bool bossOrSide,
                         const std::string& cancelButtonText);
    // Or with a picture of keys.
    void SetExtraDetails(int keyPackQuantity, const engine::Sprite& icon, const std::string& cancelButtonText);

    DESCRIBE(KeyPurchaseBeforeBattlePopup, base(PurchaseConfirmation),
             fields(BattleAnywayButton, ChestContainer, KeyContainer, KeyPackBuyButtonTitle, ChestImage, KeyImage,
                    CancelButtonText))

private:
    void Show(int keyPackQuantity, const std::string& cancelButtonText, bool with_chest);

    engine::Ref<engine::Object> BattleAnywayButton, ChestContainer, KeyContainer;
    engine::Ref<engine::Text> KeyPackBuyButtonTitle, CancelButtonText;
    engine::Ref<engine::Image> ChestImage, KeyImage;
};

}  // namespace game
