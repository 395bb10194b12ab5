/*
 * Splits the effect of a collected block into virtual steps: choose the particle kind, get an
 * attractor, set its destination, bind events, activate and release. The base class holds the
 * state these steps share, chiefly the particle kind and the attractor. Subclasses override just
 * the steps in which their blocks differ: healing and danger zone blocks change the kind alone,
 * elemental blocks the attractor, and currency blocks several steps.
 */
#pragma once
// Effects of collected blocks whose particles fly to the team whose turn it is, or to the battle's chest.

#include "board/fx/collection_vfx_controller.h"
#include "board/fx/procedural_anim_pool.h"
#include "combat/hud/particle_attractor.h"
#include "content/types/vocabulary.h"

namespace game {

class CombatEffectVFXController : public AnimationDrivenVFXController {
public:
    // The type needs its game:: prefix here, because the field takes over the same name inside the
    // class.
    game::ParticleType ParticleType = game::ParticleType::Elemental;
    bool ParticleAtractorActive = false;
    engine::Ref<ParticleLerpAttractor> ParticleAttractor;
    engine::Ref<BoardCollectableBase> OwningCollectable;

    engine::Routine PlayProcessVFX(BoardCollectableBase* owningBlock) override;
    bool IsCollectionVFXActive() const override;
    void ForceCleanUp();
    virtual void SetParticleType(BoardCollectableBase* owningBlock);
    virtual void GetParticleAttractor();
    virtual engine::Routine ReleaseParticleAttractor(bool forceImmediate);
    virtual void SetDestination();
    virtual void BindEvents();
    virtual void Activate();
    virtual void ReleaseEvents();

    DESCRIBE(CombatEffectVFXController, base(AnimationDrivenVFXController))

private:
    void PlayArrivalVFX(ParticleLerpAttractor* sender, const ParticleLerpAttractor::ParticleLerpEventArgs& args);
};

class HealBlockVFXController final : public CombatEffectVFXController {
public:
    // Ignores the block, since the kind is fixed for this class.
    void SetParticleType(BoardCollectableBase*) override { ParticleType = game::ParticleType::Healing; }
    DESCRIBE(HealBlockVFXController, base(CombatEffectVFXController))
};

class DangerZoneBlockVFXController final : public CombatEffectVFXController {
public:
    void SetParticleType(BoardCollectableBase*) override { ParticleType = game::ParticleType::DangerZone; }
    DESCRIBE(DangerZoneBlockVFXController, base(CombatEffectVFXController))
};

class ElementalBlockVFXController final : public CombatEffectVFXController {
public:
    ElementType Element = ElementType::None;
    void GetParticleAttractor() override;
    // Static, so it works from its two arguments and can't read a controller's Element.
    static void SetVFXData(ParticleLerpAttractor* lerpAttractor, BlockType blockType);
    DESCRIBE(ElementalBlockVFXController, base(CombatEffectVFXController))
};

class CurrencyBlockVFXController final : public CombatEffectVFXController {
public:
    bool IsSoftCurrency = true;
    void SetParticleType(BoardCollectableBase* owningBlock) override;
    void GetParticleAttractor() override;
    // The empty bodies here and below replace the base steps, so a currency block sets no
    // destination through this step and binds no events that it would have to release.
    void SetDestination() override {}
    void BindEvents() override {}
    void Activate() override;
    void ReleaseEvents() override {}
    DESCRIBE(CurrencyBlockVFXController, base(CombatEffectVFXController), fields(IsSoftCurrency),
             optional(CollectionParticles))
};

}  // namespace game
