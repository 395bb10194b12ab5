#include "map/hub/hub_building_lighting_controller.h"

#include "engine/view/renderer.h"

namespace game {

REGISTER(HubBuildingLightingController)

// Pictures are flat, so only the light that comes evenly from all sides matters: the first coefficient.
void HubBuildingLightingController::ApplyProbeData(const std::vector<LightProbe>& probes) {
    SavedProbes = probes;
    auto* picture = Get<engine::Renderer>();
    if (!picture || SavedProbes.empty()) return;
    float light[LightProbe::kChannels] = {};
    for (const LightProbe& probe : SavedProbes)
        for (int channel = 0; channel < LightProbe::kChannels; ++channel)
            light[channel] += probe.values[channel][0] / float(SavedProbes.size());
    engine::MaterialValues values = picture->Overrides();
    values.SetColor("_TintColor", engine::Color(light[0], light[1], light[2]));
    picture->SetOverrides(values);
}

}  // namespace game
