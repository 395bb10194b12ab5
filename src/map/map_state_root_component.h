#pragma once
// Where the map hangs among the screens. Its content are the chapters' scenes, which the MapManager loads. A device
// with room for it gets the bundles of all chapters that the player has been to after the start, and keeps them.

#include "engine/scene/bundle.h"
#include "navigation/state_root_component.h"

namespace game {

class MapStateRootComponent final : public StateRootComponent {
public:
    engine::OrderedMap<std::string, std::shared_ptr<engine::Bundle>> LoadedMaps;  // by name of the scene

    engine::Async<void> LoadAsync(bool isPreloading) override;
    void Unload() override;

    DESCRIBE(MapStateRootComponent, base(StateRootComponent))
};

}  // namespace game
