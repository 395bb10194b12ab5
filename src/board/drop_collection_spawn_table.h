#pragma once
// Which drops a board spawns where battles fix that.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class DropCollectionSpawnTable final : public MonoSingleton<DropCollectionSpawnTable> {
public:
    void LoadTableAsync() { NOT_BUILT("fixed drops"); }

    DESCRIBE(DropCollectionSpawnTable)
};

}  // namespace game
