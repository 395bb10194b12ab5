#pragma once
// Asks before a creature grows: what it costs in stones of its element, in odd stones and in coins, and what there is.

#include "shop/purchase_confirmation.h"

namespace game {

class ConfirmationPopupLevelUp final : public PurchaseConfirmation {
public:
    // An ElementType; then the cost and what the player has, of each. Odd stones show only where some are needed.
    void SetExtraDetails(int element, int elemCost, int elemTotal, int wcCost, int wcTotal, int scCost, int scTotal);

    DESCRIBE(ConfirmationPopupLevelUp, base(PurchaseConfirmation),
             fields(ElementIcon, Wildcards, Element, Wildcard, SC))

private:
    engine::Ref<engine::Image> ElementIcon;
    engine::Ref<engine::Object> Wildcards;
    engine::Ref<engine::Text> Element, Wildcard, SC;
};

}  // namespace game
