#pragma once
// What is drawn in the scene, outside the user interface or among it: sprites, particles, trails. Cameras see it by the
// layer of its object (see scene/layers.h).
//
// Below a canvas it is drawn where its object stands in the hierarchy, in the canvas' units, and obeys the masks and
// groups above it. One that is given a layer or an order of its own goes by that instead, and obeys them still.

#include "engine/core/object.h"
#include "engine/draw/painter.h"
#include "engine/scene/sprite_field.h"
#include "engine/view/material_values.h"

namespace engine {

class Renderer : public Component {
public:
    // What is drawn later covers what is before, canvases included: by layer ("Default", "Layer1", "Layer2", "Layer3",
    // "Foreground"), then by order, then the farther first.
    const std::string& SortingLayer() const { return sorting_layer_; }
    void SetSortingLayer(std::string name);
    int SortingLayerIndex() const { return layer_index_; }
    int SortingOrder() const { return sorting_order_; }
    void SetSortingOrder(int order) { sorting_order_ = order; }

    engine::Color Color() const { return color_; }
    void SetColor(engine::Color color) { color_ = color; }

    const MaterialValues& Overrides() const;
    void SetOverrides(const MaterialValues& values);
    const std::string& Material() const { return material_; }  // whose shared values it takes; may be empty
    void SetMaterial(std::string name) { material_ = std::move(name); }

    // From its own space to the painter's, and from that of the world; a canvas' unit, there.
    struct Stand {
        Affine place, world;
        float unit = 1;
        float alpha = 1;  // of the groups above it
    };
    virtual void Draw(Painter& painter, const Stand& stand) const = 0;

    void OnEnable() override;
    void OnDisable() override;
    static const std::vector<Renderer*>& Active();  // in order of age

protected:
    engine::Color Tint(const Stand& stand) const;  // its colour with all that changes it

private:
    std::string sorting_layer_ = "Default", material_;
    int layer_index_ = 0, sorting_order_ = 0;
    engine::Color color_;
    std::unique_ptr<MaterialValues> overrides_;

    DESCRIBE(Renderer, base(Component), property(SortingLayer, "sorting_layer"),
             property(SortingOrder, "sorting_order"), property(Color, "color"), property(Material, "material"))
};

// A sprite at its own size, its pivot on the object.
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
    bool Additive() const { return additive_; }  // it shines: adds its light to what is there
    void SetAdditive(bool additive) { additive_ = additive; }
    float White() const { return white_; }  // how far it has turned into a white shape: a flash
    void SetWhite(float white) { white_ = Clamp01(white); }

    void Draw(Painter& painter, const Stand& stand) const override;

private:
    engine::Sprite sprite_;
    Vec2 size_;
    bool flipped_x_ = false, flipped_y_ = false, additive_ = false;
    float white_ = 0;

    DESCRIBE(SpriteRenderer, base(Renderer), property(Sprite, "sprite"), stored(size_, "size"),
             property(FlippedX, "flipped_x"), property(FlippedY, "flipped_y"), property(Additive, "additive"),
             property(White, "white"))
};

// Shows the particles of the same object (see anim/particles.h), each as the sprite.
class ParticleRenderer final : public Renderer {
public:
    engine::Sprite sprite = engine::Sprite::Parse("circle:#ffffff size:20x20");
    bool additive = false;  // the particles shine: their light is added to what is behind
    float stretch = 0;      // along their flight, by as far as they get in this many seconds

    void Draw(Painter& painter, const Stand& stand) const override;

    DESCRIBE(ParticleRenderer, base(Renderer), fields(sprite, additive, stretch))
};

// What a moving thing leaves behind: a band through the places where it was, as wide as the sprite is high. The
// sprite's right end is at the thing.
class TrailRenderer final : public Renderer {
public:
    engine::Sprite sprite = engine::Sprite::Parse("painted:tail");
    bool additive = true;
    float life = 0.3f;                  // seconds until a place is forgotten
    float width = 1;                    // of the sprite's height; at its end it has none
    void Forget() { places_.clear(); }  // after a jump

    void Draw(Painter& painter, const Stand& stand) const override;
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
