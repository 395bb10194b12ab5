#pragma once
// Sparks, dust, splashes: templates in assets/templates/effects that play once and go.
//
//   PlayEffect("fire_hit", stage_effects, at);            at a place on that layer
//   PlayEffect("ember_trail", stage_effects, {}, body);   out of the body, wherever it goes
//
// The clips of a creature have theirs as events:
//
//   { "at": 0.4, "call": "fx", "text": "dust" }       at its feet; with "float": 1.5, that many of its heights ahead
//   { "at": 0.5, "call": "impact", "float": 0.4 }     a blow lands: time stops for an instant, and the stage shakes

#include "engine/anim/skeleton.h"
#include "engine/scene/reference.h"

namespace engine {

// None, and a log line, when there is no such effect.
Object* PlayEffect(std::string_view name, Object* layer, Vec2 at, Ref<Object> source = nullptr);

// Beside a skeleton: makes what its clips cause, on the layer that the creature stands on.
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
