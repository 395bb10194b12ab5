#pragma once
// Asks a player who has no key for a chest whether they want to buy keys. A second button can start the battle
// without a key, or lead to the arena, where keys can be won.

#include "shop/purchase_confirmation.h"

namespace game {

class KeyPurchaseBeforeBattlePopup final : public PurchaseConfirmation {
public:
    // Shows the chest of the battle that the player wants to start. With bossOrSide, there is no button to start the
    // battle without a key.
    void SetExtraDetails(int keyPackQuantity, const std::string& chestName, bool bossOrSide,
                         const std::string& cancelButtonText);
    // Shows a picture of keys instead of a chest.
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
