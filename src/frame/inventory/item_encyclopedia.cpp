/*
 * Fills a panel with copies of one item template and unlocks them by effect. Add() has to come
 * before UnlockItem() for an effect, because new items start locked and an unknown effect is
 * ignored.
 */
#include "frame/inventory/item_encyclopedia.h"

#include <algorithm>

#include "engine/scene/template.h"

namespace game {

REGISTER(ItemEncyclopediaItem, ItemEncyclopedia)

void ItemEncyclopediaItem::SetUnlocked(bool unlocked) {
    if (Icon) Icon->SetEnabled(unlocked);
    if (Unlocked) Unlocked->SetEnabled(unlocked);
    if (Locked) Locked->SetEnabled(!unlocked);
}

ItemEncyclopediaItem* ItemEncyclopedia::Add(std::string effect, const engine::Sprite& icon) {
    ItemEncyclopediaItem* item = engine::Copy(ItemPrefab, Place);
    if (!item) return nullptr;
    item->Effect = std::move(effect);
    item->SetIcon(icon);
    item->Lock();
    Items.emplace_back(item);
    return item;
}

void ItemEncyclopedia::UnlockItem(std::string_view ItemEffect) {
    // Items that no longer exist are skipped. If two share an effect, only the first is unlocked.
    const auto found =
        std::ranges::find_if(Items, [&](const auto& item) { return item && item->Effect == ItemEffect; });
    if (found != Items.end()) (*found)->Unlock();
}

}  // namespace game
