#include "engine/actor/soft_image.h"

#include <algorithm>

namespace engine {

REGISTER(SoftImage)

namespace {

constexpr float kSwingFrequency = 3.2f;     // per second
constexpr float kDamping = 0.28f;           // damping ratio; at 1 it wouldn't swing at all
constexpr float kLongestStep = 1 / 120.0f;  // seconds
constexpr float kMaxLag = 0.3f;             // of the head, as a share of the height
// The picture is drawn in strips, so that it can bend.
constexpr int kStrips = 8;
constexpr int kRows = 48;                  // the picture is measured in a grid of this many rows and columns
constexpr float kMinUprightRatio = 0.88f;  // height to width; lower creatures fall on their back, others on their side

}  // namespace

Vec2 SoftImage::Feet() const {
    const Rect area = GetRect()->Area();
    const Vec3 feet = GetObject()->LocalMatrix() * Vec3(area.Center().x, area.y);
    return area.height > 0 ? feet.XY() / area.height : Vec2();
}

void SoftImage::FindEdges() const {
    if (measured_ == Current()) return;
    measured_ = Current();
    solid_.clear();
    const auto at = [](int step) { return (float(step) + 0.5f) / kRows; };
    const auto is_solid = [&](int column, int row) { return measured_.AlphaAt({at(column), at(row)}) > 0.5f; };
    float widest = 0;
    for (int row = 0; row < kRows; ++row) {
        int first = 0, last = kRows - 1;
        while (first < kRows && !is_solid(first, row)) ++first;
        if (first == kRows) continue;
        while (!is_solid(last, row)) --last;
        widest = std::max(widest, at(last) - at(first));
        for (const int end : {first, last}) solid_.push_back({at(end) - 0.5f, at(row) - 0.5f});
    }
    is_low_ = !solid_.empty() && solid_.back().y - solid_.front().y < kMinUprightRatio * widest;
}

float SoftImage::Gap(const Affine& now, const Affine& turned, Vec2 size) const {
    if (solid_.empty()) return 0;
    float lowest = size.y;
    for (const Vec2 point : solid_) lowest = std::min(lowest, turned.Direction(point * size).y);
    return lowest + size.y * (Length(now.up) - 1.0f / kRows) / 2;
}

void SoftImage::OnEnable() {
    Image::OnEnable();
    lag_ = speed_ = feet_speed_ = {};
    last_feet_ = Feet();
}

// The head is a weight on a spring: when the feet change their speed, it keeps its own for a moment.
void SoftImage::LateUpdate() {
    const float seconds = Clock::Delta();
    if (seconds <= 0) return;
    const Vec2 feet = Feet(), feet_speed = (feet - std::exchange(last_feet_, feet)) / seconds;
    speed_ -= (feet_speed - std::exchange(feet_speed_, feet_speed)) * softness;

    constexpr float kOmega = 2 * kPi * kSwingFrequency;
    for (float left = seconds; left > 0; left -= kLongestStep) {
        const float step = std::min(left, kLongestStep);
        speed_ -= (lag_ * (kOmega * kOmega) + speed_ * (2 * kDamping * kOmega)) * step;
        lag_ += speed_ * step;
    }
    if (const float far = Length(lag_); far > kMaxLag) lag_ = lag_ * (kMaxLag / far);
}

void SoftImage::Draw(Painter& painter, const Affine& place, engine::Color tint) {
    if (!Current()) return;
    if (Current().Content()->IsShape()) return Image::Draw(painter, place, tint);
    FindEdges();
    const Vec2 size = Shown().Size();
    const Affine now(GetObject()->LocalMatrix()), turn = Affine::Rotated(fallen * (is_low_ ? -180.0f : -90.0f));
    const Affine turned = now * turn;
    const Vec2 middle = Vec2(Shown().Center().x, GetRect()->Area().y + size.y / 2) -
                        now.Inverse().Direction({0, Gap(now, turned, size)});
    const Affine picture = place * Affine::Moved(middle) * turn;
    const float upright = 1 - Clamp01(fallen);  // what lies on the ground doesn't lag behind
    const Vec2 behind = lag_ * upright, lag = turned.Inverse().Direction(behind * size.y);
    const float lean = lag.x - std::tan(bend * kToRadians) * size.y;
    const float wide = 1 - behind.y / 2;  // it gets thinner when it is stretched

    const auto point = [&](float x, float y) -> MeshPoint {
        const Vec2 at{(x - 0.5f) * size.x * wide + lean * y * y, (size.y + lag.y) * y - size.y / 2};
        return {picture * at, {x, y}, {}};
    };
    std::array<MeshPiece, kStrips> pieces;
    for (int i = 0; i < kStrips; ++i) {
        const float low = float(i) / kStrips, high = float(i + 1) / kStrips;
        pieces[size_t(i)] = {point(0, low), point(0, high), point(1, high), point(1, low)};
    }
    Paint paint(Color() * tint, Additive());
    paint.white = White();
    painter.Draw(Current(), pieces, paint);
}

}  // namespace engine
