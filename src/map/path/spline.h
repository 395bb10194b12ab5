#pragma once
// Curves through the scene: a spline goes through the objects below it that carry a SplinePoint, in their order. What
// else such an object carries belongs to that place of the way.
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
    // Known once the spline is asked for anything.
    float Distance = 0;  // from its start, along the curve
    float Fraction = 0;  // the same as a part of the whole
    int Index = -1;
    Spline* Owner() const;
    SplinePoint* Next() const;  // null at the end
    SplinePoint* Previous() const;

    DESCRIBE(SplinePoint, base(engine::Component))
};

class Spline final : public engine::Component {
public:
    const std::vector<SplinePoint*>& Points();  // at least two, else it is no curve
    bool IsInitialised() { return Points().size() >= 2; }
    float Length();

    // Beyond its ends it goes nowhere.
    engine::Vec3 At(float distance);
    engine::Vec3 AtFraction(float fraction) { return At(fraction * Length()); }
    engine::Vec3 Tangent(float distance);  // the way on, of length 1
    SplinePoint* SegmentAt(float distance);
    float NearestFraction(engine::Vec3 place);

    void OnChildrenChanged() override { points_.clear(); }

    DESCRIBE(Spline, base(engine::Component))

private:
    void Measure();
    engine::Vec3 Between(size_t segment, float t) const;

    std::vector<SplinePoint*> points_;
    std::vector<engine::Vec3> places_;  // along the curve, a number of them in each segment
    std::vector<float> distances_;      // of these
};

// Something that moves along a spline. It stops at its ends.
class SplineFollower : public engine::Component {
public:
    engine::Ref<game::Spline> Spline;
    float Distance() const { return distance_; }
    void SetDistance(float distance);
    float Fraction() const;
    void SetFraction(float fraction);

    float Speed() const { return speed_; }  // units a second, whichever way it goes
    void SetSpeed(float speed) { speed_ = std::abs(speed); }
    enum class Direction { Forward, Backward } MovementDirection = Direction::Forward;
    engine::Vec3 Forward() const;  // along its way

    engine::Event<SplinePoint*> ControlPointPassed;

    void LateUpdate() override;
    int UpdateOrder() const override { return -20; }  // before the camera looks for it

    DESCRIBE(SplineFollower, base(engine::Component), fields(Spline))

protected:
    virtual void Moved() {}  // its place is new, or was set again

private:
    void Place();
    float distance_ = 0, speed_ = 0;
};
DESCRIBE_ENUM(SplineFollower::Direction, Forward, Backward)

}  // namespace game
