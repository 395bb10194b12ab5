#pragma once
// How far the cascade has come, and what that is worth.

#include <vector>

#include "engine/ui/text.h"

namespace game {

class MeshFXColorPropertySetterAnimatable;

class CascadeMultiplierFX final : public engine::Component {
public:
    engine::Ref<engine::Text> ComboCounterText, CascadeMultiplierText;
    engine::Ref<MeshFXColorPropertySetterAnimatable> RingMeshColor;  // the ring around them
    std::vector<engine::Color> MultColors;                           // by cascade level
    void UpdateMultiplierText();

    DESCRIBE(CascadeMultiplierFX, base(Component),
             fields(ComboCounterText, CascadeMultiplierText, RingMeshColor, MultColors))
};

}  // namespace game
