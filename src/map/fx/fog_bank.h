#pragma once
// Dark clouds behind the node of a boss. Their fog controller says how dense they are.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"
#include "map/fx/area_fog_controller.h"

namespace game {

class FogBank final : public engine::Renderer {
public:
    engine::Ref<AreaFogController> fog;
    float width = 420, height = 230;  // land units

    void OnStart() override;
    void Draw(engine::Painter& painter, const DrawContext& context) const override;

    DESCRIBE(FogBank, base(Renderer), fields(fog, width, height))
};

}  // namespace game
