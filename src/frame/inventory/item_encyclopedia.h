#pragma once
// A panel of effects. Each shows its icon, or a lock. The bag uses it for all provisions.

#include <string_view>
#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/image.h"

namespace game {

class ItemEncyclopediaItem final : public engine::Component {
public:
    std::string Effect;

    void Unlock() { SetUnlocked(true); }
    void Lock() { SetUnlocked(false); }
    void SetIcon(engine::Sprite icon) {
        if (Icon) Icon->SetSprite(std::move(icon));
    }

    DESCRIBE(ItemEncyclopediaItem, base(engine::Component), fields(Effect, Icon, Locked, Unlocked),
             method(Unlock, Lock))

private:
    void SetUnlocked(bool unlocked);

    engine::Ref<engine::Image> Icon, Locked, Unlocked;
};

class ItemEncyclopedia final : public engine::Component {
public:
    std::vector<engine::Ref<ItemEncyclopediaItem>> Items;

    void Initialise() {}
    void UnlockItem(std::string_view ItemEffect);
    ItemEncyclopediaItem* Add(std::string effect, const engine::Sprite& icon);  // adds a locked item

    DESCRIBE(ItemEncyclopedia, base(engine::Component), fields(ItemPrefab, Place), optional(Items))

private:
    engine::Ref<ItemEncyclopediaItem> ItemPrefab;
    engine::Ref<engine::Object> Place;
};

}  // namespace game
