#pragma once
// What lies where in the land of a chapter: ways, places to rest, water, shadows and lamplight. It is laid out once,
// and then only read, from any thread: the ground is painted beside the game. All in land units, x to the right, y
// away.

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/describe.h"

namespace game {

// How high the land lies above its water.
struct LandForm {
    float height = 0.2f;  // on the whole; below 0 there is more water than land
    float relief = 2.3f, relief_size = 460;
    float banks = 0.7f;         // more along the ways
    float islands = 0;          // and around the places
    float bays = 1;             // how far the lake reaches in from both sides; 0: not at all
    float shore = 0;            // where the land ends and the lake begins; 0: nowhere
    std::vector<float> brooks;  // that cross the way: 2.5 is half-way from the third place to the fourth
    DESCRIBE(LandForm, fields(height, relief, relief_size, banks, islands, bays, shore, brooks))
};

class LandPlan {
public:
    LandPlan(const LandForm& form, int seed) : form_(form), seed_(seed) {}

    // ---- Laying it out. The main way comes first ----
    void AddWay(std::vector<engine::Vec2> way);
    void AddPlace(engine::Vec2 place) { places_.push_back(place); }
    void Finish();  // before anybody reads

    struct Patch {
        engine::Vec2 at, reach;
        float amount;
    };
    std::vector<Patch> shades, lights;  // on the ground

    // ---- Reading ----
    struct Spot {
        float height;  // below 0: water
        float way;     // how far the next way is
        float along;   // where on that; for planks
    };
    Spot At(engine::Vec2 place) const;
    float HeightAt(engine::Vec2 place) const { return At(place).height; }

    float Near() const { return near_; }  // where the main way begins and ends
    float Far() const { return far_; }
    const std::vector<engine::Vec2>& Places() const { return places_; }
    engine::Vec2 OnWay(float along) const;  // of the main way
    float WayLength() const { return way_length_; }
    int Seed() const { return seed_; }
    std::string Contents() const;  // differs when anything does that can be read here

    // Whether something of that size, standing there, would hide a way or a place from the player.
    bool Hides(engine::Vec2 place, engine::Vec2 size) const;

private:
    struct Step {  // a piece of a way
        engine::Vec2 from, to;
        float along;
    };
    const std::vector<Step>& StepsNear(float y) const;
    float Wet(engine::Vec2 place, float height) const;

    LandForm form_;
    int seed_;
    float near_ = 0, far_ = 0, way_length_ = 0;
    std::vector<engine::Vec2> places_;
    std::vector<Step> steps_;  // first those of the main way
    size_t main_steps_ = 0;
    std::vector<std::vector<Step>> rows_;  // those near each stretch of the land
    std::vector<float> brooks_;
    std::vector<engine::Vec3> bays_;  // z: how wide
};

}  // namespace game
