#include "map/land/map_lens.h"

#include <array>

#include "engine/platform/device.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

REGISTER(MapLens)

namespace {

constexpr float kWidth = 1080, kUsualHeight = 1920;
constexpr float kRest = 610;          // height in the picture of the point that the camera has come to
constexpr float kLead = 222;          // how far the camera looks past that point
constexpr float kUsualDistance = 40;  // from the camera to the ground where it looks
constexpr float kUsualTilt = 0.78f;   // sine of the angle at which it looks down
constexpr float kFollowsSideways = 0.62f;
constexpr float kHorizonBend = 34;

float Scale(float depth) {
    return 1 / (1 + depth / 2700);
}

// Returns how steeply the ground rises in the picture: less and less with depth, then downwards behind the horizon.
float Slope(float depth) {
    const float way = std::max(depth, 0.0f) / MapLens::kFarthest;
    const float turned = way < 1 ? std::sqrt(1 - way * way) : -0.5f * std::sqrt(way * way - 1);
    return kUsualTilt * turned * Scale(depth);
}

// The height of the ground in the picture, by depth: the integral of Slope().
class Rise {
    static constexpr float kNearest = MapLens::kNearest;

public:
    Rise() {
        constexpr size_t kZero = size_t(-kNearest / kStep);
        heights_[kZero] = kRest;
        for (size_t i = kZero + 1; i < kCount; ++i)
            heights_[i] = heights_[i - 1] + Slope((float(i) - 0.5f) * kStep + kNearest) * kStep;
        for (size_t i = kZero; i-- > 0;)
            heights_[i] = heights_[i + 1] - Slope((float(i) + 0.5f) * kStep + kNearest) * kStep;
    }
    float At(float depth) const {
        const float at = std::clamp((depth - kNearest) / kStep, 0.0f, float(kCount) - 1.01f);
        const auto i = size_t(at);
        return engine::LerpUnclamped(heights_[i], heights_[i + 1], at - float(i));
    }

private:
    static constexpr float kStep = 10;
    static constexpr size_t kCount = size_t((2900 - kNearest) / kStep);
    std::array<float, kCount> heights_;
};

float HeightOf(float depth) {
    static const Rise rise;
    return rise.At(depth);
}

std::vector<const MapLens*>& All() {
    static auto* all = new std::vector<const MapLens*>;
    return *all;
}

// On a taller screen, the land gets a part of the additional height, and the sky the rest.
float Lift() {
    return (MapLens::Height() - kUsualHeight) * 0.42f;
}

}  // namespace

float MapLens::Height() {
    const Vec2 screen = engine::Device().screen_size;
    return screen.x > 0 ? screen.y / screen.x * kWidth : kUsualHeight;
}

engine::Affine MapLens::Picture() {
    const Vec2 screen = engine::Device().screen_size;
    const float unit = screen.x / kWidth;
    return {{unit, 0}, {0, unit}, {screen.x / 2, 0}};
}

void MapLens::Awake() {
    if (auto* camera = Get<engine::Camera>()) camera->SetLens(this);
    All().push_back(this);
    Look();
}

void MapLens::OnDestroy() {
    std::erase(All(), this);
}

// Only one camera is active at a time. While the curtain is closed there may be none.
const MapLens* MapLens::Now() {
    for (const MapLens* lens : All())
        if (const auto* camera = lens->Get<engine::Camera>(); camera && camera->IsActiveAndEnabled()) return lens;
    return All().empty() ? nullptr : All().back();
}

void MapLens::Look() {
    const Vec3 eye = GetObject()->Position(), way = GetObject()->Rotation() * Vec3(0, 0, 1);
    const float distance = way.y < -0.05f ? eye.y / -way.y : kUsualDistance;  // along the view to the ground
    const Vec3 ground = eye + way * distance;
    focus_ = Vec2{ground.x * kFollowsSideways, ground.z} * kLandUnits;
    away_ = Normalized(Vec2{way.x, way.z});
    if (away_ == Vec2()) away_ = {0, 1};
    right_ = {away_.y, -away_.x};
    zoom_ = kUsualDistance / std::max(distance, 1.0f);
    tilt_ = std::clamp(-way.y / kUsualTilt, 0.5f, 1.25f);
}

MapLens::Spot MapLens::See(Vec3 place) const {
    const Vec2 from = Vec2{place.x, place.z} * kLandUnits - focus_;
    const float depth = Dot(from, away_) * zoom_ + kLead, scale = Scale(depth) * zoom_;
    const float side = Dot(from, right_) * scale, bend = side / (kWidth / 2);
    const float rise = (HeightOf(depth) - kRest) * tilt_ + kRest + Lift();
    return {
        {side, rise + place.y * kLandUnits * scale - kHorizonBend * bend * bend * engine::Clamp01(depth / kFarthest)},
        scale,
        depth};
}

float MapLens::Horizon() const {
    return (HeightOf(kFarthest) - kRest) * tilt_ + kRest + Lift();
}

Vec3 MapLens::Ground(float side, float depth) const {
    const Vec2 land = focus_ + right_ * (side / (Scale(depth) * zoom_)) + away_ * ((depth - kLead) / zoom_);
    return {land.x / kLandUnits, 0, land.y / kLandUnits};
}

Vec3 MapLens::ToScreen(Vec3 place) const {
    const Spot spot = See(place);
    const Vec2 at = Picture() * spot.at;
    return {at.x, at.y, (spot.depth - kNearest) / kLandUnits};
}

float MapLens::PixelsPerUnit(Vec3 place) const {
    return See(place).scale * kLandUnits * Picture().up.y;
}

}  // namespace game
