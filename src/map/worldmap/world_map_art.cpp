// Paints the land of the world map from above. "painted:world,1/grass/meadow/moss/sand/shallow/deep/trees" is one part
// of a chapter: a seed, six colours, and what stands there:
//
//   firs crowns houses hills
//   nothing                    only low bushes and rocks
//
// The way winds through the middle. Nothing grows on it.

#include "engine/base/colors.h"
#include "engine/base/text.h"
#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Painting;
using engine::Vec2;
using engine::outlines::Ease;

constexpr int kWidth = 1080, kHeight = 1000;  // each picture overlaps those of the neighbouring parts a little
constexpr float kMargin = 50, kFade = 100;

float WayAt(float y) {  // follows the marks in templates/world/part.json
    return 540 + 270 * std::sin((y - kMargin - 50) / 90 * engine::kPi / 5);
}

struct Growth {
    std::string_view name;
    std::vector<std::string> pictures;  // "fir,1/7d9a58/..."
    float low, high;
    int count;
};

const Growth& GrowthOf(std::string_view name) {
    // Never destroyed, because a thread may still be painting when the program ends.
    static const auto& all = *new std::vector<Growth>{
        {"firs",
         {"fir,1/4f9a94/1f5560/0f2c46/7fd0e0", "fir,2/6f8a68/2f5a54/1a3846/e0a06a",
          "bush,4/5f9a80/2a5f5a/16344a/90c8b0"},
         90,
         130,
         42},
        {"crowns",
         {"crown,3/e0a050/a8583c/5a2c48/ffc87a", "crown,8/a8b060/5c7448/2c4448/f0d080",
          "bush,5/d88a50/8a4a40/4a2a48/ffb070"},
         90,
         120,
         40},
        {"houses",
         {"house,1/b88a80/6a4a68/2a1c30/ffb050", "house,2/a89098/7a4a50/2a1c30/ff9a40",
          "house,5/c09a88/54506c/2a1c30/ffc060"},
         96,
         124,
         30},
        {"hills", {"hill,1/a8b050/9a6a48/4a3040/ffd070", "crown,12/d8a850/96603c/523048/ffd08a"}, 92, 122, 34},
        {"nothing", {"bush,4/8a90d0/4a50a0/262a70/c0c8ff", "rock,3/a8a8e0/8080c0/3c3c80/c0c0ff"}, 44, 70, 30},
    };
    const auto found = std::ranges::find(all, name, &Growth::name);
    return found == all.end() ? all.front() : *found;
}

engine::Bitmap PictureOf(const std::string& name) {
    const size_t comma = name.find(',');
    const engine::PaintedPicture* picture = engine::FindPainted(name.substr(0, comma));
    if (!picture) return {};
    Painting painting(picture->width, picture->height);
    picture->paint(painting, std::string_view(name).substr(comma + 1));
    return painting.Finished();
}

void Grow(Painting& p, const Growth& growth, int seed, const std::function<float(Vec2)>& height) {
    std::vector<engine::Bitmap> pictures;
    for (const std::string& name : growth.pictures) pictures.push_back(PictureOf(name));
    std::vector<Vec2> places;
    for (int i = 0; i < growth.count * 4 && int(places.size()) < growth.count; ++i) {
        const Vec2 at{kWidth * HashNoise(i, 1, seed), kFade * 0.7f + (kHeight - 2 * kFade) * HashNoise(i, 2, seed)};
        const bool in_the_way = std::abs(at.x - WayAt(at.y)) < 120 || std::abs(at.x - WayAt(at.y + 60)) < 110;
        if (!in_the_way && height(at) > 0.05f) places.push_back(at);
    }
    std::ranges::stable_sort(places, std::greater(), &Vec2::y);
    for (size_t i = 0; i < places.size(); ++i) {
        const engine::Bitmap& picture = pictures[i % pictures.size()];
        if (!picture.width) continue;
        const float tall = engine::Lerp(growth.low, growth.high, HashNoise(int(i), 3, seed)),
                    scale = tall / float(picture.height);
        p.Fill(engine::Oval(places[i], tall * 0.32f, tall * 0.1f), engine::Rgb(0x08081c, 0.35f));
        p.Put(picture, {{scale, 0}, {0, scale}, places[i] - Vec2{float(picture.width) * scale / 2, tall * 0.03f}});
    }
}

void PaintWorld(Painting& p, std::string_view which) {
    const auto parts = engine::Split(which, '/', engine::Empty::Drop);
    const auto color = [&](size_t i) {
        return engine::ParseColor("#" + std::string(i < parts.size() ? parts[i] : "406040")).value_or(Color());
    };
    const int seed = parts.empty() ? 1 : engine::ParseNumber<int>(parts[0]).value_or(1);
    const Color grass = color(1), meadow = color(2), moss = color(3), sand = color(4), shallow = color(5),
                deep = color(6);
    const auto height = [seed](Vec2 at) {
        const float way = (at.x - WayAt(at.y)) / 250;
        return (CloudNoise(at.x / 300 + 9, at.y / 300, seed, 4) - 0.52f) * 2.2f + 0.75f * std::exp(-way * way);
    };
    p.FillAll([=](Vec2 at) {
        const float high = height(at), field = CloudNoise(at.x / 130, at.y / 110, seed + 3, 3),
                    speck = HashNoise(int(at.x / 2), int(at.y / 2), 5);
        Color land = Lerp(Lerp(moss, grass, Ease(0.3f, 0.5f, field)), meadow, Ease(0.52f, 0.72f, field));
        const float slope = height(at + Vec2{-9, 9}) - high;  // lit from behind on the left
        const float light = std::clamp(1 - slope * 2.4f, 0.72f, 1.3f) * (0.95f + 0.1f * speck);
        land = {land.r * light, land.g * light, land.b * light, 1};
        const float wave = std::sin(high * 60 + CloudNoise(at.x / 60, at.y / 40, seed, 2) * 5);
        const Color water =
            Lerp(Lerp(shallow, deep, Clamp01(-high * 2.4f)), Color(), high > -0.3f && wave > 0.86f ? 0.14f : 0);
        Color ground = high > 0 ? Lerp(Lerp(sand, Color(), 0.12f), land, Ease(0.02f, 0.1f, high)) : water;
        const float edge =
            std::min(at.y, float(kHeight) - at.y) + 46 * (CloudNoise(at.x / 90, at.y / 50, seed + 8, 3) - 0.5f);
        ground.a = Ease(8, kFade, edge);
        return ground;
    });
    if (parts.size() > 7) Grow(p, GrowthOf(parts[7]), seed, height);
}

PAINTED({"world", kWidth, kHeight, PaintWorld})

}  // namespace
}  // namespace game
