#pragma once
// Tints an object in the light of the part of the land where it stands, which the probes there have recorded (see
// map/fx/map_section_reveal_controller.h).

#include "map/fx/map_section_reveal_controller.h"

namespace game {

class HubBuildingLightingController final : public engine::Component, public ICustomLightProbeReceiver {
public:
    std::vector<LightProbe> SavedProbes;

    void ApplyProbeData(const std::vector<LightProbe>& probes) override;
    void OnStart() override { ApplyProbeData(SavedProbes); }  // applies probes that came before the start

    DESCRIBE(HubBuildingLightingController, base(engine::Component))
};

}  // namespace game
