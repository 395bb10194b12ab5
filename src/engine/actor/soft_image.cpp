#include "engine/actor/soft_image.h"

#include <algorithm>

namespace engine {

REGISTER(SoftImage)

namespace {

constexpr float kSwing = 3.2f;     // times a second
constexpr float kDamping = 0.28f;  // 1 would be none at all
constexpr float kLongestStep = 1 / 120.0f;
constexpr float kFarthest = 0.3f;  // of its height
constexpr int kPieces = 8;

}  // namespace

Vec2 SoftImage::Feet() const {
    const Rect area = GetRect()->Area();
    const Vec3 feet = GetObject()->LocalMatrix() * Vec3(area.Center().x, area.y);
    return area.height > 0 ? feet.XY() / area.height : Vec2();
}

float SoftImage::Ground() const {
    if (measured_ == Current()) return ground_;
    measured_ = Current();
    constexpr int kSteps = 48;
    const auto is_free = [&](int row) {
        for (int column = 0; column < kSteps; ++column)
            if (measured_.AlphaAt({(float(column) + 0.5f) / kSteps, (float(row) + 0.5f) / kSteps}) > 0.5f) return false;
        return true;
    };
    int row = 0;
    while (row < kSteps / 2 && is_free(row)) ++row;
    return ground_ = float(row) / kSteps;
}

void SoftImage::OnEnable() {
    Image::OnEnable();
    lag_ = speed_ = feet_speed_ = {};
    last_feet_ = Feet();
}

// A weight on a spring. When the feet change their speed, the head keeps its own.
void SoftImage::LateUpdate() {
    const float seconds = Clock::Delta();
    if (seconds <= 0) return;
    const Vec2 feet = Feet(), feet_speed = (feet - std::exchange(last_feet_, feet)) / seconds;
    speed_ -= (feet_speed - std::exchange(feet_speed_, feet_speed)) * softness;

    constexpr float kOmega = 2 * kPi * kSwing;
    for (float left = seconds; left > 0; left -= kLongestStep) {
        const float step = std::min(left, kLongestStep);
        speed_ -= (lag_ * (kOmega * kOmega) + speed_ * (2 * kDamping * kOmega)) * step;
        lag_ += speed_ * step;
    }
    if (const float far = Length(lag_); far > kFarthest) lag_ = lag_ * (kFarthest / far);
}

void SoftImage::Draw(Painter& painter, const Affine& place, engine::Color tint) {
    if (!Current()) return;
    if (Current().Content()->IsShape()) return Image::Draw(painter, place, tint);
    Rect area = Shown();
    area.y = GetRect()->Area().y - Ground() * area.height;
    const Vec2 lag = Affine(GetObject()->LocalMatrix()).Inverse().Direction(lag_ * area.height);
    const float lean = lag.x - std::tan(bend * kToRadians) * area.height;
    const float wide = 1 - lag.y / area.height / 2;  // what is drawn out gets thinner

    const auto point = [&](float x, float y) -> MeshPoint {
        const Vec2 at{area.Center().x + (x - 0.5f) * area.width * wide + lean * y * y,
                      area.y + (area.height + lag.y) * y};
        return {place * at, {x, y}, {}};
    };
    std::array<MeshPiece, kPieces> pieces;
    for (int i = 0; i < kPieces; ++i) {
        const float low = float(i) / kPieces, high = float(i + 1) / kPieces;
        pieces[size_t(i)] = {point(0, low), point(0, high), point(1, high), point(1, low)};
    }
    Paint paint(Color() * tint, Additive());
    paint.white = White();
    painter.Draw(Current(), pieces, paint);
}

}  // namespace engine
