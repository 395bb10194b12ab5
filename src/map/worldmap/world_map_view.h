#pragma once
// The overview of the world: all chapters one above the other.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class WorldMapView final : public MonoSingleton<WorldMapView> {
public:
    void StopScrolling() { NOT_BUILT("the overview of the world"); }

    DESCRIBE(WorldMapView)
};

}  // namespace game
