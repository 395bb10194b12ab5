#pragma once
// Which view of the player's creatures opens next, and which creature it shows first.

#include "core/base/singleton.h"

namespace game {

DESCRIBED_ENUM(CollectionState, OwnedMonsters, MonsterDex)

class MonsterCollectionSystem final : public MonoSingleton<MonsterCollectionSystem> {
public:
    CollectionState State = CollectionState::OwnedMonsters;
    unsigned InventoryItemPID = 0;  // a creature's, or that of the wild token of a rarity

    DESCRIBE(MonsterCollectionSystem)
};

}  // namespace game
