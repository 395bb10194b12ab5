#pragma once
// Tints an object with the light that probes have recorded in its part of the land (see
// map/fx/map_section_reveal_controller.h).

#include "map/fx/map_section_reveal_controller.h"

namespace game {

class HubBuildingLightingController final : public engine::Component, public ICustomLightProbeReceiver {
public:
    std::vector<LightProbe> SavedProbes;

    void ApplyProbeData(const std::vector<LightProbe>& probes) override;
    void OnStart() override { ApplyProbeData(SavedProbes); }  // for probes that came before there was a renderer

    DESCRIBE(HubBuildingLightingController, base(engine::Component))
};

}  // namespace game
