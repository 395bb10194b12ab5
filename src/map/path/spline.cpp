/*
 * Measures a curve through the points on a spline's child objects, looks up places on it by
 * distance, and moves a follower along it. The first call of Points() fills the list of points and
 * two tables of equal length for the lookups, one of places and one of their distances from the
 * start. In LateUpdate the follower advances by its speed and then reports the points that it has
 * passed.
 */
#include "map/path/spline.h"

#include <algorithm>

#include "engine/core/clock.h"

namespace game {

using engine::Vec3;

REGISTER(Spline, SplinePoint, SplineFollower)

namespace {
constexpr int kStepsPerSegment = 16;  // places that are measured
}

// ---- Points ----

Spline* SplinePoint::Owner() const {
    const engine::Object* parent = GetObject()->Parent();
    return parent ? parent->Get<Spline>() : nullptr;
}

SplinePoint* SplinePoint::Next() const {
    const std::vector<SplinePoint*>& all = Owner()->Points();
    return Index + 1 < int(all.size()) ? all[size_t(Index) + 1] : nullptr;
}

SplinePoint* SplinePoint::Previous() const {
    return Index > 0 ? Owner()->Points()[size_t(Index) - 1] : nullptr;
}

// ---- The curve ----

const std::vector<SplinePoint*>& Spline::Points() {
    if (points_.empty()) Measure();
    return points_;
}

// Appends to points_, so it may run only while that is empty. With fewer than two points the
// tables stay empty. Positions are read once, so a point that moves later doesn't change the
// tables.
void Spline::Measure() {
    for (const engine::Object* child : GetObject()->Children())
        if (auto* point = child->Get<SplinePoint>()) points_.push_back(point);
    places_.clear();
    distances_.clear();
    if (points_.size() < 2) return;
    for (size_t segment = 0; segment + 1 < points_.size(); ++segment)
        for (int step = 0; step < kStepsPerSegment; ++step)
            places_.push_back(Between(segment, float(step) / kStepsPerSegment));
    // The loop ends each segment at 15/16, so the last point is added here. Point i is therefore
    // at place i * 16.
    places_.push_back(points_.back()->GetObject()->Position());
    distances_.push_back(0);
    for (size_t i = 1; i < places_.size(); ++i)
        distances_.push_back(distances_.back() + Distance(places_[i], places_[i - 1]));
    for (size_t i = 0; i < points_.size(); ++i) {
        points_[i]->Index = int(i);
        points_[i]->Distance = distances_[i * kStepsPerSegment];
        points_[i]->Fraction = distances_.back() > 0 ? points_[i]->Distance / distances_.back() : 0;
    }
}

// Catmull-Rom interpolation. The missing points beyond the ends are mirrored.
Vec3 Spline::Between(size_t segment, float t) const {
    const auto at = [this](ptrdiff_t i) {
        const auto last = ptrdiff_t(points_.size()) - 1;
        const auto place = [this](ptrdiff_t k) { return points_[size_t(k)]->GetObject()->Position(); };
        // With the first two points at 0 and 10, the one before them is taken to be at -10.
        if (i < 0) return place(0) * 2 - place(1);
        if (i > last) return place(last) * 2 - place(last - 1);
        return place(i);
    };
    const auto i = ptrdiff_t(segment);
    const Vec3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    // Gives b at t = 0 and c at t = 1, so the curve goes through the points themselves.
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

float Spline::Length() {
    return IsInitialised() ? distances_.back() : 0;
}

Vec3 Spline::At(float distance) {
    if (!IsInitialised()) return GetObject()->Position();
    // With distances 0, 2 and 5, a distance of 3 finds the entry 5 and gives the place a third of
    // the way between the last two.
    const auto after = std::ranges::upper_bound(distances_, distance);
    if (after == distances_.begin()) return places_.front();
    if (after == distances_.end()) return places_.back();
    const size_t i = size_t(after - distances_.begin());
    return engine::Lerp(places_[i - 1], places_[i], engine::InverseLerp(distances_[i - 1], distances_[i], distance));
}

Vec3 Spline::Tangent(float distance) {
    constexpr float kTangentReach = 0.05f;
    // Keeps both samples on the curve: on a curve of length 10, distance 0 is measured from 0 to
    // 0.1.
    const float at = std::clamp(distance, kTangentReach, std::max(Length() - kTangentReach, kTangentReach));
    return engine::Normalized(At(at + kTangentReach) - At(at - kTangentReach));
}

SplinePoint* Spline::SegmentAt(float distance) {
    const std::vector<SplinePoint*>& all = Points();
    if (all.empty()) return nullptr;
    // Takes the last point that isn't beyond the distance, so a point begins its own segment.
    const auto after = std::ranges::upper_bound(all, distance, {}, &SplinePoint::Distance);
    return after == all.begin() ? all.front() : *(after - 1);
}

float Spline::NearestFraction(Vec3 place) {
    if (!IsInitialised()) return 0;
    float best = 0, least = INFINITY;
    for (size_t i = 1; i < places_.size(); ++i) {
        const Vec3 from = places_[i - 1], way = places_[i] - from;
        // Projects the place onto the straight piece. A piece without length uses its start, which
        // avoids a division by zero.
        const float length = Dot(way, way), t = length > 0 ? engine::Clamp01(Dot(place - from, way) / length) : 0;
        const float away = Distance(place, from + way * t);
        if (away >= least) continue;
        least = away;
        best = engine::Lerp(distances_[i - 1], distances_[i], t);
    }
    return best / distances_.back();
}

// ---- The follower ----

void SplineFollower::SetDistance(float distance) {
    distance_ = Spline ? std::clamp(distance, 0.0f, Spline->Length()) : distance;
    Place();
}

float SplineFollower::Fraction() const {
    const float length = Spline ? Spline->Length() : 0;
    return length > 0 ? distance_ / length : 0;
}

void SplineFollower::SetFraction(float fraction) {
    SetDistance(Spline ? fraction * Spline->Length() : 0);
}

Vec3 SplineFollower::Forward() const {
    const Vec3 way = Spline ? Spline->Tangent(distance_) : Vec3(0, 0, 1);
    return MovementDirection == Direction::Forward ? way : -way;
}

void SplineFollower::Place() {
    if (Spline) GetObject()->SetPosition(Spline->At(distance_));
    Moved();
}

void SplineFollower::LateUpdate() {
    if (!Spline) return;
    const float from = distance_, way = speed_ * engine::Clock::Delta();
    distance_ = std::clamp(from + (MovementDirection == Direction::Forward ? way : -way), 0.0f, Spline->Length());
    Place();
    if (distance_ == from) return;
    // A handler may destroy the follower or a point, so the passed points are collected first, and
    // the references are checked before each call.
    const engine::Ref<SplineFollower> self = this;
    std::vector<engine::Ref<SplinePoint>> passed;
    // Leaves out the start and includes the end: moving from 8 to 10 reports a point at 10, and
    // going on from there doesn't repeat it.
    for (SplinePoint* point : Spline->Points())
        if (distance_ > from ? point->Distance > from && point->Distance <= distance_
                             : point->Distance < from && point->Distance >= distance_)
            passed.emplace_back(point);
    // Puts the points in the order of travel.
    if (distance_ < from) std::ranges::reverse(passed);
    for (const auto& point : passed)
        if (self && point) ControlPointPassed.Raise(point.Get());
}

}  // namespace game
