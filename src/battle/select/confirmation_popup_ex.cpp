/*
 * Puts the icon and the name of the item into the pop-up, skipping an unset widget.
 */
#include "battle/select/confirmation_popup_ex.h"

namespace game {

REGISTER(ConfirmationPopupEx)

void ConfirmationPopupEx::SetExtraDetails(const engine::Sprite& itemIcon, const std::string& itemName) {
    if (Icon) Icon->SetSprite(itemIcon);
    if (IconInfo) IconInfo->SetContent(itemName);
}

}  // namespace game
