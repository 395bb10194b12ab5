#pragma once
// The plan of the land: where its ways, nodes, water, shadows and lights are. It is laid out once and only read after
// that, also by the threads that paint the ground. Everything is in land units: x to the right, y away from the viewer.

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/describe.h"

namespace game {

// How high the land is above the water.
struct LandForm {
    float height = 0.2f;  // on average, away from ways; below 0: more water than land
    float relief = 2.3f, relief_size = 460;
    float banks = 0.7f;         // how much higher it is along the ways
    float islands = 0;          // how much higher it is around nodes
    float bays = 1;             // how far the lake reaches in from both sides; 0: no bays
    float shore = 0;            // y at which the land ends and the lake begins; 0: nowhere
    std::vector<float> brooks;  // where brooks cross the main way; 2.5 is half-way from the third node to the fourth
    DESCRIBE(LandForm, fields(height, relief, relief_size, banks, islands, bays, shore, brooks))
};

class LandPlan {
public:
    LandPlan(const LandForm& form, int seed) : form_(form), seed_(seed) {}

    // ---- Layout. The main way has to be added first ----
    void AddWay(std::vector<engine::Vec2> way);
    void AddPlace(engine::Vec2 place) { places_.push_back(place); }
    void Finish();  // has to be called before anything is read

    struct Patch {
        engine::Vec2 at, reach;
        float amount;
    };
    std::vector<Patch> shades, lights;  // on the ground

    // ---- Reading ----
    struct Spot {
        float height;  // below 0: water
        float way;     // distance to the nearest way; very large if none is near
        float along;   // position along that way; for the planks of bridges
    };
    Spot At(engine::Vec2 place) const;
    float HeightAt(engine::Vec2 place) const { return At(place).height; }

    float Near() const { return near_; }  // y where the main way begins and ends
    float Far() const { return far_; }
    const std::vector<engine::Vec2>& Places() const { return places_; }
    engine::Vec2 OnWay(float along) const;  // the point at that distance along the main way
    float WayLength() const { return way_length_; }
    int Seed() const { return seed_; }
    std::string Contents() const;  // the plan's data as a string, for comparing plans

    // Returns whether something of that size would hide a way from the player.
    bool Hides(engine::Vec2 place, engine::Vec2 size) const;

private:
    struct Step {  // a segment of a way
        engine::Vec2 from, to;
        float along;
    };
    const std::vector<Step>& StepsNear(float y) const;
    float Wet(engine::Vec2 place, float height) const;

    LandForm form_;
    int seed_;
    float near_ = 0, far_ = 0, way_length_ = 0;
    std::vector<engine::Vec2> places_;
    std::vector<Step> steps_;  // those of the main way come first
    size_t main_steps_ = 0;
    std::vector<std::vector<Step>> rows_;  // the steps near each row of the land
    std::vector<float> brooks_;
    std::vector<engine::Vec3> bays_;  // z: radius
};

}  // namespace game
