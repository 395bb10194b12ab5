#pragma once
// Pictures that lean, for bars and ribbons with slanted ends; the second one also narrows towards its edges. The fill
// amount moves the right edge.

#include <array>

#include "engine/ui/image.h"

namespace game {

class SkewedImage : public engine::Image {
public:
    float SkewX = 0, SkewY = 0;  // units

    // Bottom left, top left, top right, bottom right, in its own space.
    virtual std::array<engine::Vec2, 4> Corners() const;
    void Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) override;

    DESCRIBE(SkewedImage, base(engine::Image), fields(SkewX, SkewY))
};

class SkewAndTaperedImage final : public SkewedImage {
public:
    float TaperLeft = 1, TaperRight = 1;  // how high these edges are
    float TaperTop = 1, TaperBottom = 1;  // how wide these are

    std::array<engine::Vec2, 4> Corners() const override;

    DESCRIBE(SkewAndTaperedImage, base(SkewedImage), fields(TaperLeft, TaperRight, TaperTop, TaperBottom))
};

}  // namespace game
