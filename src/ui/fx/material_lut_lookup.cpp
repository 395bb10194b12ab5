/*
 * Checks a lookup table and sets it as a texture on shared materials, so everything drawn with
 * them changes.
 */
#include "ui/fx/material_lut_lookup.h"

#include "engine/base/log.h"
#include "engine/view/material_values.h"

namespace game {

REGISTER(MaterialLUTLookup)

bool MaterialLUTLookup::ValidDimensions(const engine::Sprite& table) {
    if (!table || table.Content()->IsShape()) return false;
    const engine::Vec2 size = table.Content()->size;
    // The table is a row of square slices, as many as they are high: 1024 x 32 fits, as 32 * 32 =
    // 1024.
    return size.x == size.y * size.y;
}

void MaterialLUTLookup::ConvertAndApply() {
    if (LUT && !ValidDimensions(LUT)) {  // the materials keep the previous table
        engine::LogWarning("The given 2D texture " + LUT.Name() + " cannot be used as a 3D LUT.");
        return;
    }
    for (const std::string& material : Materials)
        if (!material.empty()) engine::MaterialValues::Shared(material).SetTexture("_LUT", LUT);
}

}  // namespace game
