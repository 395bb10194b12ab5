#pragma once
// Shows the combo count and the damage multiplier of a cascade.

#include <vector>

#include "engine/ui/text.h"

namespace game {

class MeshFXColorPropertySetterAnimatable;

class CascadeMultiplierFX final : public engine::Component {
public:
    engine::Ref<engine::Text> ComboCounterText, CascadeMultiplierText;
    engine::Ref<MeshFXColorPropertySetterAnimatable> RingMeshColor;  // the ring around both texts
    std::vector<engine::Color> MultColors;                           // by cascade level
    void UpdateMultiplierText();

    DESCRIBE(CascadeMultiplierFX, base(Component),
             fields(ComboCounterText, CascadeMultiplierText, RingMeshColor, MultColors))
};

}  // namespace game
