#pragma once
// A small panel of effects: each shows its sign once the player knows it, and a lock until then. In the bag it has all
// provisions that there are.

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

// What the player has ever had in his bag, also when it is eaten up. Kept on this device.
namespace KnownProvisions {
void Note();  // what is there now
bool Contains(unsigned pid);
}  // namespace KnownProvisions

class ItemEncyclopedia final : public engine::Component {
public:
    std::vector<engine::Ref<ItemEncyclopediaItem>> Items;

    void Initialise() {}
    void UnlockItem(std::string_view ItemEffect);
    ItemEncyclopediaItem* Add(std::string effect, const engine::Sprite& icon);  // locked

    DESCRIBE(ItemEncyclopedia, base(engine::Component), fields(Items, ItemPrefab, Place))

private:
    engine::Ref<ItemEncyclopediaItem> ItemPrefab;
    engine::Ref<engine::Object> Place;
};

}  // namespace game
