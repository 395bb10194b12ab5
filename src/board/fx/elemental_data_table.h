/*
 * Holds one record for each kind of block, with its sprites, its combat effect and the colour
 * gradients for its particles. The table is a component with a plain list of such records, and
 * GetElementalData is the way to reach one by block type. Callers get a pointer into the list
 * rather than a copy.
 */
#pragma once
// How the blocks of each colour look, at rest and in motion, and what they do in the fight.

#include <vector>

#include "content/types/effect_type.h"
#include "content/types/vocabulary.h"
#include "engine/core/object.h"
#include "engine/data/curve_fields.h"
#include "engine/scene/sprite_field.h"

namespace game {

// A record is pure data. A new one has the type Inactive and an Invalid effect, so it doesn't pass
// for a real block until both are filled in.
struct ElementData {
    // The prefix is needed because the field has the same name as its type.
    game::BlockType BlockType = game::BlockType::Inactive;
    EffectType CombatEffectType = EffectType::Invalid;
    engine::Sprite BlockSprite, GlowSprite, ProxySprite, DrainedSprite;
    engine::Color Push_EnergyAuraColor;

    // Colours over a particle's life.
    engine::ColorGradient InitialSpikeColours, SecondarySpikeColours, SparksColours, ShardColours, TrailColours,
        TrailParticleColours, GlowParticleColours, ImpactColours, ImpactParticleColours;
    // The prefixes here and below sort the gradients into four groups: Pull, PullProxy, Push and
    // PushProxy. Similar names in different groups, such as the BeamStart ones, are separate
    // values and have to be set separately.
    engine::ColorGradient Pull_InitialSpikeGradient, Pull_BlockChargedGradient, Pull_InfusionGradient,
        Pull_BeamStartGradient, Pull_BuildUpGlowGradient, Pull_ElectricShockwaveGradient;
    engine::ColorGradient PullProxy_BeamStart, PullProxy_ElectricShockwave, PullProxy_Infusion,
        PullProxy_BlockChargeWipe, PullProxy_BlockEdgeGlow, PullProxy_BlockCharged;
    engine::ColorGradient Push_BeamStartGradient, Push_ElectricShockwaveGradient, Push_ImpactForceGradient,
        Push_SparksGradient, Push_BamGradient, Push_ShockwaveGradient, Push_BlockChargedIntenseGradient;
    engine::ColorGradient PushProxy_InfusionGradient, PushProxy_AfterTurbulenceGradient, PushProxy_BlockChargeGradient,
        PushProxy_BeamStartGradient, PushProxy_BuildUpGlowGradient, PushProxy_ElectricShockwaveGradient;
    engine::ColorGradient CombatEffectColourGradient, CombatEffectTrailGradient;

    // Each field is listed by name, so a gradient added above must be added here too, or the
    // description won't include it.
    DESCRIBE(ElementData,
             fields(BlockType, CombatEffectType, BlockSprite, GlowSprite, ProxySprite, DrainedSprite,
                    Push_EnergyAuraColor, InitialSpikeColours, SecondarySpikeColours, SparksColours, ShardColours,
                    TrailColours, TrailParticleColours, GlowParticleColours, ImpactColours, ImpactParticleColours,
                    Pull_InitialSpikeGradient, Pull_BlockChargedGradient, Pull_InfusionGradient, Pull_BeamStartGradient,
                    Pull_BuildUpGlowGradient, Pull_ElectricShockwaveGradient, PullProxy_BeamStart,
                    PullProxy_ElectricShockwave, PullProxy_Infusion, PullProxy_BlockChargeWipe, PullProxy_BlockEdgeGlow,
                    PullProxy_BlockCharged, Push_BeamStartGradient, Push_ElectricShockwaveGradient,
                    Push_ImpactForceGradient, Push_SparksGradient, Push_BamGradient, Push_ShockwaveGradient,
                    Push_BlockChargedIntenseGradient, PushProxy_InfusionGradient, PushProxy_AfterTurbulenceGradient,
                    PushProxy_BlockChargeGradient, PushProxy_BeamStartGradient, PushProxy_BuildUpGlowGradient,
                    PushProxy_ElectricShockwaveGradient, CombatEffectColourGradient, CombatEffectTrailGradient))
};

class ElementalDataTable final : public engine::Component {
public:
    using ElementData = game::ElementData;
    // Keep one entry for each type: the search stops at the first match, so a later duplicate is
    // never found.
    std::vector<ElementData> ElementDataList;
    // The result is null for an unlisted type, so check it before use. It points into
    // ElementDataList, and adding or removing entries can leave it dangling.
    const ElementData* GetElementalData(BlockType type) const;

    DESCRIBE(ElementalDataTable, base(Component), fields(ElementDataList))
};

}  // namespace game
