#pragma once
// A small panel of effects: each shows its sign once the player knows it, and a lock until then.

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

    DESCRIBE(ItemEncyclopediaItem, base(engine::Component), fields(Effect, Icon, Locked, Unlocked))

private:
    void SetUnlocked(bool unlocked);

    engine::Ref<engine::Image> Icon, Locked, Unlocked;
};

class ItemEncyclopedia final : public engine::Component {
public:
    std::vector<engine::Ref<ItemEncyclopediaItem>> Items;

    void Initialise() {}
    void UnlockItem(std::string_view ItemEffect);

    DESCRIBE(ItemEncyclopedia, base(engine::Component), fields(Items))
};

}  // namespace game
