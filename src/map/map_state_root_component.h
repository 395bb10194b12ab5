#pragma once
// The root of the map's screen. MapManager loads the scenes of the chapters. If assets/states.json sets PreloadContent
// for the map, devices with enough memory preload the bundles of all chapters that the player has reached, and keep
// them until the game reloads.

#include "engine/scene/bundle.h"
#include "navigation/state_root_component.h"

namespace game {

class MapStateRootComponent final : public StateRootComponent {
public:
    engine::OrderedMap<std::string, std::shared_ptr<engine::Bundle>> LoadedMaps;  // by scene name

    engine::Async<void> LoadAsync(bool isPreloading) override;
    void Unload() override;

    DESCRIBE(MapStateRootComponent, base(StateRootComponent))
};

}  // namespace game
