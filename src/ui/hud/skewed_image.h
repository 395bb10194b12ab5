#pragma once
// Images with slanted sides, for bars and ribbons. SkewAndTaperedImage can also narrow towards its edges. The fill
// amount moves the right edge.

#include <array>

#include "engine/ui/image.h"

namespace game {

class SkewedImage : public engine::Image {
public:
    float SkewX = 0, SkewY = 0;  // units

    // Returns the corners in local space: bottom left, top left, top right, bottom right.
    virtual std::array<engine::Vec2, 4> Corners() const;
    void Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) override;

    DESCRIBE(SkewedImage, base(engine::Image), fields(SkewX, SkewY))
};

class SkewAndTaperedImage final : public SkewedImage {
public:
    float TaperLeft = 1, TaperRight = 1;  // height of the left and right edge, as a share of the full height
    float TaperTop = 1, TaperBottom = 1;  // width of the top and bottom edge, as a share of the full width

    std::array<engine::Vec2, 4> Corners() const override;

    DESCRIBE(SkewAndTaperedImage, base(SkewedImage), fields(TaperLeft, TaperRight, TaperTop, TaperBottom))
};

}  // namespace game
