#pragma once
// Effects such as sparks, dust and splashes, which play once and then disappear. Their templates are in
// assets/templates/effects.
//
//   PlayEffect("fire_burst", stage_effects, at);          at a place on that layer
//   PlayEffect("ember_trail", stage_effects, {}, body);   emitted by the body, even if it moves
//
// The clips of a creature play effects by events:
//
//   { "at": 0.4, "call": "fx", "text": "dust" }       at its feet; "float": 1.5 puts it 1.5 body heights ahead
//   { "at": 0.5, "call": "impact", "float": 0.4 }     a hit of strength 0.4: the game halts briefly, the stage shakes

#include "engine/anim/skeleton.h"
#include "engine/scene/reference.h"

namespace engine {

// Returns null if there is no such effect, which is logged, or no layer.
Object* PlayEffect(std::string_view name, Object* layer, Vec2 at, Ref<Object> source = nullptr);

// Plays the effects that the clips of its object's Skeleton ask for, on the layer that the creature stands on.
class ActorEffects final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnEvent(ClipEvent event);
    void Play(const ClipEvent& effect);
    void Land(float strength);

    DESCRIBE(ActorEffects, base(Component))
};

}  // namespace engine
