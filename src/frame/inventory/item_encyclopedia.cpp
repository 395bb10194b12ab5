#include "frame/inventory/item_encyclopedia.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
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
    const auto found =
        std::ranges::find_if(Items, [&](const auto& item) { return item && item->Effect == ItemEffect; });
    if (found != Items.end()) (*found)->Unlock();
}

// ---- KnownProvisions ----

namespace {

constexpr const char* kKnown = "Bag_Known_PIDs";

std::vector<std::string> Known() {
    return engine::Split(engine::Preferences::GetText(kKnown), ',', engine::Empty::Drop);
}

}  // namespace

void KnownProvisions::Note() {
    const auto purse = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData;
    if (!purse || !ContentLayer::GetTable<ContentConsumableData>()) return;
    std::vector<std::string> known = Known();
    const size_t before = known.size();
    for (const auto& [pid, row] : ContentLayer::GetTableContents<ContentConsumableData>()) {
        const std::string name = engine::ToText(pid);
        if (purse->GetCurrency(ZXObjectType::Consumable, pid) > 0 && !engine::Contains(known, name))
            known.push_back(name);
    }
    if (known.size() != before) engine::Preferences::SetText(kKnown, engine::Join(known, ","));
}

bool KnownProvisions::Contains(unsigned pid) {
    return engine::Contains(Known(), engine::ToText(pid));
}

}  // namespace game
