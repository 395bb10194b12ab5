#pragma once
// Colour grading: gives everything that is drawn with certain materials other colours, for example those of an evening.

#include "engine/core/object.h"
#include "engine/scene/sprite_field.h"

namespace game {

class MaterialLUTLookup final : public engine::Component {
public:
    std::vector<std::string> Materials;
    engine::Sprite LUT;  // the lookup table (see engine/draw/picture_look.h); empty: the materials' own colours

    void ConvertAndApply();  // call it after a change
    static bool ValidDimensions(const engine::Sprite& table);

    void OnEnable() override { ConvertAndApply(); }

    DESCRIBE(MaterialLUTLookup, base(engine::Component), fields(Materials, LUT), method(ConvertAndApply))
};

}  // namespace game
