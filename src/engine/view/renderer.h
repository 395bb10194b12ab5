#pragma once
// Components that draw sprites, particles and trails, in the world or within the user interface. Which cameras see them
// depends on the layer of their object (see scene/layers.h).
//
// On a canvas, a renderer is drawn at its object's place in the hierarchy, in the units of the canvas, and masks and
// groups above it apply. If it has a sorting layer or order of its own, that decides when it is drawn, but masks and
// groups still apply.

#include "engine/core/object.h"
#include "engine/draw/painter.h"
#include "engine/scene/sprite_field.h"
#include "engine/view/material_values.h"

namespace engine {

class Renderer : public Component {
public:
    // Renderers and canvases with the same camera are drawn in this order, later ones in front: by layer ("Default",
    // "Layer1", "Layer2", "Layer3", "Foreground"), then by sorting order. Where both are equal, renderers in the world
    // come first, from far to near, and then the canvases.
    const std::string& SortingLayer() const { return sorting_layer_; }
    void SetSortingLayer(std::string name);
    int SortingLayerIndex() const { return layer_index_; }
    int SortingOrder() const { return sorting_order_; }
    void SetSortingOrder(int order) { sorting_order_ = order; }

    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color) { color_ = color; }

    const MaterialValues& Overrides() const;
    void SetOverrides(const MaterialValues& values);
    const std::string& Material() const { return material_; }  // its name for MaterialValues::Shared; may be empty
    void SetMaterial(std::string name) { material_ = std::move(name); }

    // Where to draw.
    struct DrawContext {
        Affine place, world;  // from the object's own space, and from the world, to the painter's space
        float unit = 1;       // size of a canvas unit in the world
        float alpha = 1;      // of the groups above it
    };
    virtual void Draw(Painter& painter, const DrawContext& context) const = 0;

    void OnEnable() override;
    void OnDisable() override;
    static const std::vector<Renderer*>& Active();  // in the order in which they were enabled

protected:
    engine::Color Tint(const DrawContext& context) const;  // its colour, changed by material values and groups
    // Returns the sprite in the colours of its material's lookup table, if that has one.
    engine::Sprite Graded(const engine::Sprite& sprite) const;

private:
    std::string sorting_layer_ = "Default", material_;
    int layer_index_ = 0, sorting_order_ = 0;
    engine::Color color_;
    std::unique_ptr<MaterialValues> overrides_;

    DESCRIBE(Renderer, base(Component), property(SortingLayer, "sorting_layer"),
             property(SortingOrder, "sorting_order"), property(Color, "color"), property(Material, "material"))
};

// Draws a sprite, by default at its own size, with its pivot at the object's position. If the material value
// "_FocalPosition" is set, the sprite seems to lie far behind its rectangle, as behind a window: it is centred while
// the rectangle is at that point of the world.
class SpriteRenderer final : public Renderer {
public:
    const engine::Sprite& Sprite() const { return sprite_; }
    void SetSprite(engine::Sprite sprite) { sprite_ = std::move(sprite); }
    Vec2 Size() const { return size_.x > 0 ? size_ : sprite_.Size(); }
    void SetSize(Vec2 size) { size_ = size; }  // (0, 0): the sprite's own
    bool FlippedX() const { return flipped_x_; }
    void SetFlippedX(bool flipped) { flipped_x_ = flipped; }
    bool FlippedY() const { return flipped_y_; }
    void SetFlippedY(bool flipped) { flipped_y_ = flipped; }
    bool Additive() const { return additive_; }  // its light is added to the background, so it shines
    void SetAdditive(bool additive) { additive_ = additive; }
    float White() const { return white_; }  // 0 to 1: how far it has turned into a white shape, for a flash
    void SetWhite(float white) { white_ = Clamp01(white); }

    void Draw(Painter& painter, const DrawContext& context) const override;

private:
    Rect BehindWindow(Rect window, Vec3 focal_position) const;

    engine::Sprite sprite_;
    Vec2 size_;
    bool flipped_x_ = false, flipped_y_ = false, additive_ = false;
    float white_ = 0;

    DESCRIBE(SpriteRenderer, base(Renderer), property(Sprite, "sprite"), stored(size_, "size"),
             property(FlippedX, "flipped_x"), property(FlippedY, "flipped_y"), property(Additive, "additive"),
             property(White, "white"))
};

// Draws the Particles on the same object (see anim/particles.h), each as the sprite.
class ParticleRenderer final : public Renderer {
public:
    engine::Sprite sprite = engine::Sprite::Parse("circle:#ffffff size:20x20");
    bool additive = false;  // their light is added to the background, so they shine
    float stretch = 0;      // seconds; particles are lengthened by the distance that they fly in this time

    void Draw(Painter& painter, const DrawContext& context) const override;

    DESCRIBE(ParticleRenderer, base(Renderer), fields(sprite, additive, stretch))
};

// Draws a trail behind a moving object: a band through its previous positions, as wide as the sprite is high. The
// sprite's right end is at the object.
class TrailRenderer final : public Renderer {
public:
    engine::Sprite sprite = engine::Sprite::Parse("painted:tail");
    bool additive = true;
    float life = 0.3f;                  // seconds until a position is removed
    float width = 1;                    // relative to the sprite's height; the trail narrows to 0 at its end
    void Forget() { places_.clear(); }  // call it after a jump of the object

    void Draw(Painter& painter, const DrawContext& context) const override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    struct Place {
        Vec3 at;  // in the world
        float age;
    };
    std::vector<Place> places_;  // the newest last

    DESCRIBE(TrailRenderer, base(Renderer), fields(sprite, additive, life, width))
};

}  // namespace engine
