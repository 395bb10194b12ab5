// Plants, animals, boats and buildings, such as the pines beside the stage of a battle.

#include "things/thing.h"

namespace things {
namespace {

// ---- Plants, and what the wind carries ----

void Pine(Thing& t) {
    // The trunk comes first, so the lowest tier of branches hides its top.
    t.Stuff(Box({0, -82}, 9, 16, 4), kWood);
    // Each pair holds a tier's height and half its width, from the bottom up, and each later tier
    // overlaps the one before. The first has its tip at -62 + 46 = -16, while the second hangs
    // down to -22 - 20 = -42 and so covers that tip. Points given twice are the tip and the two
    // outer corners, where the smooth outline has to come to a point.
    for (const auto& [y, wide] : {Vec2{-62, 64}, Vec2{-22, 54}, Vec2{18, 42}, Vec2{54, 28}})
        t.Stuff(Around({{0, y + 46},
                        {0, y + 46},
                        {wide * 0.5f, y + 10},
                        {wide, y - 10},
                        {wide, y - 10},
                        {wide * 0.4f, y - 12},
                        {0, y - 20},
                        {-wide * 0.4f, y - 12},
                        {-wide, y - 10},
                        {-wide, y - 10},
                        {-wide * 0.5f, y + 10}}),
                t.Felt(0x3f9a5c));
}
void Reeds(Thing& t) {
    // The three numbers are the foot's x, how far the top is shifted sideways, and the top's
    // height. The first reed runs from (-46, -94) to (-68, 46).
    for (const auto& [x, lean, high] : {Vec3{-46, -22, 46}, Vec3{-14, -6, 84}, Vec3{20, 12, 66}, Vec3{50, 26, 30}}) {
        t.Stuff(Tube({{x, -94, 5}, {x + lean * 0.4f, -20, 4}, {x + lean, high, 3}}), Shiny(0x7fb04a, 0.3f));
        // The head sits 14 below the stem's tip and is turned by the negated lean, because a
        // positive turn is anticlockwise while a positive lean goes to the right.
        t.Stuff(At({x + lean, high - 14}, Ball({}, 9, 25), 1, -lean), t.Felt(0xa8643a));
    }
    // One leaf is described for the right and mirrored by the sign of side.
    for (const float side : {-1.0f, 1.0f})
        t.Stuff(Tube({{side * 10, -92, 6}, {side * 44, -30, 6}, {side * 84, -4, 1}}), Shiny(0x8cc45a, 0.3f));
}
// Returns a recipe instead of drawing, so that one shape can serve several colours. The lambda
// must capture by value, because it runs after both parameters are gone.
Recipe FallenLeaf(uint32_t color, uint32_t rib) {
    return [=](Thing& t) {
        // The leaf is drawn upright and then turned by 24. The rib below needs the same turn to
        // stay on the middle line.
        t.Stuff(At({},
                   Around({{0, 90},
                           {0, 90},
                           {22, 44},
                           {62, 58},
                           {62, 58},
                           {50, 14},
                           {78, -14},
                           {78, -14},
                           {28, -34},
                           {0, -52},
                           {-28, -34},
                           {-78, -14},
                           {-78, -14},
                           {-50, 14},
                           {-62, 58},
                           {-62, 58},
                           {-22, 44}}),
                   1, 24),
                {.color = Rgb(color), .gloss = 0.3f, .mottled = 0.2f}, 0.6f);
        t.Stuff(At({}, Tube({{0, 60, 1.5f}, {0, -40, 4}, {6, -92, 4}}), 1, 24), {.color = Rgb(rib)});
    };
}
void Paper(Thing& t) {
    // The folded corner goes in first. The sheet's outline steps in from (26, 76) to (32, 42) and
    // (58, 42), which leaves the fold showing in the gap.
    t.Stuff(At({}, Soft({{30, 76}, {30, 46}, {58, 46}}, 4), 1, 9), {.color = Rgb(0xe0c8a4)}, 0.5f);
    t.Stuff(At({}, Soft({{-54, 76}, {26, 76}, {32, 42}, {58, 42}, {58, -76}, {-54, -76}}, 6), 1, 9), kPaper, 0.5f);
    // Lines of writing, 22 apart from y 26 down to -62. The fifth is shorter, like the end of a
    // paragraph; a small picture stops after three, so its lines are all of full length.
    for (int i = 0; i < (t.small ? 3 : 5); ++i)
        t.Mark(At({}, Box({-6, 26 - 22 * float(i)}, i == 4 ? 16.0f : 36.0f, 4, 3), 1, 9), Rgb(0x9a7ab8), 0.6f);
}

// ---- Animals ----

void Sheep(Thing& t) {
    // The legs begin at y -40, inside the body's outline, so the wool drawn afterwards hides their
    // tops.
    for (const float x : {-34.0f, -8.0f, 26.0f, 48.0f})
        t.Stuff(Tube({{x, -40, 8}, {x, -84, 8}}), Shiny(0x4a3a56, 0.3f));
    // A small picture gets wool without hairs, so there the outline alone has to show the sheep.
    const Cloth wool{.color = Rgb(0xfff6ec), .hair = t.small ? 0.0f : 12.0f, .thick = 9, .blunt = 3, .wild = 1.2f};
    t.Stuff(Around({{-54, 20}, {-30, 50}, {10, 54}, {50, 44}, {82, 16}, {76, -32}, {36, -54}, {-18, -52}, {-56, -28}}),
            wool);
    t.Stuff(Ball({-62, 10}, 27, 32, 20), Shiny(0x5a4868, 0.3f));
    t.Stuff(Ball({-28, 20}, 16, 8, -24), Shiny(0x5a4868, 0.3f));
    // This tuft has to follow the head, since it lies over its upper edge.
    t.Stuff(Ball({-54, 42}, 26, 16), wool);
    t.Draw(Ball({-70, 14}, 6, 7), Rgb(0xffffff));
    // The pupil is 2 further left than the white of the eye, so the sheep looks the way it faces.
    t.Draw(Ball({-72, 14}, 3.5f, 4.5f), Rgb(0x160a1c));
}
void Swan(Thing& t) {
    const Cloth white = t.Felt(0xfffaf6);
    t.Stuff(Around({{-60, -20}, {-20, 10}, {40, 14}, {96, 34}, {96, 34}, {80, -30}, {30, -60}, {-36, -56}}), white);
    // The third number of each point is the tube's radius: the neck narrows from 19 at the body to
    // 12 and widens again to 14 where it meets the head.
    t.Stuff(Tube({{-40, -24, 19}, {-66, 16, 14}, {-42, 56, 12}, {-52, 80, 14}}), white);
    t.Stuff(Ball({-56, 78}, 18, 16), white);
    t.Stuff(Around({{-66, 84}, {-96, 66}, {-96, 66}, {-70, 66}}), Shiny(0xff8a3a, 0.6f));
    // The wing has the body's cloth and lies inside its outline for the most part, so it must come
    // after the body to show as a layer of its own.
    t.Stuff(Around({{-16, 0}, {30, 26}, {88, 40}, {88, 40}, {60, -10}, {10, -34}}), white, 0.8f);
    t.Draw(Ball({-60, 82}, 4, 5), Rgb(0x160a1c));
}
void Deer(Thing& t) {
    const Cloth coat = t.Felt(0xc0804a);
    // The legs come before the body, which covers their upper ends at y -30.
    for (const float x : {-24.0f, -4.0f, 44.0f, 62.0f}) t.Stuff(Tube({{x, -30, 9}, {x + 2, -86, 6}}), coat);
    t.Stuff(Around({{-36, 0}, {20, 8}, {76, 2}, {74, -36}, {20, -46}, {-34, -40}}), coat);
    for (const auto& [x, y] : {Vec2{10, -8}, {34, -4}, {56, -10}}) t.Mark(Ball({x, y}, 6, 5), Rgb(0xfff0d8), 1);
    t.Stuff(Tube({{-18, -18, 22}, {-40, 26, 15}}), coat);
    t.Stuff(Around({{-26, 50}, {-56, 46}, {-86, 28}, {-84, 14}, {-50, 14}, {-28, 26}}), coat);
    // The second pass draws the same antler 16 further right: the roots are at x -36 and -20. The
    // ear comes afterwards and overlaps the second root.
    for (const float far : {0.0f, 16.0f}) {
        t.Stuff(Tube({{-36 + far, 46, 5}, {-30 + far, 70, 4}, {-44 + far, 88, 2.5f}}), Shiny(0xf0d8b0, 0.3f));
        t.Stuff(Tube({{-30 + far, 68, 4}, {-10 + far, 88, 2.5f}}), Shiny(0xf0d8b0, 0.3f));
    }
    t.Stuff(Ball({-14, 48}, 17, 8, 24), coat);
    t.Draw(Ball({-54, 34}, 4.5f, 5), Rgb(0x160a1c));
}
void Hare(Thing& t) {
    const Cloth coat = t.Felt(0xc8a88a);
    // The tail goes in before the body and shows only where it sticks out on the right.
    t.Stuff(Ball({66, -36}, 18, 17), t.Felt(0xfff6ec));
    t.Stuff(Around({{-30, -10}, {10, 12}, {58, -6}, {66, -56}, {30, -84}, {-30, -84}, {-44, -50}}), coat);
    // Both ears start at y 36, below the top of the head at 8 + 34 = 42, so the head drawn after
    // them hides where they begin.
    t.Stuff(Tube({{-30, 36, 11}, {-18, 70, 13}, {-2, 86, 5}}), coat);
    t.Stuff(Tube({{-46, 36, 11}, {-50, 72, 13}, {-44, 88, 5}}), coat);
    t.Stuff(Ball({-42, 8}, 38, 34), coat);
    t.Tone({-66, -6}, 24, 18, Rgb(0xfff6ec), 1);
    t.Draw(Ball({-54, 16}, 7, 8), Rgb(0x160a1c));
    // A highlight, up and to the left of the dark eye's centre. It must come after the eye, or it
    // would be covered.
    t.Draw(Ball({-57, 19}, 2.5f, 2.5f), Rgb(0xffffff));
    t.Stuff(Ball({-24, -80}, 28, 11), coat);
}
void Dove(Thing& t) {
    const Cloth white = t.Felt(0xfff8f4);
    // Built from back to front: tail, body, wing, then head. The head covers the front end of the
    // body.
    t.Stuff(Around({{30, -20}, {88, -40}, {88, -40}, {80, -10}, {30, 10}}), white);
    t.Stuff(Around({{-60, 20}, {-20, 22}, {40, 4}, {44, -30}, {-10, -48}, {-50, -22}}), white);
    t.Stuff(Around({{-20, 10}, {10, 70}, {62, 88}, {62, 88}, {60, 40}, {30, 0}}), white);
    t.Stuff(Ball({-56, 18}, 24, 23), white);
    t.Stuff(Soft({{-76, 22}, {-94, 12}, {-76, 8}}, 3), Shiny(0xff9a4a, 0.5f));
    t.Draw(Ball({-62, 24}, 4.5f, 5), Rgb(0x160a1c));
    // The sprig is a shared leaf shape at 0.4 of its size, turned on its side and hung just below
    // the beak.
    t.Stuff(At({-86, -12}, Leaf(), 0.4f, 90), Shiny(0x6cc04a, 0.3f));
}

// ---- Boats ----

void Boat(Thing& t) {
    // The oar's shaft ends at (20, -30), within the hull's outline, so the hull drawn later makes
    // it look as if it dips behind the side.
    t.Stuff(Tube({{-50, 60, 5}, {20, -30, 5}}), kWood);
    // The blade's turn follows the shaft, which moves 70 sideways over a height of 90: a slant of
    // about 38 degrees. Move an end of the shaft and this angle has to change too.
    t.Stuff(At({-58, 70}, Ball({}, 12, 24), 1, 38), kWood);
    t.Stuff(Around({{-96, 20},
                    {-96, 20},
                    {-50, -2},
                    {0, -8},
                    {50, -2},
                    {96, 20},
                    {96, 20},
                    {72, -40},
                    {40, -58},
                    {-40, -58},
                    {-72, -40}}),
            Shiny(0xe0683a, 0.3f));
    t.Mark(Tube({{-96, 6, 8}, {-40, -18, 8}, {40, -18, 8}, {96, 6, 8}}), Rgb(0xfff0dc), 1);
}
void Ferry(Thing& t) {
    t.Stuff(Box({34, 62}, 13, 26, 4), Shiny(0xe8503c, 0.4f));
    // The smoke is left out of small pictures.
    if (!t.small) t.Shine({48, 82}, 18, Rgb(0xffffff, 0.7f));
    t.Stuff(Box({6, 18}, 58, 30, 8), {.color = Rgb(0xfff2dc)});
    for (const float x : {-32.0f, 4.0f, 40.0f}) t.Stuff(Ball({x, 20}, 11, 11), {.color = Rgb(0xffd24a), .glow = 0.9f});
    // The hull comes after the funnel and cabin and covers the cabin's lower edge.
    t.Stuff(Around({{-96, -2}, {-96, -2}, {0, -14}, {92, -6}, {92, -6}, {70, -62}, {30, -72}, {-56, -72}, {-80, -50}}),
            Shiny(0x3a6ad0, 0.4f));
    t.Mark(Tube({{-100, -20, 6}, {0, -32, 6}, {100, -24, 6}}), Rgb(0xfff2dc), 1);
}

// ---- Buildings ----

void Tent(Thing& t) {
    // The ground lies under the tent, so it has to be drawn first.
    t.Stuff(Ball({0, -72}, 92, 14), t.Felt(0x5ab84a));
    t.Stuff(Soft({{0, 74}, {84, -74}, {-84, -74}}, 10), {.color = Rgb(0x4a9ae8)}, 0.7f);
    t.Mark({{0, 80}, {26, 30}, {40, -80}, {-40, -80}, {-26, 30}}, Rgb(0x8accff), 1);
    // The doorway follows the light stripe because it opens in the middle of it.
    t.Stuff(Soft({{0, 30}, {24, -76}, {-24, -76}}, 4), {.color = Rgb(0x2a1c4a)}, 0.4f);
}
void Castle(Thing& t) {
    const Cloth wall{.color = Rgb(0xa890c0), .mottled = 0.25f};
    for (const float x : {-58.0f, 58.0f}) {
        t.Stuff(Box({x, -20}, 25, 62, 4), wall);
        t.Stuff(Soft({{x, 92}, {x + 34, 38}, {x - 34, 38}}, 5), Shiny(0xd8485a, 0.4f));
    }
    // The wall's top switches between 22 and 8, which makes three battlements with gaps between
    // them, all 16 wide. The wall comes after the towers and overlaps their inner sides.
    t.Stuff(Soft({{-40, -84},
                  {-40, 22},
                  {-24, 22},
                  {-24, 8},
                  {-8, 8},
                  {-8, 22},
                  {8, 22},
                  {8, 8},
                  {24, 8},
                  {24, 22},
                  {40, 22},
                  {40, -84}},
                 3),
            wall, 0.6f);
    t.Stuff(Soft({{-18, -86}, {-18, -44}, {0, -28}, {18, -44}, {18, -86}}, 6), {.color = Rgb(0x3a1c44)}, 0.4f);
    for (const float x : {-58.0f, 58.0f}) t.Stuff(Box({x, 0}, 7, 11, 6), {.color = Rgb(0xffd24a), .glow = 0.9f});
}
void Shack(Thing& t) {
    t.Stuff(Soft({{-62, 8}, {56, 18}, {64, -88}, {-58, -88}}, 5), {.color = Rgb(0xa08a90), .mottled = 0.35f}, 0.6f);
    // The roof is one bent band: its lower points, (70, 0), (-10, 50) and (-74, -10), follow the
    // upper ones back to the left. It is uneven, like the walls, to look ramshackle.
    t.Stuff(Soft({{-14, 92}, {86, 18}, {70, 0}, {-10, 50}, {-74, -10}, {-88, 6}}, 8),
            {.color = Rgb(0x6a5a80), .mottled = 0.3f});
    t.Stuff(Box({-24, -54}, 17, 33, 4), kWood);
    t.Stuff(At({30, -30}, Box({}, 17, 15, 3), 1, 5), {.color = Rgb(0xffc85a), .glow = 0.8f});
    // The window bar repeats the pane's place and turn of 5, so it stays square to the crooked
    // window.
    t.Mark(At({30, -30}, Box({}, 2, 20, 1), 1, 5), Rgb(0x5a3a50), 0.5f);
}
void Town(Thing& t) {  // at dusk
    // The setting sun is drawn before the houses, so that they stand out against it.
    t.Stuff(Ball({0, 34}, 46, 46), {.color = Rgb(0xff9a5a), .glow = 0.9f});
    // Each house has a middle x, a height for its eaves and half its width; the ridge is 22 above
    // the eaves. The first spans -92 to -44 and the second -46 to -2, so neighbours overlap a
    // little and leave no gap in the row.
    for (const auto& [x, high, wide] : {Vec3{-68, 24, 24}, Vec3{-24, 52, 22}, Vec3{20, 12, 24}, Vec3{62, 36, 26}}) {
        t.Stuff(Soft({{x - wide, -84}, {x - wide, high}, {x, high + 22}, {x + wide, high}, {x + wide, -84}}, 4),
                {.color = Rgb(0x5a4a9a)}, 0.5f);
        // Windows hang from the eaves, not from the ground. Even the lowest house, with eaves at
        // 12, has them at -4 and -34, well above its foot at -84.
        for (const float y : {high - 16, high - 46})
            t.Stuff(Box({x, y}, 7, 9, 2), {.color = Rgb(0xffd86a), .glow = 0.9f});
    }
}

// FallenLeaf is called here, and the recipe it returns is what gets listed; the other entries are
// the drawing functions themselves.
THINGS({"pine", Pine}, {"reeds", Reeds}, {"brown_leaf", FallenLeaf(0xd89a4a, 0x7a4a20)}, {"paper", Paper})
THINGS({"sheep", Sheep}, {"swan", Swan}, {"deer", Deer}, {"hare", Hare}, {"dove", Dove}, {"boat", Boat},
       {"ferry", Ferry})
THINGS({"tent", Tent}, {"castle", Castle}, {"shack", Shack}, {"town", Town})

}  // namespace
}  // namespace things
