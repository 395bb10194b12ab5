// Paints chests, coins, medals and ribbons.
//
//   painted:chest_body,common    or uncommon, rare, founders. Likewise chest_lid, and chest_open: the inside of the lid
//   painted:chest,common         the whole chest, closed
//   painted:coin
//   painted:medal                painted:medal,dark is one that isn't won yet
//   painted:ribbon               a band with two tails, for a few words

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::Color;
using engine::Outline;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;
using engine::outlines::Turned;
namespace outlines = engine::outlines;

// ---- Chests ----

struct Wood {
    std::string_view name;
    Color top, bottom, rim;
    Color cloth, glow;  // inside the lid
};
// The first entry is also the fallback of WoodOf, so it has to stay the common one.
constexpr Wood kWoods[] = {
    {"common", Rgb(0xd07a48), Rgb(0x6e2f3a), Rgb(0x2a0c26), Rgb(0x6a1f4a), Rgb(0xffb04a)},
    {"uncommon", Rgb(0x5fc48a), Rgb(0x1f5a52), Rgb(0x06281f), Rgb(0x1a5a4a), Rgb(0xd8ffa0)},
    {"rare", Rgb(0x5a8cf0), Rgb(0x2a2f8a), Rgb(0x100c3c), Rgb(0x2a1f7a), Rgb(0x9ad0ff)},
    {"founders", Rgb(0xb45ce0), Rgb(0x4a1a80), Rgb(0x1c0638), Rgb(0x501470), Rgb(0xffc0f0)},
};

// A picture asked for without a kind passes an empty name and gets the common wood. PaintLid
// treats an empty name as common too when it chooses the emblem.
const Wood& WoodOf(std::string_view which) {
    for (const Wood& wood : kWoods)
        if (wood.name == which) return wood;
    return kWoods[0];
}

constexpr Painting::Body kGold = {.top = Rgb(0xffe58a),
                                  .bottom = Rgb(0xd98a1c),
                                  .rim = Rgb(0x6a3208),
                                  .bevel = 0.045f,
                                  .rim_width = 0.012f,
                                  .gloss = 0};

Painting::Body BodyOf(const Wood& wood) {
    return {.top = wood.top, .bottom = wood.bottom, .rim = wood.rim, .bevel = 0.1f, .rim_width = 0.018f, .gloss = 0};
}

// Adds the grain of the wood, and gaps between the planks.
void AddPlanks(Painting& p, const Outline& board, float from, float step) {
    p.FillAll([&](Vec2 at) {
        // An outline gives the distance to its edge, negative inside. Stopping 0.02 before the
        // edge keeps the grain off the rim.
        if (board(at) > -0.02f) return Color(0, 0, 0, 0);
        // Example with from = -0.86 and step = 0.19: the height -0.5 gives row 1.89, which is
        // plank 1 at 0.89 of its height.
        const float row = (at.y - from) / step, plank = std::floor(row), in = row - plank;
        // The distance to the nearer edge of the plank, so the gap darkens evenly on both sides of
        // a seam.
        const float gap = Ease(0.09f, 0.03f, std::min(in, 1 - in));
        // Fine lines along the plank, bent by the inner sine. The plank's number shifts both
        // waves, so neighbouring planks don't show the same grain.
        const float grain = 0.5f + 0.5f * std::sin(at.y * 90 + std::sin(at.x * 7 + plank * 2) * 2.2f + plank * 5);
        // The larger of the two and not their sum, so the grain doesn't make the gaps darker
        // still.
        return Color(0.1f, 0.02f, 0.1f, std::max(gap * 0.6f, grain * grain * 0.16f));
    });
}

// A crescent: the max keeps what is inside the first circle and outside a second one, which is a
// little smaller and moved to the upper right before the turn. For size 0.12 the second radius is
// about 0.103.
float Moon(Vec2 at, float size) {
    at = Turned(at, -20);
    return std::max(outlines::Circle(at, size), size * 0.86f - engine::Length(at - Vec2{size * 0.48f, size * 0.22f}));
}

void PaintBody(Painting& p, std::string_view which) {
    p.MeasureFromCenter();
    const Outline box = [](Vec2 at) {
        // Narrows towards the bottom: half the width is 0.76 at y = -0.1 and about 0.72 at y =
        // -0.86.
        return outlines::Box(at - Vec2{0, -0.47f}, {0.76f - 0.05f * (-0.1f - at.y), 0.39f}, 0.07f);
    };
    p.Solid(box, BodyOf(WoodOf(which)));
    // Starts at the lower edge of the box, -0.47 - 0.39 = -0.86, so the lowest plank is a whole
    // one.
    AddPlanks(p, box, -0.86f, 0.19f);
    Painting::Body nail = kGold;
    nail.top = Rgb(0xfff6c0), nail.bottom = Rgb(0xffc24a), nail.bevel = 0.03f, nail.rim_width = 0.008f;
    // The same x as the bands in PaintLid, so that they meet when the chest is closed.
    for (const float x : {-0.53f, 0.53f}) {
        p.Solid([x](Vec2 at) { return outlines::Box(at - Vec2{x, -0.47f}, {0.085f, 0.4f}, 0.03f); }, kGold);
        for (const float y : {-0.3f, -0.52f, -0.74f})
            p.Solid([x, y](Vec2 at) { return outlines::Circle(at - Vec2{x, y}, 0.035f); }, nail);
    }
    p.Solid([](Vec2 at) { return outlines::Box(at - Vec2{0, -0.13f}, {0.8f, 0.06f}, 0.04f); }, kGold);
    p.Solid([](Vec2 at) { return outlines::Box(at - Vec2{0, -0.83f}, {0.76f, 0.045f}, 0.04f); }, kGold);
    const Outline lock = [](Vec2 at) { return outlines::Box(at - Vec2{0, -0.2f}, {0.15f, 0.17f}, 0.07f); };
    // The shadow goes first, so that the lock covers all of it but the part that sticks out.
    p.Shadow(lock, {.drop = 0.03f, .blur = 0.04f, .color = Color(0.02f, 0.02f, 0.1f, 0.6f)});
    p.Solid(lock, kGold);
    p.Solid(
        [](Vec2 at) {
            // The min joins two shapes, here the round hole and the slot below it, where a max
            // would keep only their overlap.
            return std::min(outlines::Circle(at - Vec2{0, -0.17f}, 0.045f),
                            outlines::Box(at - Vec2{0, -0.24f}, {0.02f, 0.06f}, 0.01f));
        },
        {.top = Rgb(0x3a1030),
         .bottom = Rgb(0x1a0418),
         .rim = Rgb(0x120210),
         .bevel = 0.02f,
         .rim_width = 0.005f,
         .gloss = 0});
}

void PaintLid(Painting& p, std::string_view which) {
    p.MeasureFromCenter();
    const Outline dome = [](Vec2 at) {
        // A rounded box cut off flat at y = -0.1. Its lower corners only begin to curve at -0.12,
        // so the sides are still straight at the cut.
        return std::max(outlines::Box(at - Vec2{0, 0.02f}, {0.79f, 0.46f}, 0.32f), -0.1f - at.y);
    };
    p.Solid(dome, BodyOf(WoodOf(which)));
    AddPlanks(p, dome, -0.08f, 0.17f);
    for (const float x : {-0.53f, 0.53f})
        p.Solid(
            [&dome, x](Vec2 at) {
                // Follows the dome but stands out by 0.012, so the band lies over the wood's edge.
                // Its centre moves inwards with the height, from 0.53 at the bottom to about 0.50
                // at the top.
                return std::max(dome(at) - 0.012f, std::abs(at.x - x * (1 - 0.12f * Clamp01(at.y))) - 0.09f);
            },
            kGold);
    // A frame along the edge, from 0.01 outside the dome to 0.055 inside it.
    p.Solid([&dome](Vec2 at) { return std::max(dome(at) - 0.01f, -dome(at) - 0.055f); }, kGold);
    p.Solid([](Vec2 at) { return outlines::Box(at - Vec2{0, -0.05f}, {0.82f, 0.055f}, 0.04f); }, kGold);
    p.Solid([](Vec2 at) { return outlines::Box(at - Vec2{0, -0.04f}, {0.11f, 0.1f}, 0.05f); }, kGold);
    if (which == "common" || which.empty())
        p.Solid([](Vec2 at) { return Moon(at - Vec2{0, 0.24f}, 0.12f); }, kGold);
    else
        p.Solid([](Vec2 at) { return outlines::Star(at - Vec2{0, 0.23f}, 5, 0.15f, 3, 0.02f); }, kGold);
}

void PaintOpenLid(Painting& p, std::string_view which) {
    const Wood& wood = WoodOf(which);
    p.MeasureFromCenter();
    const Outline dome = [](Vec2 at) {
        return std::max(outlines::Box(at - Vec2{0, 0.1f}, {0.8f, 0.56f}, 0.34f), -0.2f - at.y);
    };
    // Adding to the distance shrinks the shape, which leaves a golden frame 0.07 wide around the
    // cloth.
    const Outline inside = [&dome](Vec2 at) { return dome(at) + 0.07f; };
    p.Solid(dome, kGold);
    p.Solid(inside,
            {.top = wood.cloth, .bottom = wood.glow, .rim = wood.rim, .bevel = 0.12f, .rim_width = 0.02f, .gloss = 0});
    p.FillAll([&](Vec2 at) {  // folds of cloth, lit from below
        // The angle is measured around a point below the lid, at y = -0.5, so the folds fan out
        // from there, one about every 16 degrees.
        const float fold = 0.5f + 0.5f * std::sin(std::atan2(at.x, at.y + 0.5f) * 22);
        // The folds fade out towards the bottom, where the glow of the open chest is brightest.
        return Color(0.16f, 0.02f, 0.16f, inside(at) < -0.02f ? fold * 0.4f * Ease(-0.1f, 0.5f, at.y) : 0);
    });
}

void PaintClosedChest(Painting& p, std::string_view which) {
    // The lid comes first: the lock on the body reaches up to y = -0.03 and has to lie over the
    // lid's lower band, which begins at about -0.1.
    PaintLid(p, which);
    PaintBody(p, which);
}

void PaintCoin(Painting& p, std::string_view) {
    p.MeasureFromCenter();
    const auto body = [](uint32_t top, uint32_t bottom, uint32_t rim, float bevel, float rim_width, float gloss) {
        // Filled by position, so the arguments must keep the order of the fields in Body.
        return Painting::Body{Rgb(top), Rgb(bottom), Rgb(rim), bevel, rim_width, gloss};
    };
    const Outline disc = [](Vec2 at) { return outlines::Circle(at, 0.8f); };
    p.Shadow(disc, {.drop = 0.07f});
    p.Solid(disc, body(0xffd95e, 0xc97a14, 0x7a4208, 0.22f, 0.05f, 0.4f));
    // The absolute distance to a circle, less 0.03, makes a ring from radius 0.53 to 0.59.
    p.Solid([](Vec2 at) { return std::abs(outlines::Circle(at, 0.56f)) - 0.03f; },
            body(0xfff3b0, 0xffd35a, 0x9a5a0c, 0.1f, 0.02f, 0));
    p.Solid([](Vec2 at) { return outlines::Star(at, 5, 0.42f, 3, 0.04f); },
            body(0xfffbe0, 0xffd04a, 0x9a5a0c, 0.1f, 0.03f, 0));
}

// ---- Medals ----

void PaintMedal(Painting& p, std::string_view which) {
    const bool dark = which == "dark";
    // The first colour is for a medal that is won, the second for one that isn't.
    const auto tone = [dark](uint32_t won, uint32_t open) { return dark ? Rgb(open) : Rgb(won); };
    p.MeasureFromCenter();
    // Only a medal that is won has tails. They are painted before the disc, which hides their
    // upper ends.
    if (!dark)
        for (const float side : {-1.0f, 1.0f})
            p.Solid(
                [side](Vec2 at) {
                    at = Turned(at - Vec2{side * 0.3f, -0.58f}, side * 20);
                    // Cuts a notch into the lower end, 0.2 wide at the edge and 0.1 deep in the
                    // middle.
                    return std::max(outlines::Box(at, {0.19f, 0.4f}, 0.02f), 0.1f - std::abs(at.x) - (at.y + 0.4f));
                },
                {.top = Rgb(0x8a5cf0),
                 .bottom = Rgb(0x4a1f9c),
                 .rim = Rgb(0x220a52),
                 .bevel = 0.08f,
                 .rim_width = 0.025f,
                 .gloss = 0});
    const auto middle = [](Vec2 at) { return at - Vec2{0, 0.17f}; };
    const Outline disc = [&](Vec2 at) {
        at = middle(at);
        // A wavy edge with 14 bumps, whose radius runs between 0.685 and 0.775.
        return engine::Length(at) - 0.73f - 0.045f * std::cos(std::atan2(at.y, at.x) * 14);
    };
    p.Shadow(disc, {.drop = 0.05f, .blur = 0.07f, .color = Color(0.02f, 0.02f, 0.1f, 0.5f)});
    p.Solid(disc, {.top = tone(0xffe78a, 0x34447e),
                   .bottom = tone(0xe08a14, 0x1c2754),
                   .rim = tone(0x7a3a06, 0x0c1230),
                   .bevel = 0.13f,
                   .rim_width = 0.03f,
                   .gloss = dark ? 0 : 0.4f});
    // Darker at the top and lighter at the bottom, the reverse of the outer disc, so the middle
    // looks sunken.
    p.Solid([&](Vec2 at) { return outlines::Circle(middle(at), 0.55f); }, {.top = tone(0xd07c12, 0x141c44),
                                                                           .bottom = tone(0xffd25a, 0x24336c),
                                                                           .rim = tone(0x9a5208, 0x0c1230),
                                                                           .bevel = 0.07f,
                                                                           .rim_width = 0.03f,
                                                                           .gloss = 0});
    const Outline star = [&](Vec2 at) { return outlines::Star(middle(at), 5, 0.46f, 3, 0.05f); };
    if (!dark) p.Shadow(star, {.drop = 0.04f, .blur = 0.05f, .color = Color(0.02f, 0.02f, 0.1f, 0.5f)});
    p.Solid(star, {.top = tone(0xfffef0, 0x2c3c78),
                   .bottom = tone(0xffd75a, 0x202c5c),
                   .rim = tone(0xa85e0c, 0x141c44),
                   .bevel = 0.12f,
                   .rim_width = 0.03f,
                   .gloss = 0});
}

// ---- Ribbons ----

void PaintRibbon(Painting& p, std::string_view) {
    p.MeasureFromCenter();  // 1 is 450 pixels
    // Lets the shapes below be given in pixels of the 900 pixel wide picture.
    constexpr float kUnit = 1.0f / 450;
    for (const float side : {-1.0f, 1.0f})
        p.Solid(
            [side](Vec2 at) {
                // Multiplying x by the side mirrors it, so both tails share one formula. The
                // tail's middle is 372 pixels from the centre and 26 below it.
                const Vec2 tail{at.x * side - 372 * kUnit, at.y + 26 * kUnit};
                // The last term cuts the swallowtail: the tail ends at 34 pixels on its middle
                // line and at 34 + 50 * 0.8 = 74 at its corners, which is the full length.
                return std::max({std::abs(tail.x) - 74 * kUnit, std::abs(tail.y) - 50 * kUnit,
                                 tail.x - 34 * kUnit - std::abs(tail.y) * 0.8f});
            },
            {.top = Rgb(0x6a2aa8),
             .bottom = Rgb(0x3a1270),
             .rim = Rgb(0x1a0638),
             .bevel = 0.03f,
             .rim_width = 0.009f,
             .gloss = 0});
    const Outline band = [](Vec2 at) {
        // The band arches: its middle is raised by 26 pixels, its ends at 346 pixels by only about
        // 11. Painted after the tails, it hides their inner ends, which start at 298.
        const float bend = 26 * kUnit * (1 - at.x * at.x);
        return std::max(std::abs(at.x) - 346 * kUnit, std::abs(at.y - bend) - 60 * kUnit);
    };
    p.Shadow(band, {.drop = 0.02f, .blur = 0.03f, .color = Color(0.02f, 0.02f, 0.1f, 0.5f)});
    p.Solid(band, {.top = Rgb(0xb06aff),
                   .bottom = Rgb(0x5a22b8),
                   .rim = Rgb(0x2a0a5c),
                   .bevel = 0.035f,
                   .rim_width = 0.009f,
                   .gloss = 0});
    p.FillAll([&](Vec2 at) {  // a golden thread along its edge
        // A line about 13 pixels inside the edge and 3 pixels wide, with soft borders.
        return Rgb(0xffd76a, Ease(0.006f, 0, std::abs(band(at) + 0.028f) - 0.003f));
    });
}

// Body, lid and open lid have the same size and so the same coordinates, which lets them fit when
// laid over each other. Changing the size of one alone would break that.
PAINTED({"chest_body", 640, 640, PaintBody}, {"chest_lid", 640, 640, PaintLid}, {"chest_open", 640, 640, PaintOpenLid},
        {"chest", 360, 360, PaintClosedChest}, {"coin", 180, 180, PaintCoin}, {"medal", 300, 300, PaintMedal},
        {"ribbon", 900, 240, PaintRibbon})

}  // namespace
}  // namespace game
