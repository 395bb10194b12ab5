/*
 * Turns the state of a node into colours and draws its disc with them. SetState picks a target
 * look, which is applied at once or approached by the Blend routine, and UpdateMaterial hands the
 * result to the renderer on the same object. MapNodeModel reads the glow back from those material
 * values when it draws, so the two classes share no other state.
 */
#include "map/fx/map_node_material_controller.h"

#include "engine/anim/endless.h"
#include "engine/core/clock.h"
#include "map/land/land.h"

namespace game {

using engine::Color;
using engine::Lerp;
using engine::Paint;

REGISTER(MapNodeModel, MapNodeMaterialController)

void MapNodeMaterialController::SetState(DisplayState newState, bool instant) {
    CurrentState = newState;
    target_ = LookOf(newState);
    // The number of the state serves as a measure of progress for Blend, so the order of the enum
    // affects how long a transition takes.
    blend_target_ = float(newState);
    if (!instant && GetObject()->ActiveInHierarchy()) {
        // A running blend follows the new target, so a second one isn't needed.
        if (!is_blending_) Start(Blend());
        return;
    }
    // Used for instant changes and for inactive objects. If a blend is running, it finds no
    // distance left and ends on its next pass.
    current_ = target_;
    blend_current_ = blend_target_;
    UpdateMaterial();
}

MapNodeMaterialController::Look MapNodeMaterialController::LookOf(DisplayState state) const {
    switch (state) {
        case DisplayState::Locked:
            // The last two numbers are ReflectionPower and Metallic. With the default colours,
            // Locked and Completed have a glow alpha of 0, so Draw gives them no halo.
            return {LockedTintColor, LockedGlowColor, 1.3f, 1};
        case DisplayState::Active:
            return {ActiveTintColor, ActiveGlowColor, 1.5f, 0.1f};
        case DisplayState::Completed:
            return {CompletedTintColor, CompletedGlowColor, 1.5f, 0.1f};
        default:
            return {AcedTintColor, AcedGlowColor, 2, 0.8f};
    }
}

engine::Routine MapNodeMaterialController::Blend() {
    for (is_blending_ = true; is_blending_; co_await engine::NextFrame()) {
        const float part = engine::Clock::Delta() * BlendSpeed;
        // One number decides for the whole look, since all parts move by the same share. From
        // Active to Aced the distance is 2, which at 60 frames per second and a speed of 8 takes
        // about 38 frames to fall below 0.01.
        if (std::abs(blend_current_ - blend_target_) > 0.01f) {
            current_ = {Lerp(current_.Tint, target_.Tint, part), Lerp(current_.Glow, target_.Glow, part),
                        Lerp(current_.ReflectionPower, target_.ReflectionPower, part),
                        Lerp(current_.Metallic, target_.Metallic, part)};
            blend_current_ = Lerp(blend_current_, blend_target_, part);
        } else {
            current_ = target_;
            blend_current_ = blend_target_;
            is_blending_ = false;
        }
        UpdateMaterial();
    }
}

void MapNodeMaterialController::UpdateMaterial() {
    auto* model = Get<engine::Renderer>();
    if (!model) return;
    // Begins with empty values rather than the model's present ones, so all four have to be
    // written each time.
    engine::MaterialValues values;
    values.SetColor("_TintColor", current_.Tint);
    values.SetColor("_GlowColor", current_.Glow);
    values.SetFloat("_ReflectionPower", current_.ReflectionPower);
    values.SetFloat("_Metallic", current_.Metallic);
    model->SetOverrides(values);
}

void MapNodeModel::OnStart() {
    SetSortingOrder(MapLens::OrderAt(GetObject()->Position()));
}

void MapNodeModel::Draw(engine::Painter& painter, const DrawContext& context) const {
    const GroundPainter ground(painter);
    if (!ground) return;
    static const engine::Sprite halo = engine::Sprite::Parse("painted:glow"),
                                ring = engine::Sprite::Parse("painted:wave");
    const engine::Vec3 place = GetObject()->Position();
    const float time = engine::EndlessTime() + place.z, sight = Land::VisibilityAt(place);
    if (sight <= 0) return;
    // The default is fully transparent, so a disc without a glow value gets neither halo nor ring.
    engine::Color glow = Overrides().GetColor("_GlowColor", engine::Color(0, 0, 0, 0));
    glow.a *= sight;
    if (glow.a > 0.01f) {
        // The ring starts again about every 1.8 seconds. It grows from 0.93 to 1.95 times the
        // width while its alpha falls to 0, which hides the jump back.
        const float breath = 0.5f + 0.5f * std::sin(time * 3.2f), wave = engine::Wrap(time * 0.55f, 1);
        ground.Flat(halo, place, width * 2.7f, Paint(glow.WithAlpha(glow.a * (0.45f + 0.2f * breath)), true));
        ground.Flat(ring, place, width * (0.93f + 1.02f * wave),
                    Paint(glow.WithAlpha(glow.a * (1 - wave) * 0.75f), true));
    }
    engine::Color tint = Tint(context);
    tint.a *= sight;
    // Drawn last, so that the disc lies over the halo and ring. Its width follows the object's
    // scale, which theirs don't.
    ground.Flat(sprite, place, width * Length(GetObject()->WorldMatrix().right), Paint(tint), -14);
}

}  // namespace game
