#pragma once
// Animations that carry an effect: a thing flies, the effect comes about when it arrives, and the rest plays out.

#include "board/fx/procedural_anim_pool.h"
#include "content/types/effect_type.h"
#include "engine/core/event.h"
#include "engine/data/curve_fields.h"
#include "engine/scene/reference.h"

namespace game {

class CombatEffectProceduralAnimation : public engine::Component {
public:
    struct CEPAEventArgs {
        game::EffectType EffectType = game::EffectType::Invalid;
    };
    using CEPAEvent = engine::Event<CombatEffectProceduralAnimation*, const CEPAEventArgs&>;

    game::EffectType EffectType = game::EffectType::Invalid;
    CEPAEvent CEPAStartedEvent;
    CEPAEvent CEPACompleteEvent;  // now the effect acts

    engine::Routine PlayAnimation();  // nothing outside a fight
    virtual engine::Routine PlayPreModiferAppicationAnimation() = 0;
    virtual engine::Routine PlayPostModiferAppicationAnimation() = 0;

    DESCRIBE(CombatEffectProceduralAnimation, base(Component), fields(EffectType))
};

// Moves one of the board's pooled things along curves to a place, wherever that goes.
class TransformLerpCEPA : public CombatEffectProceduralAnimation {
public:
    engine::Ref<engine::Object> AnimatedObject;
    engine::Curve ProgressCurve, XOffsetCurve, YOffsetCurve;  // over its way from 0 to 1
    float Speed = 10;                                         // units of the world a second
    engine::Ref<engine::Object> DestinationTransform;

    engine::Routine LerpToDestination();
    virtual void GetAnimatedObject(ParticleType type);  // in place of the one that it has
    void ReleaseAnimatedObject(ParticleType type);

    DESCRIBE(TransformLerpCEPA, base(CombatEffectProceduralAnimation),
             fields(ProgressCurve, XOffsetCurve, YOffsetCurve, Speed))
};

}  // namespace game
