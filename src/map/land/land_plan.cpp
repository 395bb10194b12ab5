/*
 * Works out how high a point of the land lies above the water and how far it is from the nearest
 * way. AddWay() and AddPlace() collect steps and places; Finish() then derives rows, brooks and
 * bays from them, so it has to run after both. At() searches only the steps in the row of its
 * point, raises the ground near ways and places, and lets Wet() cut the water into it. Hides()
 * uses the same rows.
 */
#include "map/land/land_plan.h"

#include "engine/base/noise.h"
#include "engine/data/formats.h"

namespace game {

using engine::CloudNoise;
using engine::Vec2;

namespace {

constexpr float kRow = 120;       // height of the rows by which StepsNear() finds the steps of ways
constexpr float kWayReach = 430;  // beyond that distance, a way has no effect on the land
constexpr float kMargin = 3000;   // land before the start and after the end of the main way

// Falls from 1 at the middle to 0.37 at a distance of size.
float Hill(float away, float size) {
    return std::exp(-away * away / (size * size));
}

}  // namespace

void LandPlan::AddWay(std::vector<Vec2> way) {
    float along = 0;
    for (size_t i = 0; i + 1 < way.size(); ++i) {
        steps_.push_back({way[i], way[i + 1], along});
        along += Distance(way[i], way[i + 1]);
    }
    // A length above 0 means that the main way is already set. Later ways only add steps, and
    // their positions count from 0 again.
    if (way_length_ > 0) return;
    main_steps_ = steps_.size();
    way_length_ = along;
    near_ = way.front().y;
    far_ = way.back().y;
}

Vec2 LandPlan::OnWay(float along) const {
    const auto end = steps_.begin() + ptrdiff_t(main_steps_);
    // Finds the first step that begins beyond the position and takes the one before. With steps
    // beginning at 0, 100 and 250, position 130 lies 30 units into the second. Positions past the
    // end extend the last step.
    const auto next = std::find_if(steps_.begin() + 1, end, [along](const Step& step) { return step.along > along; });
    const Step& step = *(next - 1);
    return step.from + Normalized(step.to - step.from) * (along - step.along);
}

void LandPlan::Finish() {
    rows_.assign(size_t((far_ - near_ + 2 * kMargin) / kRow) + 1, {});
    for (const Step& step : steps_) {
        const float low = std::min(step.from.y, step.to.y) - kWayReach,
                    high = std::max(step.from.y, step.to.y) + kWayReach;
        const auto row = [&](float y) {
            return std::clamp(int((y - near_ + kMargin) / kRow), 0, int(rows_.size()) - 1);
        };
        // A step is copied into the rows up to kWayReach around it, so that a reader needs just
        // one row. With near_ at 0, a step from y 0 to 100 goes into rows 21 to 29.
        for (int i = row(low); i <= row(high); ++i) rows_[size_t(i)].push_back(step);
    }
    for (const float brook : form_.brooks) {
        const size_t before = std::min(size_t(std::max(brook, 0.0f)), places_.size() - 1);
        const Vec2 from = places_[before], to = places_[std::min(before + 1, places_.size() - 1)];
        brooks_.push_back(engine::Lerp(from, to, brook - float(before)).y);
    }
    int side = seed_ % 2 ? 1 : -1, number = 0;
    for (float y = near_ - 900; form_.bays > 0 && y < far_ + kMargin; y += 760, side = -side, ++number) {
        const float chance = engine::HashNoise(number, 1, seed_), width = 430 + 170 * chance;
        bays_.push_back(
            {float(side) * (720 + 130 * engine::HashNoise(number, 2, seed_)), y + 300 * chance, width * form_.bays});
    }
}

const std::vector<LandPlan::Step>& LandPlan::StepsNear(float y) const {
    return rows_[size_t(std::clamp(int((y - near_ + kMargin) / kRow), 0, int(rows_.size()) - 1))];
}

LandPlan::Spot LandPlan::At(Vec2 place) const {
    Spot spot{0, 1e4f, 0};
    for (const Step& step : StepsNear(place.y)) {
        const Vec2 way = step.to - step.from;
        const float part = engine::Clamp01(Dot(place - step.from, way) / Dot(way, way));
        const float away = Distance(place, step.from + way * part);
        // On a tie the earlier step stays, so the main way wins over others.
        if (away >= spot.way) continue;
        spot.way = away;
        spot.along = step.along + part * Length(way);
    }
    const float size = form_.relief_size;
    float height = (CloudNoise(place.x / size + 7, place.y / size, 31 + seed_) - 0.5f) * form_.relief + form_.height +
                   form_.banks * Hill(spot.way, 210);
    // At the cutoff of 430, the hill is down to 0.002, so no edge shows.
    if (form_.islands > 0)
        for (const Vec2 island : places_)
            if (std::abs(island.y - place.y) < kWayReach) height += form_.islands * Hill(Distance(place, island), 175);
    // The fine roughness comes after Wet(), so that shores get it too.
    spot.height = Wet(place, height) + (CloudNoise(place.x / 40, place.y / 40, 77, 3) - 0.5f) * 0.12f;
    return spot;
}

std::string LandPlan::Contents() const {
    std::string contents = engine::ToJson(form_) + std::to_string(seed_);
    const auto add = [&](const auto& list) {
        // Copies raw bytes, so the elements must stay plain values without pointers or padding.
        contents.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof list[0]);
    };
    add(steps_);
    add(places_);
    add(shades);
    add(lights);
    return contents;
}

// Returns the height after brooks, the shore and bays have been cut out.
float LandPlan::Wet(Vec2 place, float height) const {
    for (const float brook : brooks_) {
        const float bed = brook + 90 * std::sin(place.x / 260 + brook) + place.x * 0.12f;
        // Water reaches 62 units to both sides of the bed: 7 units away the limit is -0.5, at 117
        // it is 0.5.
        height = std::min(height, (std::abs(place.y - bed) - 62) / 110);
    }
    if (form_.shore > 0) {
        const float uneven = 70 * std::sin(place.x / 210) + 60 * (CloudNoise(place.x / 90, 3, 61, 3) - 0.5f);
        height = std::min(height, (form_.shore + uneven - place.y) / 90);
    }
    for (const engine::Vec3 bay : bays_) {
        if (std::abs(bay.y - place.y) > bay.z * 1.5f) continue;
        const float uneven = 0.35f * (CloudNoise(place.x / 190, place.y / 190, 61, 3) - 0.5f);
        // Halfway out from the middle of a bay, without unevenness, this gives -0.8.
        height = std::min(height, (Distance(place, bay.XY()) / bay.z - 1 + uneven) * 1.6f);
    }
    return height;
}

bool LandPlan::Hides(Vec2 place, Vec2 size) const {
    constexpr float kWayWidth = 62, kTilt = 0.74f;
    for (const float ahead : {0.0f, kWayReach})  // StepsNear() may miss steps beyond kWayReach
        for (const Step& step : StepsNear(place.y + ahead)) {
            const float beyond = step.from.y - place.y;
            // Something 100 wide and 148 high hides steps that begin within 112 units sideways,
            // from 60 nearer to 200 farther away.
            if (std::abs(step.from.x - place.x) < size.x / 2 + kWayWidth && beyond > -60 && beyond < size.y / kTilt)
                return true;
        }
    return false;
}

}  // namespace game
