#include "engine/actor/ground_shadow.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER(GroundShadow)

GroundShadow::GroundShadow() {
    SetTakesTaps(false);
    SetColor({0.05f, 0.02f, 0.15f, 0.75f});
}

void GroundShadow::LateUpdate() {
    if (!of) return;
    const Rect area = of->Extent();
    const Vec3 middle = area.Center();
    const Matrix rest = Matrix::Placed(of->LocalPosition(), of->LocalRotation(), of->LocalScale()),
                 now = of->LocalMatrix();
    const Vec3 way = now * middle - rest * middle;
    // The middle of a body that only stretches rises by up to this share of its height. Beyond that, the body jumps.
    constexpr float kStretch = 0.08f;
    const float up = Clamp01(way.y / std::max(area.height, 1.0f) - kStretch);
    const float wide = Length(now.right) / std::max(Length(rest.right), 0.001f) * (1 - 0.45f * up);
    const auto* body = of->Get<Graphic>();
    const float alpha = (1 - 0.6f * up) * of->PoseAlpha() * (body ? body->Color().a : 1);
    GetObject()->SetPose(this, {.offset = {way.x, 0}, .scale = {wide, wide}, .alpha = alpha});
}

void GroundShadow::Draw(Painter& painter, const Affine& place, engine::Color tint) {
    static const Sprite shade = Sprite::Parse("painted:puff");
    painter.Draw(shade, GetRect()->Area(), place, Color() * tint);
}

}  // namespace engine
