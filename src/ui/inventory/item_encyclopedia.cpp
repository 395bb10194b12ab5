/*
 * Switches entries between their locked and unlocked images, looking them up by effect.
 */
#include "ui/inventory/item_encyclopedia.h"

#include <algorithm>

namespace game {

REGISTER(ItemEncyclopediaItem, ItemEncyclopedia)

void ItemEncyclopediaItem::SetUnlocked(bool unlocked) {
    if (Icon) Icon->SetEnabled(unlocked);
    if (Unlocked) Unlocked->SetEnabled(unlocked);
    if (Locked) Locked->SetEnabled(!unlocked);
}

void ItemEncyclopedia::UnlockItem(std::string_view ItemEffect) {
    // Skips empty references and unlocks just the first match. An unknown effect changes nothing.
    const auto found =
        std::ranges::find_if(Items, [&](const auto& item) { return item && item->Effect == ItemEffect; });
    if (found != Items.end()) (*found)->Unlock();
}

}  // namespace game
