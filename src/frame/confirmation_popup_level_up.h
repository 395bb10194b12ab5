#pragma once
// A question before a creature levels up, which no screen asks at present. Shows the cost in stones of its element, in
// Odd Stones and in coins, and what the player has of each.

#include "shop/purchase_confirmation.h"

namespace game {

class ConfirmationPopupLevelUp final : public PurchaseConfirmation {
public:
    // `element` is an ElementType. The other parameters are the cost and what the player has, for each currency. Odd
    // Stones (wc) are hidden if none are needed.
    void SetExtraDetails(int element, int elemCost, int elemTotal, int wcCost, int wcTotal, int scCost, int scTotal);

    DESCRIBE(ConfirmationPopupLevelUp, base(PurchaseConfirmation),
             fields(ElementIcon, Wildcards, Element, Wildcard, SC),
             optional(Cost, CurrencyIconImage, MsgText, NoCostText, SystemButtonHandler))

private:
    engine::Ref<engine::Image> ElementIcon;
    engine::Ref<engine::Object> Wildcards;
    engine::Ref<engine::Text> Element, Wildcard, SC;
};

}  // namespace game
