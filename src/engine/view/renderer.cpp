/*
 * Draws sprites, particles and trails, and holds the list of enabled renderers and the material
 * values that they share by name. Each Draw gets its colour from Tint() and its sprite from
 * Graded(), then hands shapes to the painter in the space that DrawContext describes. Trails also
 * need LateUpdate, which records where the object has been; Draw only reads those places.
 */
#include "engine/view/renderer.h"

#include "engine/anim/particles.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas.h"

namespace engine {

REGISTER(SpriteRenderer, ParticleRenderer, TrailRenderer)

namespace {

const std::string kTint = "_TintColor", kFocalPosition = "_FocalPosition";

std::vector<Renderer*>& ShownRenderers() {
    // Never destroyed, so that renderers which go away while the program ends can still take
    // themselves off the list.
    static auto* all = new std::vector<Renderer*>;
    return *all;
}

OrderedMap<std::string, MaterialValues>& SharedValues() {
    static auto* shared = new OrderedMap<std::string, MaterialValues>;
    return *shared;
}

// Without this, tints and lookup tables set before a reload would still apply after it. References
// from Shared() don't survive it.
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
    // Asking for an unknown name adds an empty entry, so the reference can be filled in.
    return SharedValues()[name];
}

// ---- Renderer ----

const std::vector<Renderer*>& Renderer::Active() {
    return ShownRenderers();
}
void Renderer::OnEnable() {
    ShownRenderers().push_back(this);
}
void Renderer::OnDisable() {
    std::erase(ShownRenderers(), this);
}

void Renderer::SetSortingLayer(std::string name) {
    sorting_layer_ = std::move(name);
    // Kept next to the name, so the two must change together.
    layer_index_ = engine::SortingLayerIndex(sorting_layer_);
}

const MaterialValues& Renderer::Overrides() const {
    static const MaterialValues none;
    return overrides_ ? *overrides_ : none;
}

void Renderer::SetOverrides(const MaterialValues& values) {
    // Keeps a copy, so later changes to the caller's values need another call. Empty values are
    // stored as null, for which Overrides() returns a shared empty object.
    overrides_ = values.IsEmpty() ? nullptr : std::make_unique<MaterialValues>(values);
}

// The factors multiply: an opaque renderer without a material, with an override of alpha 0.5 in a
// group of alpha 0.5, is drawn at 0.25.
engine::Color Renderer::Tint(const DrawContext& context) const {
    engine::Color tint = color_ * Overrides().GetColor(kTint);
    if (!material_.empty()) tint = tint * MaterialValues::Shared(material_).GetColor(kTint);
    tint.a *= context.alpha;
    return tint;
}

engine::Sprite Renderer::Graded(const engine::Sprite& sprite) const {
    return material_.empty() ? sprite : sprite.WithColorsOf(MaterialValues::Shared(material_).GetTexture("_LUT"));
}

// ---- Sprites ----

// Returns the place of a sprite that is a little larger than the window through which it is seen.
Rect SpriteRenderer::BehindWindow(Rect window, Vec3 focal_position) const {
    constexpr float kRelativeSize = 1.3f, kParallax = 0.2f;
    // room is how far the sprite sticks out on each side. A window 100 wide gets a sprite 130 wide
    // and 15 of room, so a focal point 50 away shifts it by 10, and one 100 away by 15 instead of
    // 20. The limit keeps the sprite's edge from showing in the window.
    const Vec2 size = Vec2{window.width, window.height} * kRelativeSize, room = size * ((1 - 1 / kRelativeSize) / 2);
    const Vec2 focus = (GetObject()->WorldMatrix().Inverse() * focal_position).XY() * kParallax;
    const Vec2 center =
        window.Center() + Vec2{std::clamp(focus.x, -room.x, room.x), std::clamp(focus.y, -room.y, room.y)};
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

void SpriteRenderer::Draw(Painter& painter, const DrawContext& context) const {
    if (!sprite_) return;
    // The pivot lies at the origin, so flipping mirrors the sprite about its pivot.
    const Vec2 size = Size(), corner = -(size * sprite_.Pivot());
    const Affine flipped = context.place * Affine::Scaled(flipped_x_ ? -1 : 1, flipped_y_ ? -1 : 1);
    const Rect area{corner.x, corner.y, size.x, size.y};
    Paint paint(Tint(context), additive_);
    paint.between_pixels = true;
    if (const MaterialValues& values = Overrides(); values.GetFloat("_Outline") > 0) {
        // Drawn before the sprite, which covers all but the rim. As a white shape it takes on the
        // outline's colour alone, and its alpha follows the sprite's, so both fade together.
        Paint outline(values.GetColor("_OutlineColor"));
        outline.tint.a *= paint.tint.a;
        outline.white = 1;
        outline.between_pixels = true;
        const float width = values.GetFloat("_OutlineSize", 1);
        for (int side = 0; side < 8; ++side) {  // draws the sprite's shape, shifted in eight directions
            const float angle = float(side) * kPi / 4;
            const Vec2 away = Vec2{std::cos(angle), std::sin(angle)} * width;
            painter.Draw(sprite_, Rect{area.x + away.x, area.y + away.y, area.width, area.height}, flipped, outline);
        }
    }
    paint.white = white_;
    if (!Overrides().Has(kFocalPosition)) return painter.Draw(Graded(sprite_), area, flipped, paint);
    // The sprite is larger than its rectangle here, and the clip cuts off what sticks out. Each
    // PushClip needs its PopClip, or later drawing would be cut off too.
    painter.PushClip(area, flipped);
    painter.Draw(Graded(sprite_), BehindWindow(area, Overrides().GetVector(kFocalPosition)), flipped, paint);
    painter.PopClip();
}

// ---- Particles ----

void ParticleRenderer::Draw(Painter& painter, const DrawContext& context) const {
    auto* particles = GetObject()->Get<Particles>();
    if (!particles || !sprite) return;
    // Particles in the world have world positions, but sizes in canvas units, which unit converts.
    const Affine& space = particles->in_world ? context.world : context.place;
    const float unit = particles->in_world ? context.unit : 1;
    Paint paint(Tint(context), additive);
    paint.between_pixels = true;
    // Kept apart, because the loop overwrites paint.tint for each particle.
    const engine::Color tint = paint.tint;
    const engine::Sprite graded = Graded(sprite);
    for (const Particle& particle : particles->Live()) {
        float angle = particle.angle, length = 1;
        // A particle at rest has no direction of flight and keeps its own angle. At speed 200 and
        // stretch 0.1, a particle 20 wide flies 20 and is drawn at twice its length.
        if (const float speed = stretch > 0 ? Length(particle.velocity.XY()) : 0; speed > 0) {
            angle = std::atan2(particle.velocity.y, particle.velocity.x) * kToDegrees;
            length += speed * stretch / std::max(sprite.Size().x * particle.size * unit, 1.0f);
        }
        const float size = particle.size * unit;
        paint.tint = particle.color * tint;
        // Applies from right to left: stretched along its own x axis, then turned, then moved.
        painter.Draw(graded,
                     space * Affine::Moved(particle.position.XY()) * Affine::Rotated(angle) *
                         Affine::Scaled(size * length, size),
                     paint);
    }
}

// ---- Trails ----

void TrailRenderer::LateUpdate() {
    for (Place& place : places_) place.age += Clock::Delta();
    // Places leave before they reach the age of life, so the factor 1 - age / life in Draw stays
    // above 0.
    std::erase_if(places_, [this](const Place& place) { return place.age >= life; });
    const Vec3 here = GetObject()->Position();
    // An object at rest adds no places, so its trail runs out.
    if (places_.empty() || places_.back().at != here) places_.push_back({here, 0});
}

void TrailRenderer::OnDisable() {
    Renderer::OnDisable();
    // Otherwise a trail enabled again elsewhere would stretch from the old place to the new one.
    Forget();
}

void TrailRenderer::Draw(Painter& painter, const DrawContext& context) const {
    if (places_.size() < 2 || !sprite) return;
    // One buffer for all trails, so Draw must not run on two threads at once.
    static std::vector<MeshPiece> pieces;
    pieces.clear();
    const engine::Color tint = Tint(context);
    const float half = sprite.Size().y * width / 2 * Length(context.place.up);
    // Returns the two border points at place i, at right angles to the line between its
    // neighbours; at either end, the place stands in for the missing neighbour. With half at 10
    // and half of its life over, they lie 5 from the middle. Pieces that meet share these points,
    // so the band has no gaps.
    const auto edge = [&](size_t i) {
        const Vec2 at = context.world * places_[i].at.XY();
        const Vec2 before = context.world * places_[i > 0 ? i - 1 : 0].at.XY();
        const Vec2 after = context.world * places_[std::min(i + 1, places_.size() - 1)].at.XY();
        const Vec2 way = Normalized(after - before), side = Vec2{-way.y, way.x} * (half * (1 - places_[i].age / life));
        return std::pair(at + side, at - side);
    };
    for (size_t i = 0; i + 1 < places_.size(); ++i) {
        const auto [above, below] = edge(i);
        const auto [next_above, next_below] = edge(i + 1);
        // Position along the sprite: 1, its right end, for a place of age 0, falling towards 0
        // with age.
        const float from = 1 - places_[i].age / life, to = 1 - places_[i + 1].age / life;
        pieces.push_back({{{below, {from, 0}, tint},
                           {above, {from, 1}, tint},
                           {next_above, {to, 1}, tint},
                           {next_below, {to, 0}, tint}}});
    }
    // The corners carry the tint already, so the paint gets none.
    painter.Draw(Graded(sprite), pieces, Paint({}, additive));
}

}  // namespace engine
