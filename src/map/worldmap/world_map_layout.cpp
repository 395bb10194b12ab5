#include "map/worldmap/world_map_layout.h"

#include "engine/base/noise.h"

namespace game::WorldMapLayout {

using engine::HashNoise;
using engine::Vec2;

namespace {

float WaySide(int part) {  // on which side of a part's name the way runs
    return HashNoise(part, 1, 11) < 0.5f ? -1.0f : 1.0f;
}

// The way turns twice in each part: first between two names, then beside the name.
Vec2 Turn(int number) {
    const int part = (number + 1000) / 2 - 500;
    const auto chance = [number](int kind) { return HashNoise(number, kind, 11); };
    const float side = WaySide(part), bottom = BottomOf(part);
    if (number % 2) return {side * (170 + 90 * chance(2)), bottom + 570 + 80 * chance(3)};
    const float y = bottom + 100 + 90 * chance(3);
    if (WaySide(part - 1) == side) return {-side * (120 + 150 * chance(2)), y};
    return {140 * (chance(2) - 0.5f), y};
}

}  // namespace

float WayAt(float y) {
    int before = 2 * (int(std::floor(y / kPartHeight)) + 1) - 1;  // the last turn of the part below
    while (Turn(before + 1).y <= y) ++before;
    const Vec2 turns[] = {Turn(before - 1), Turn(before), Turn(before + 1), Turn(before + 2)};
    const auto slope = [&](size_t i) { return (turns[i + 1].x - turns[i - 1].x) / (turns[i + 1].y - turns[i - 1].y); };
    const float length = turns[2].y - turns[1].y, t = (y - turns[1].y) / length, s = 1 - t;
    return turns[1].x * (1 + 2 * t) * s * s + turns[2].x * t * t * (3 - 2 * t) +
           length * t * s * (slope(1) * s - slope(2) * t);
}

// High enough that the bar with the difficulties doesn't cover the name of the part below the player's.
Vec2 NameOf(int part) {
    return {-265 * WaySide(part), BottomOf(part) + 690};
}

Vec2 SideNodeOf(int part, int number) {
    constexpr float kAside = 128, kStep = 4;
    const float y = BottomOf(part) + 200 + 180 * float(number);
    const float x = WayAt(y), slope = (WayAt(y + kStep) - WayAt(y - kStep)) / (2 * kStep);
    // Below the way, because the player's figure stands above it.
    const Vec2 place = Vec2{x, y} + Normalized(Vec2{1, -slope}) * (slope > 0 ? kAside : -kAside);
    return {std::clamp(place.x, -370.0f, 370.0f), place.y};
}

}  // namespace game::WorldMapLayout
