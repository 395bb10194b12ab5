#pragma once
// A sprite that fills a rectangle: a panel, a picture, a progress bar.
//
//   image->SetSprite(Sprite::Parse("round:24 #1b2a4a"));

#include "engine/scene/sprite_field.h"
#include "engine/ui/graphic.h"

namespace engine {

class Image : public Graphic {
public:
    const engine::Sprite& Sprite() const { return sprite_; }  // may be empty
    void SetSprite(engine::Sprite sprite) { sprite_ = std::move(sprite); }

    // Replaces the sprite for a while, such as while a control is disabled. An empty sprite ends that.
    void SetStateSprite(const engine::Sprite& sprite) { state_sprite_ = sprite; }

    // Whether emoji and other pictures keep their proportions, centred in the rectangle. Shapes, and pictures that are
    // made to be stretched (Sprite::Slice), always fill the rectangle.
    bool KeepsProportions() const { return keeps_proportions_; }
    void SetKeepsProportions(bool keeps) { keeps_proportions_ = keeps; }

    // The part of the sprite that is shown, from 0 to 1. With FillKind Whole, the default, the sprite is never cut, but
    // still hidden at 0.
    float FillAmount() const { return fill_.amount; }
    void SetFillAmount(float amount) { fill_.amount = Clamp01(amount); }
    FillAmount::Kind FillKind() const { return fill_.kind; }
    void SetFillKind(FillAmount::Kind kind) { fill_.kind = kind; }

    bool Additive() const { return additive_; }  // adds the image's colours to what is behind it, like light
    void SetAdditive(bool additive) { additive_ = additive; }
    float White() const { return white_; }  // 1: only its shape is left, in Color(); for flashes
    void SetWhite(float white) { white_ = Clamp01(white); }

    // For pictures that move slowly: they are drawn between pixels, and don't jerk from one to the next. Pictures that
    // don't move are sharper without. An image with a scale of its own is always smooth. Has no effect on shapes and on
    // pictures that are made to be stretched.
    bool Smooth() const { return smooth_; }
    void SetSmooth(bool smooth) { smooth_ = smooth; }

    // Taps pass through where the image's alpha is lower; 0: nowhere.
    float AlphaThreshold() const { return alpha_threshold_; }
    void SetAlphaThreshold(float alpha) { alpha_threshold_ = alpha; }

    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;
    bool IsSolidAt(Vec2 local_point) const override;

protected:
    const engine::Sprite& Current() const { return state_sprite_ ? state_sprite_ : sprite_; }
    Rect Shown() const;  // the part of the rectangle that the sprite covers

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
