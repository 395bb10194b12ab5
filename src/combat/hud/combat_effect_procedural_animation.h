#pragma once
// Animations that carry an effect: an object flies to its target, the effect acts on arrival, and the animation ends.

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
    CEPAEvent CEPACompleteEvent;  // now the effect must act

    engine::Routine PlayAnimation();  // does nothing outside of a fight
    virtual engine::Routine PlayPreModiferAppicationAnimation() = 0;
    virtual engine::Routine PlayPostModiferAppicationAnimation() = 0;

    DESCRIBE(CombatEffectProceduralAnimation, base(Component), fields(EffectType))
};

// Moves one of the board's pooled objects along curves to its destination, even if the destination moves.
class TransformLerpCEPA : public CombatEffectProceduralAnimation {
public:
    engine::Ref<engine::Object> AnimatedObject;
    engine::Curve ProgressCurve, XOffsetCurve, YOffsetCurve;  // over the progress from 0 to 1
    float Speed = 10;                                         // world units per second
    engine::Ref<engine::Object> DestinationTransform;

    engine::Routine LerpToDestination();
    virtual void GetAnimatedObject(ParticleType type);  // replaces the current one
    void ReleaseAnimatedObject(ParticleType type);

    DESCRIBE(TransformLerpCEPA, base(CombatEffectProceduralAnimation),
             fields(ProgressCurve, XOffsetCurve, YOffsetCurve, Speed))
};

}  // namespace game
