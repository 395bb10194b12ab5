#pragma once
// Curves through the scene. A spline goes through all child objects that have a SplinePoint, in their order. Other
// components of such an object apply to that point of the curve.
//
//   { "name": "Road", "Spline": {}, "children": [
//       { "SplinePoint": {}, "position": [0, 0, 0] }, { "SplinePoint": {}, "position": [3, 0, 10] } ] }
//
//   const Vec3 place = spline->At(12);                  12 units from its start
//   const SplinePoint* behind = spline->SegmentAt(12);  the last point before that

#include <vector>

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class Spline;

class SplinePoint final : public engine::Component {
public:
    // Distance, Fraction and Index are set when the spline is first used.
    float Distance = 0;  // along the curve, from its start
    float Fraction = 0;  // Distance as a share of the length
    int Index = -1;
    Spline* Owner() const;
    SplinePoint* Next() const;  // null at the end
    SplinePoint* Previous() const;

    DESCRIBE(SplinePoint, base(engine::Component))
};

class Spline final : public engine::Component {
public:
    const std::vector<SplinePoint*>& Points();  // with fewer than two there is no curve
    bool IsInitialised() { return Points().size() >= 2; }
    float Length();

    // A distance beyond either end returns that end.
    engine::Vec3 At(float distance);
    engine::Vec3 AtFraction(float fraction) { return At(fraction * Length()); }
    engine::Vec3 Tangent(float distance);  // direction of the curve, of length 1
    SplinePoint* SegmentAt(float distance);
    float NearestFraction(engine::Vec3 place);

    void OnChildrenChanged() override { points_.clear(); }

    DESCRIBE(Spline, base(engine::Component))

private:
    void Measure();
    engine::Vec3 Between(size_t segment, float t) const;

    std::vector<SplinePoint*> points_;
    std::vector<engine::Vec3> places_;  // points along the curve, kStepsPerSegment in each segment
    std::vector<float> distances_;      // from the start, for each of places_
};

// Moves along a spline, and stops at its ends.
class SplineFollower : public engine::Component {
public:
    engine::Ref<game::Spline> Spline;
    float Distance() const { return distance_; }
    void SetDistance(float distance);
    float Fraction() const;
    void SetFraction(float fraction);

    float Speed() const { return speed_; }  // units per second, in either direction
    void SetSpeed(float speed) { speed_ = std::abs(speed); }
    enum class Direction { Forward, Backward } MovementDirection = Direction::Forward;
    engine::Vec3 Forward() const;  // direction of the movement

    engine::Event<SplinePoint*> ControlPointPassed;

    void LateUpdate() override;
    int UpdateOrder() const override { return -20; }  // before the camera

    DESCRIBE(SplineFollower, base(engine::Component), optional(Spline))

protected:
    virtual void Moved() {}  // called whenever the position was set

private:
    void Place();
    float distance_ = 0, speed_ = 0;
};
DESCRIBE_ENUM(SplineFollower::Direction, Forward, Backward)

}  // namespace game
