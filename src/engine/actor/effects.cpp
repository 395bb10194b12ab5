/*
 * Turns clip events into effects and impacts. While enabled, the component listens to the Skeleton
 * on its own object: an "fx" event copies a template into the layer two levels above, and an
 * "impact" event slows the clock and shakes the stage.
 */
#include "engine/actor/effects.h"

#include "engine/anim/particles.h"
#include "engine/anim/stage.h"
#include "engine/scene/template.h"

namespace engine {

REGISTER(ActorEffects)

Object* PlayEffect(std::string_view name, Object* layer, Vec2 at, Ref<Object> source) {
    Object* original = Template::Load("effects/" + std::string(name));
    if (!original || !layer) return nullptr;
    Object* effect = Copy(original, layer);
    effect->SetLocalPosition(at);
    for (Particles* particles : effect->GetAllInChildren<Particles>()) {
        particles->source = source;
        if (particles->follows && particles->plays) particles->Play(false);  // restart: they began without a source
    }
    return effect;
}

void ActorEffects::OnEnable() {
    if (auto* skeleton = Get<Skeleton>()) skeleton->event.Add(this, &ActorEffects::OnEvent);
}
void ActorEffects::OnDisable() {
    if (auto* skeleton = Get<Skeleton>()) skeleton->event.Remove(this, &ActorEffects::OnEvent);
}

void ActorEffects::OnEvent(ClipEvent event) {
    if (event.call == "fx") Play(event);
    if (event.call == "impact") Land(event.value);
}

void ActorEffects::Play(const ClipEvent& effect) {
    const Object* body = GetObject();
    Object* actor = body->Parent();
    Object* layer = actor ? actor->Parent() : nullptr;
    if (!layer) return;
    const Matrix to_layer = layer->WorldMatrix().Inverse();
    // x comes from the middle of the body, y from the origin of its parent, so dust stays on the
    // ground while the body moves within that parent.
    const Vec3 middle = to_layer * (body->WorldMatrix() * Vec3(body->Extent().Center()));
    const Vec3 ground = to_layer * actor->WorldMatrix().origin;
    const auto* skeleton = Get<Skeleton>();
    // With value 1.5 and height 200, x shifts by -300, or by 300 if the skeleton is mirrored.
    const float ahead = effect.value * skeleton->height * (skeleton->Mirrored() ? 1.0f : -1.0f);
    PlayEffect(effect.text, layer, {middle.x + ahead, ground.y}, GetObject());
}

void ActorEffects::Land(float strength) {
    // Strength 0.4 gives 0.04 + 0.032 = 0.072 here. A full hurry skips the slowdown but not the
    // shake.
    if (Animated::GetHurry() != Animated::Hurry::Everything) Clock::Slow(0.02f, 0.04f + 0.08f * strength);
    if (auto* stage = GetObject()->GetInParents<Stage>()) stage->Shake(strength);
}

}  // namespace engine
