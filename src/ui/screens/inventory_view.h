#pragma once
// The player's bag: all that he owns beside creatures.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class InventoryView final : public MonoSingleton<InventoryView> {
public:
    void Show() { NOT_BUILT("the bag"); }

    DESCRIBE(InventoryView)
};

}  // namespace game
