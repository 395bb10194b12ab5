#pragma once
// A sprite that fills a rectangle: a panel, a picture, a bar that runs full.
//
//   image->SetSprite(Sprite::Parse("round:24 #1b2a4a"));

#include "engine/scene/sprite_field.h"
#include "engine/ui/graphic.h"

namespace engine {

class Image : public Graphic {
public:
    const engine::Sprite& Sprite() const { return sprite_; }  // may be none
    void SetSprite(engine::Sprite sprite) { sprite_ = std::move(sprite); }

    // Shown in its place while a control is in some state; none ends that.
    void SetStateSprite(const engine::Sprite& sprite) { state_sprite_ = sprite; }

    // Emoji and other pictures keep their proportions and stand in the middle. Shapes, and pictures with edges that are
    // made to stretch, always fill the rectangle.
    bool KeepsProportions() const { return keeps_proportions_; }
    void SetKeepsProportions(bool keeps) { keeps_proportions_ = keeps; }

    float FillAmount() const { return fill_.amount; }  // how much of it is shown
    void SetFillAmount(float amount) { fill_.amount = Clamp01(amount); }
    FillAmount::Kind FillKind() const { return fill_.kind; }
    void SetFillKind(FillAmount::Kind kind) { fill_.kind = kind; }

    bool Additive() const { return additive_; }  // it shines: adds its light to what is there
    void SetAdditive(bool additive) { additive_ = additive; }
    float White() const { return white_; }  // how far it has turned into a white shape: a flash
    void SetWhite(float white) { white_ = Clamp01(white); }

    // It moves slowly and must not jerk from pixel to pixel; a thing at rest is sharper without. What is scaled itself
    // is always drawn so: a creature that breathes.
    bool Smooth() const { return smooth_; }
    void SetSmooth(bool smooth) { smooth_ = smooth; }

    float AlphaThreshold() const { return alpha_threshold_; }  // taps pass through where it is less solid
    void SetAlphaThreshold(float alpha) { alpha_threshold_ = alpha; }

    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;
    bool IsSolidAt(Vec2 local_point) const override;

protected:
    const engine::Sprite& Current() const { return state_sprite_ ? state_sprite_ : sprite_; }
    Rect Shown() const;  // where it lies in its rectangle

private:
    engine::Sprite sprite_, state_sprite_;
    engine::FillAmount fill_;
    float alpha_threshold_ = 0, white_ = 0;
    bool keeps_proportions_ = true, additive_ = false, smooth_ = false;

    DESCRIBE(Image, base(Graphic), property(Sprite, "sprite"), property(KeepsProportions, "keeps_proportions"),
             property(FillKind, "fill"), property(FillAmount, "fill_amount"), property(Additive, "additive"),
             property(White, "white"), property(Smooth, "smooth"), property(AlphaThreshold, "alpha_threshold"))
};

}  // namespace engine
