#include "engine/view/renderer.h"

#include "engine/anim/particles.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas.h"

namespace engine {

REGISTER(SpriteRenderer, ParticleRenderer)

namespace {

const std::string kTint = "_TintColor";

std::vector<Renderer*>& Shown() {
    static auto* all = new std::vector<Renderer*>;
    return *all;
}

OrderedMap<std::string, MaterialValues>& SharedValues() {
    static auto* shared = new OrderedMap<std::string, MaterialValues>;
    return *shared;
}

const bool reset = Loop::OnReload([] {
    SharedValues().Clear();
    MaterialValues::Global().Clear();
});

}  // namespace

MaterialValues& MaterialValues::Global() {
    static auto* global = new MaterialValues;
    return *global;
}
MaterialValues& MaterialValues::Shared(const std::string& name) {
    return SharedValues()[name];
}

// ---- Renderer ----

const std::vector<Renderer*>& Renderer::Active() {
    return Shown();
}
void Renderer::OnEnable() {
    Shown().push_back(this);
}
void Renderer::OnDisable() {
    std::erase(Shown(), this);
}

void Renderer::SetSortingLayer(std::string name) {
    sorting_layer_ = std::move(name);
    layer_index_ = engine::SortingLayerIndex(sorting_layer_);
}

const MaterialValues& Renderer::Overrides() const {
    static const MaterialValues none;
    return overrides_ ? *overrides_ : none;
}

void Renderer::SetOverrides(const MaterialValues& values) {
    overrides_ = values.IsEmpty() ? nullptr : std::make_unique<MaterialValues>(values);
}

engine::Color Renderer::Tint() const {
    engine::Color tint = color_ * Overrides().GetColor(kTint);
    if (!material_.empty()) tint = tint * MaterialValues::Shared(material_).GetColor(kTint);
    return tint;
}

// ---- Sprites ----

void SpriteRenderer::Draw(Painter& painter, const Affine& place) const {
    if (!sprite_) return;
    const Vec2 size = Size(), corner = -(size * sprite_.Pivot());
    const Affine flipped = place * Affine::Scaled(flipped_x_ ? -1 : 1, flipped_y_ ? -1 : 1);
    Paint paint(Tint(), additive_);
    paint.white = white_;
    paint.between_pixels = true;
    painter.Draw(sprite_, Rect{corner.x, corner.y, size.x, size.y}, flipped, paint);
}

// ---- Particles ----

void ParticleRenderer::Draw(Painter& painter, const Affine& place) const {
    auto* particles = GetObject()->Get<Particles>();
    if (!particles || !sprite) return;
    const engine::Color tint = Tint();
    for (const Particle& one : particles->Live()) {
        const Affine at =
            place * Affine::Moved(one.position.XY()) * Affine::Rotated(one.angle) * Affine::Scaled(one.size, one.size);
        Paint paint(one.color * tint, additive);
        paint.between_pixels = true;
        painter.Draw(sprite, at, paint);
    }
}

bool ParticleRenderer::StaysInWorld() const {
    const auto* particles = GetObject()->Get<Particles>();
    return particles && particles->in_world;
}

}  // namespace engine
