#pragma once
// For a thing that stands in the light of a part of the land (see map/fx/map_section_reveal_controller.h): it takes on
// the colour that the probes there have seen.

#include "map/fx/map_section_reveal_controller.h"

namespace game {

class HubBuildingLightingController final : public engine::Component, public ICustomLightProbeReceiver {
public:
    std::vector<LightProbe> SavedProbes;

    void ApplyProbeData(const std::vector<LightProbe>& probes) override;
    void OnStart() override { ApplyProbeData(SavedProbes); }  // what it had is drawn

    DESCRIBE(HubBuildingLightingController, base(engine::Component))
};

}  // namespace game
