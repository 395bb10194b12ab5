/*
 * Scatters the props of a scene over the land and adds their shadows and lights to the plan.
 * PlantLand gives each kind to one Gardener, which draws random places, tests the ground and the
 * room there, and stores what passes; plants along the main way skip these tests. All draws come
 * from a single random sequence seeded by the plan, so one more or one fewer draw changes
 * everything sown after it. The sorted props are moved out at the end, so nothing may be sown
 * after that.
 */
#include "map/land/planting.h"

#include "engine/base/noise.h"
#include "engine/base/random.h"
#include "map/land/ground_picture.h"

namespace game {

using engine::Vec2;

namespace {

constexpr float kBefore = 1500, kBeyond = 2700;  // land that can be seen from the ends of the main way
constexpr float kFromWay = 62, kFromPlace = 150;
constexpr float kTall = 70;  // lower things may stand in front of the way
constexpr int kTries = 12;   // for each plant, because not every place is suitable

class Gardener {
public:
    explicit Gardener(LandPlan& plan) : plan_(plan), chance_(11 + plan.Seed()) {}

    void Sow(const Plant& plant) {
        // Counts before the early return, so that `kind_ - 1` stays the index in the scene's list
        // even when a kind without pictures is skipped.
        ++kind_;
        if (plant.pictures.empty()) return;
        if (plant.grows == Plant::Habitat::Wayside) return LineTheWay(plant);
        const float length = plan_.Far() - plan_.Near() + kBefore + kBeyond;
        // With 7200 units of land and a count of 20, 144 plants are wanted, and up to 1728 places
        // are tried. If too few are suitable, fewer plants grow.
        const int wanted = int(plant.count * length / 1000);
        int planted = 0;
        for (int i = 0; i < wanted * kTries && planted < wanted; ++i) {
            const Vec2 at{chance_.NextFloat(-GroundPicture::kWidth / 2, GroundPicture::kWidth / 2),
                          chance_.NextFloat(plan_.Near() - kBefore, plan_.Far() + kBeyond)};
            const float height = chance_.NextFloat(plant.low, plant.high);
            // HasRoom must come last, because it reserves the place when it succeeds.
            if (!Likes(plant, at) || !HasRoom(plant, at, height)) continue;
            Put(plant, at, height);
            ++planted;
        }
    }

    std::vector<Prop> Finish() {
        std::ranges::stable_sort(props_, std::greater(), [](const Prop& prop) { return prop.at.y; });
        return std::move(props_);
    }

private:
    bool Likes(const Plant& plant, Vec2 at) const {
        // `kind_` shifts the noise a little, so the groves of different kinds overlap without
        // being the same.
        if (plant.grows == Plant::Habitat::Grove &&
            engine::CloudNoise(at.x / 330, at.y / 330 + float(kind_) * 0.3f, 5 + plan_.Seed(), 2) < 0.47f)
            return false;
        const LandPlan::Spot spot = plan_.At(at);
        switch (plant.grows) {
            case Plant::Habitat::Shore:
                return spot.height > -0.09f && spot.height < 0.035f && spot.way > kFromWay + 20;
            case Plant::Habitat::Water:
                return spot.height < -0.12f && spot.way > 2 * kFromWay;
            default:
                // Grove and Meadow end up here. Heights from 0.035 to 0.09 stay bare between shore
                // and meadow.
                return spot.height > 0.09f && spot.way > kFromWay;
        }
    }

    bool HasRoom(const Plant& plant, Vec2 at, float height) {
        const auto is_near = [&](Vec2 place) { return Distance(place, at) < kFromPlace; };
        if (std::ranges::any_of(plan_.Places(), is_near)) return false;
        const Vec2 picture = plant.pictures.front().Size();
        // The first picture stands for all, so pictures of one kind should have similar
        // proportions. At 260 by 430, a height of 86 gives a width of 52.
        const float width = height * picture.x / std::max(picture.y, 1.0f);
        if (height > kTall && plan_.Hides(at, {width * 0.9f, height})) return false;
        // Such plants neither keep a distance nor reserve a place.
        if (plant.room <= 0) return true;
        // Compares with the places of earlier kinds too, but only by the room of the new plant.
        // Sow kinds that need much room with this in mind.
        for (const Vec2 other : taken_)
            if (std::abs(at.x - other.x) < plant.room && std::abs(at.y - other.y) < plant.room * 0.9f) return false;
        taken_.push_back(at);
        return true;
    }

    // Plants along the main way, left and right in turn.
    void LineTheWay(const Plant& plant) {
        constexpr float kAside = 74;
        int number = 0;
        for (float along = plant.room / 2; along < plan_.WayLength(); along += plant.room, ++number) {
            const Vec2 on = plan_.OnWay(along), way = Normalized(plan_.OnWay(along + 10) - on);
            const float height = chance_.NextFloat(plant.low, plant.high), side = number % 2 ? kAside : -kAside;
            // For a way that leads straight away, (0, 1), this vector is (1, 0), so the first
            // plant stands on the left.
            const Vec2 at = on + Vec2{way.y, -way.x} * side;
            // A node counts as hidden from 90 units nearer than the plant to 1.5 heights beyond
            // it. The plant is then left out, and the sides still alternate.
            const bool hides = std::ranges::any_of(plan_.Places(), [&](Vec2 place) {
                return std::abs(place.x - at.x) < 130 && place.y > at.y - 90 && place.y - at.y < height * 1.5f;
            });
            if (!hides) Put(plant, at, height);
        }
    }

    void Put(const Plant& plant, Vec2 at, float height) {
        props_.push_back({size_t(kind_ - 1), size_t(chance_.Next(int(plant.pictures.size()))), at, height,
                          chance_.NextFloat(0.88f, 1.08f)});
        if (plant.shade > 0) {
            const float wide = height * plant.shade;
            // The wide shadow falls to the right and towards the viewer; the small one darkens the
            // foot.
            plan_.shades.push_back({at + Vec2{height * 0.16f, -height * 0.16f}, {wide, wide * 0.8f}, 0.5f});
            plan_.shades.push_back({at, {wide * 0.55f, wide * 0.4f}, 0.35f});
        }
        if (plant.lamp > 0 && plant.drift == 0) plan_.lights.push_back({at + Vec2{12, 0}, {230, 200}, 0.55f});
    }

    LandPlan& plan_;
    engine::Random chance_;
    int kind_ = 0;
    std::vector<Vec2> taken_;
    std::vector<Prop> props_;
};

}  // namespace

std::vector<Prop> PlantLand(const std::vector<Plant>& plants, LandPlan& plan) {
    Gardener gardener(plan);
    for (const Plant& plant : plants) gardener.Sow(plant);
    for (const Vec2 place : plan.Places()) {
        plan.shades.push_back({place + Vec2{14, -22}, {150, 110}, 0.35f});
        plan.lights.push_back({place, {260, 210}, 0.1f});
    }
    return gardener.Finish();
}

}  // namespace game
