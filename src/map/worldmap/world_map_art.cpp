// Paints the land of the world map from above, in the colours of the map. "painted:world,4" is its fourth part, counted
// through all chapters. The land continues from part to part; 0 is what lies below the first one.

#include "engine/base/text.h"
#include "engine/draw/painting.h"
#include "map/land/ground_picture.h"
#include "map/land/planting.h"
#include "map/worldmap/world_map_layout.h"

namespace game {
namespace {

using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;

// ---- Lands ----

struct Growth {
    std::string picture;  // "fir,1/7d9a58/..."
    float height;
    Plant::Habitat grows = Plant::Habitat::Meadow;
};

// A land reaches from first_part up to the part before the next entry's first_part.
struct ChapterLand {
    int first_part;
    LandColors colors;
    std::vector<Growth> growth;  // equally frequent, so the most frequent ones are listed twice
};

// Takes ten colours in the order of the fields below. They are read by index without a check of
// the length, so each list must have all ten.
LandColors Colors(std::initializer_list<uint32_t> hex, float cobbles = 0) {
    const auto at = [&](size_t i) { return Rgb(hex.begin()[i]); };
    return {.grass = at(0),
            .meadow = at(1),
            .moss = at(2),
            .sand = at(3),
            .shallow = at(4),
            .deep = at(5),
            .way = at(6),
            .way_dark = at(7),
            .rim = at(8),
            .haze = at(9),
            .cobbles = cobbles};
}

// The land of each chapter, as on its map (assets/content/bundles/map_*). The last land has no end.
const ChapterLand& LandOf(int part) {
    // Never destroyed, because a thread may still be painting when the program ends.
    static const auto& all = *new std::vector<ChapterLand>{
        {1,
         Colors({0x53703f, 0x7d8a45, 0x38565a, 0xd9a878, 0x6f7fb0, 0x2c3a78, 0xd8a57c, 0x8a5a58, 0xffc27a, 0xf2a07e}),
         {{"fir,1/7d9a58/3c6254/213a4c/e08a4a", 118},
          {"crown,3/e8a04c/a85a48/54335a/ffb060", 102},
          {"fir,2/7d9a58/3c6254/213a4c/e08a4a", 118},
          {"bush,4/9aa854/4d6e4c/28414e/e09a50", 48},
          {"crown,8/e8a04c/a85a48/54335a/ffb060", 102},
          {"boat,1/a8744e/4a3c40/2a2430", 40, Plant::Habitat::Shore},
          {"guest,swan", 38, Plant::Habitat::Water}}},
        {2,
         Colors({0x1f5a5c, 0x2f7568, 0x173f56, 0x6a93a0, 0x1f6f86, 0x0b2a52, 0x8fa0a4, 0x3c5264, 0x9fe8ff, 0x3f7f9c}),
         {{"fir,1/4f9a94/1f5560/0f2c46/7fd0e0", 118},
          {"fir,2/4f9a94/1f5560/0f2c46/7fd0e0", 118},
          {"crown,3/7fa8d8/3f5a98/1c2a5c/a0d8ff", 102},
          {"paper_lantern,1/ffb24a", 34, Plant::Habitat::Water},
          {"bush,4/4fa890/1f5f64/102f4a/80d8e0", 48}}},
        {4,
         Colors({0x8a6a34, 0xb8853a, 0x5e5238, 0xdcae72, 0x7c7a8c, 0x3a3f66, 0xe2bd8a, 0x94653f, 0xffd08a, 0xf0a860}),
         {{"hill,1/a07c3c/8c5a3a/3a2a2c/ffd27a", 108},
          {"crown,3/f0a03c/b85f34/5c3440/ffc070", 102},
          {"hill,2/a07c3c/8c5a3a/3a2a2c/ffd27a", 100},
          {"bush,4/c89a48/86683c/47403c/ffb860", 48},
          {"crown,12/f0a03c/b85f34/5c3440/ffc070", 102},
          {"mushrooms,1/e0603c/ffe8c8/c8a078", 34}}},
        {6,
         Colors({0x5a4250, 0x6e4c50, 0x3c3048, 0x8a6a60, 0x6a3c4c, 0x2a1c3c, 0xa88478, 0x5a4048, 0xffa060, 0xb8503c},
                0.6f),
         {{"house,1/8a6a62/6a3c40/241828/ffb04a", 122},
          {"house,2/74606c/4a3c5c/201828/ff9a3c", 116},
          {"house,3/8a6a62/6a3c40/241828/ffb04a", 118},
          {"fir,1/6a5a58/4a3a48/2a2238/ff8a4a", 112},
          {"house,4/74606c/4a3c5c/201828/ff9a3c", 122},
          {"bush,4/7c5c54/523c48/2c2238/ff9a58", 48}}},
        {8,
         Colors({0x5f7358, 0x7f8a62, 0x3f5c58, 0xa8a880, 0x4f8a80, 0x1c4a56, 0xb4ac86, 0x6a6a58, 0xd8f0b0, 0x9cc0a4}),
         {{"boat,2/8a6a50/4a3c40/2a2430", 44, Plant::Habitat::Shore},
          {"bush,4/8aa468/557058/304a48/c8e8a0", 52},
          {"boat,1/8a6a50/4a3c40/2a2430", 44, Plant::Habitat::Shore},
          {"boat,4/5f7c80/4a3c40/2a2430", 44, Plant::Habitat::Shore},
          {"rock,6/c0bab6/c0bab6/384661/c0bab6", 36},
          {"bush,5/8aa468/557058/304a48/c8e8a0", 52},
          {"pole,1/6f6250/6a5048/3a2c34", 44, Plant::Habitat::Shore}}},
        {10,
         Colors({0x8aa457, 0xb9bd62, 0x5c8a6c, 0xf0dca8, 0x9cc4d4, 0x4a80a8, 0xf4e0b4, 0xb49468, 0xfff4c8, 0xffe4b4}),
         {{"fir,1/a8bc6c/64905c/3c6460/fff0b0", 118},
          {"crown,3/f4d470/c09c4c/746844/fff4c0", 102},
          {"fir,2/a8bc6c/64905c/3c6460/fff0b0", 118},
          {"crown,8/f4d470/c09c4c/746844/fff4c0", 102},
          {"guest,sheep", 40},
          {"bush,4/c4cc74/84a05c/4c7460/fff0b0", 48},
          {"guest,swan", 38, Plant::Habitat::Water}}},
        {12,
         Colors({0x2a2f66, 0x3a3f7c, 0x1e2454, 0x5c5c94, 0x2c3a80, 0x0c1040, 0x7c7cb4, 0x3a3a70, 0xb4b0ff, 0x343a80}),
         {{"fir,1/4a5498/283068/141a44/9a9cff", 118},
          {"crown,3/6c5cac/3c3478/1c1a48/c0a8ff", 102},
          {"fir,2/4a5498/283068/141a44/9a9cff", 118},
          {"house,1/4a4a80/343064/10102c/ffd27a", 116},
          {"mushrooms,1/8c7cf0/e4e0ff/6a6aa8", 34},
          {"bush,4/565aa4/30346c/181c48/a8a4ff", 48}}},
    };
    // Finds the first land that begins after this part and takes the one before it: for part 5
    // that is the land from 4, since the next begins at 6. The list must stay sorted by
    // first_part. Raising the part to at least 1 gives part 0 the first land, where there would
    // otherwise be no entry before the one found.
    const auto next = std::ranges::upper_bound(all, std::max(part, 1), {}, &ChapterLand::first_part);
    return *(next - 1);
}

constexpr int kLastPart = 13;  // fades into the sky, which is in templates/world/small_hours.json

// Returns 0 where the land belongs to the chapter below that border, 1 where it belongs to the one above it.
float ShareAbove(Vec2 at, float border) {
    constexpr float kBlend = 210;
    // The noise moves the border up and down, so that it doesn't show as a straight line. Where
    // the noise is 0.5, the blend runs from 210 below the border to 210 above it. Ground and
    // plants both use this function and therefore change at the same places.
    const float uneven = 260 * (engine::CloudNoise(at.x / 210, at.y / 150, 61, 3) - 0.5f);
    return Ease(-kBlend, kBlend, at.y - border + uneven);
}

// Near the border between two chapters, things from both of them are mixed.
const ChapterLand& LandAt(Vec2 place, float chance) {
    // At 2.3 part heights this gives 3, whose lower border is at 2, and at 2.6 it gives 4. The
    // choice is then between that part and the one below it. If both belong to one chapter, LandOf
    // returns the same land either way.
    const int next = int(std::lround(place.y / WorldMapLayout::kPartHeight)) + 1;  // begins at the nearest border
    return LandOf(ShareAbove(place, WorldMapLayout::BottomOf(next)) > chance ? next : next - 1);
}

// ---- The ground ----

constexpr float kPixels = 1080 / GroundPicture::kWidth;  // per land unit
constexpr int kMargin = 8;  // additional rows at both ends, so that neighbours meet without a seam
constexpr int kWidth = 1080, kHeight = int(WorldMapLayout::kPartHeight) + 2 * kMargin;

// The plan is in land units, hence the divisions by kPixels. It takes in the way and the side
// nodes of both neighbours, so that the land at a border has the same shape in the pictures on
// either side.
LandPlan PlanAround(int part) {
    LandPlan plan({.height = 0.16f, .relief = 2.3f, .relief_size = 520, .banks = 0.75f, .islands = 0.6f, .bays = 0}, 3);
    const float bottom = WorldMapLayout::BottomOf(part), height = WorldMapLayout::kPartHeight;
    std::vector<Vec2> way;
    for (float y = std::max(bottom - height, 20.0f); y < bottom + 2 * height; y += 20)
        way.push_back(Vec2{WorldMapLayout::WayAt(y), y} / kPixels);
    plan.AddWay(std::move(way));
    for (int near = part - 1; near <= part + 1; ++near)
        for (int i = 0; i < WorldMapLayout::kSideNodes; ++i)
            plan.AddPlace(WorldMapLayout::SideNodeOf(near, i) / kPixels);
    // Comes after the way and all places have been added, and before the plan is asked for heights
    // or distances.
    plan.Finish();
    return plan;
}

// ---- What stands on it ----

struct GrownThing {
    // Points into the map of pictures in Grow. A std::map doesn't move its elements when others
    // are added, so the pointer stays valid until Grow returns.
    const engine::Bitmap* picture;
    Vec2 foot, size;
};

// Splits at the first comma: "fir,1/7d9a58" asks the painter "fir" for "1/7d9a58". An unknown
// painter gives an empty bitmap, which Grow skips.
engine::Bitmap PictureOf(const std::string& name) {
    const size_t comma = name.find(',');
    const engine::PaintedPicture* picture = engine::FindPainted(name.substr(0, comma));
    if (!picture) return {};
    Painting painting(picture->width, picture->height);
    picture->paint(painting, std::string_view(name).substr(comma + 1));
    return painting.Finished();
}

// Returns whether a thing would hide the way, a name or a side node.
bool IsInTheWay(const LandPlan& plan, int part, Vec2 foot, Vec2 size) {
    constexpr float kRoom = 30;
    // Follows the thing from its foot to beyond its top, because the way may bend behind it. A
    // height of 118 is checked at 0, 20 and so on up to 120. A width of 100 needs a distance of at
    // least 80 from the way.
    for (float up = 0; up < size.y + 20; up += 20)
        if (plan.At((foot + Vec2{0, up}) / kPixels).way * kPixels < size.x / 2 + kRoom) return true;
    // Tests whether two rectangles overlap. The foot is the middle of the thing's lower edge, but
    // place is the centre of its room, so only the latter is halved vertically.
    const auto hides = [&](Vec2 place, Vec2 room) {
        return std::abs(foot.x - place.x) < (size.x + room.x) / 2 && foot.y < place.y + room.y / 2 &&
               foot.y + size.y > place.y - room.y / 2;
    };
    if (hides(WorldMapLayout::NameOf(part), WorldMapLayout::kNameSize)) return true;
    for (int i = 0; i < WorldMapLayout::kSideNodes; ++i)
        if (hides(WorldMapLayout::SideNodeOf(part, i), {110, 110})) return true;
    return false;
}

// The ranges leave gaps on purpose of a clear shoreline: at a height of -0.1 or 0.07 nothing
// grows.
bool Suits(Plant::Habitat habitat, float height) {
    if (habitat == Plant::Habitat::Water) return height < -0.12f;
    return habitat == Plant::Habitat::Shore ? height > -0.05f && height < 0.06f : height > 0.09f;
}

// Chance depends only on the try, the kind and the part that a thing belongs to, not on the part
// being painted. A tree across a border is thus found again, at the same place and size, when the
// neighbour is painted.
void Grow(Painting& p, const LandPlan& plan, int part) {
    constexpr int kTries = 190;  // for each part; many places aren't suitable
    std::map<std::string, engine::Bitmap> pictures;
    std::vector<GrownThing> things;
    for (int from = part - 1; from <= part + 1; ++from) {  // things of the neighbours reach into this part
        // Starts empty for each part. If things also kept their distance from those of other
        // parts, the result would depend on which parts were visited before, and neighbouring
        // pictures would differ.
        std::vector<Vec2> feet;
        const float bottom = WorldMapLayout::BottomOf(from), length = WorldMapLayout::kPartHeight;
        for (int i = 0; i < kTries && from <= kLastPart; ++i) {
            const auto chance = [&](int kind) { return HashNoise(i, kind, from + 20); };
            // In the last part, feet stay out of the upper 190 units, where the land fades away.
            const Vec2 foot{kWidth * (chance(1) - 0.5f),
                            bottom + (from == kLastPart ? length - 190 : length) * chance(2)};
            const std::vector<Growth>& growth = LandAt(foot, chance(3)).growth;
            // Takes the entries in turn, so an entry that is listed twice gets twice as many
            // tries. With seven entries, 190 tries give each of them 27 or 28.
            const auto& [name, usual_height, grows] = growth[size_t(i) % growth.size()];
            if (!Suits(grows, plan.HeightAt(foot / kPixels))) continue;
            // An empty picture is kept too, so an unknown name is looked up only once.
            if (!pictures.contains(name)) pictures[name] = PictureOf(name);
            const engine::Bitmap& picture = pictures[name];
            if (!picture) continue;
            // Varies the size by up to 12 percent: 118 becomes about 104 for a chance of 0 and 132
            // for 1.
            const float height = usual_height * (0.88f + 0.24f * chance(4));
            const Vec2 size{height * float(picture.width) / float(picture.height), height};
            // Measured by the size of the new thing. If it is 100 wide and 118 high, another foot
            // is too near within 60 sideways and about 35 vertically.
            const auto is_near = [&](Vec2 other) {
                return std::abs(other.x - foot.x) < size.x * 0.6f && std::abs(other.y - foot.y) < size.y * 0.3f;
            };
            if (std::ranges::any_of(feet, is_near) || IsInTheWay(plan, from, foot, size)) continue;
            feet.push_back(foot);
            things.push_back({&picture, foot, size});
        }
    }
    // Things higher up are painted first, so that those further down, which stand nearer, cover
    // them.
    std::ranges::stable_sort(things, std::greater(), [](const GrownThing& thing) { return thing.foot.y; });
    const Vec2 corner{-kWidth / 2.0f, WorldMapLayout::BottomOf(part) - kMargin};
    for (const auto& [picture, foot, size] : things) {
        const float scale = size.y / float(picture->height);
        const Vec2 at = foot - corner;
        if (at.y > kHeight + 20 || at.y + size.y < 0) continue;
        p.Fill(engine::Oval(at, size.x * 0.48f, size.y * 0.1f), Rgb(0x08081c, 0.3f));
        // The picture goes 3 percent of its height below the foot, so that it stands in its shadow
        // and not above it.
        p.Put(*picture, {{scale, 0}, {0, scale}, at - Vec2{size.x / 2, size.y * 0.03f}});
    }
}

void PaintWorld(Painting& p, std::string_view which) {
    // Without a readable number, part 1 is painted.
    const int part = engine::ParseNumber<int>(which).value_or(1);
    const LandPlan plan = PlanAround(part);
    const float bottom = WorldMapLayout::BottomOf(part);
    const auto paint = [&](const ChapterLand& land) {
        return GroundPicture::Paint(plan, land.colors, (bottom - kMargin) / kPixels, kHeight, kPixels);
    };
    // Comparing addresses is enough, because LandOf returns entries of one list. For part 5, the
    // part below has the same land and needs no second ground, but the part above begins another
    // chapter.
    const ChapterLand &own = LandOf(part), &below = LandOf(part - 1), &above = LandOf(part + 1);
    const engine::Bitmap ground = paint(own), lower = &below == &own ? engine::Bitmap() : paint(below),
                         upper = &above == &own ? engine::Bitmap() : paint(above);
    p.FillAll([&](Vec2 at) {
        // Rows of the bitmap count from the top and at.y from the bottom, so at.y 0 reads the last
        // row.
        const int x = int(at.x), y = kHeight - 1 - int(at.y);
        const Vec2 place = at + Vec2{-kWidth / 2.0f, bottom - kMargin};
        Color color = ground.At(x, y);
        if (lower) color = Lerp(lower.At(x, y), color, ShareAbove(place, bottom));
        if (upper) color = Lerp(color, upper.At(x, y), ShareAbove(place, bottom + WorldMapLayout::kPartHeight));
        if (part == kLastPart) {
            // The land turns to haze between 330 and 60 below its uneven end, and becomes
            // transparent over the last 70. By then it has almost the colour of the haze, so no
            // hard edge of land shows.
            const float end = WorldMapLayout::BottomOf(part + 1) + 50 * (engine::CloudNoise(at.x / 90, 3, 5, 3) - 0.5f);
            color = Lerp(color, own.colors.haze, Ease(end - 330, end - 60, place.y));
            color.a = Ease(end, end - 70, place.y);
        }
        return color;
    });
    // Comes after the ground, which fills the whole picture and would cover the things.
    Grow(p, plan, part);
}

// With both margins the picture is 16 rows higher than a part.
PAINTED({"world", kWidth, kHeight, PaintWorld})

}  // namespace
}  // namespace game
