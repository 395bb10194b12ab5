// The objects on the signs of the arena's leagues. Each league is a storey of a house, from the doormat to the
// weathercock.

#include "things/thing.h"

namespace things {
namespace {

void Broom(Thing& t) {
    t.Stuff(Tube({{58, 84, 7}, {-12, -18, 7}}), kWood);
    // The bristles turn by -34 to follow the handle, which moves 70 sideways over a height of 102.
    // The band below has the same turn and comes last, to cover the joint.
    t.Stuff(At({-30, -42}, Soft({{-24, 34}, {24, 34}, {46, -34}, {-46, -34}}, 10), 1, -34),
            {.color = Rgb(0xf0b648), .hair = 16, .thick = 5});
    t.Stuff(At({-12, -16}, Box({}, 32, 9, 5), 1, -34), Shiny(0xe8484a, 0.3f));
}
void Door(Thing& t) {
    t.Stuff(Box({0, 0}, 58, 88, 8), {.color = Rgb(0x6a3a24)});
    t.Stuff(Box({0, -2}, 46, 80, 5), kWood, 0.5f);
    // Two raised panels, placed after the door leaf they lie on.
    for (const float y : {38.0f, -40.0f}) t.Mark(Box({0, y}, 30, 28, 5), Rgb(0x8a4c24), 2);
    t.Stuff(Ball({34, -2}, 9, 9), kGold);
}
void Coat(Thing& t) {  // on its hook
    const Cloth cloth = t.Felt(0x4a8ae0), sleeve = t.Felt(0x3a70c8);
    // The hook is a disc of radius 15 with a hole of radius 7. The coat comes later and its neck
    // covers the lower part of the ring.
    t.Stuff(Ring(Ball({0, 78}, 15, 15), Ball({0, 78}, 7, 7)), kSilver);
    // The sleeves go in before the body, so that it hides their upper ends at the shoulders.
    for (const float side : {-1.0f, 1.0f}) t.Stuff(Tube({{side * 40, 42, 17}, {side * 68, -38, 14}}), sleeve);
    t.Stuff(Around({{0, 68}, {34, 58}, {50, 30}, {48, -76}, {0, -84}, {-48, -76}, {-50, 30}, {-34, 58}}), cloth);
    t.Stuff(Soft({{-28, 68}, {0, 22}, {28, 68}, {0, 58}}, 6), Shiny(0xffe0a0, 0.2f), 0.6f);
    for (const float y : {2.0f, -28.0f, -58.0f}) t.Stuff(Ball({0, y}, 7, 7), kGold);
}
void Pot(Thing& t) {  // a pot of soup
    for (const float side : {-1.0f, 1.0f}) t.Stuff(Ball({side * 74, 6}, 17, 13), kIron);
    t.Stuff(Soft({{-72, 24}, {72, 24}, {60, -66}, {-60, -66}}, 24), Shiny(0xe8584a, 0.8f));
    // The rim is wider than the soup, 76 against 62, so an iron edge stays visible around it. The
    // soup must follow the rim, and the spoon must follow the soup it stands in.
    t.Stuff(Ball({0, 26}, 76, 17), kIron);
    t.Stuff(Ball({0, 28}, 62, 11), {.color = Rgb(0xffb84a), .gloss = 0.5f});
    t.Stuff(Tube({{22, 26, 6}, {62, 86, 8}}), kWood);
    for (const float x : {-30.0f, 0.0f})
        t.Draw(Tube({{x, 48, 3}, {x + 9, 62, 5}, {x - 3, 80, 2}}), Rgb(0xfff4e0, 0.8f));
}
void Sofa(Thing& t) {
    const Cloth cloth = t.Felt(0xd85a8a), seat = t.Felt(0xf084a8);
    // The sides are drawn in two loops because of the order: the feet go behind everything, while
    // the arms must cover the ends of the back and seat.
    for (const float side : {-1.0f, 1.0f}) t.Stuff(Box({side * 62, -64}, 7, 14, 3), kWood);
    t.Stuff(Box({0, 16}, 74, 46, 26), cloth);
    t.Stuff(Box({0, -24}, 64, 22, 12), seat);
    for (const float side : {-1.0f, 1.0f}) t.Stuff(Box({side * 74, -20}, 20, 36, 18), cloth);
    for (const float x : {-28.0f, 28.0f}) t.Stuff(Ball({x, 28}, 6, 6), kGold);
}
void Ladder(Thing& t) {
    // The rungs come before the rails, which cover their ends. The rails lean inward, from 42 off
    // the middle at the foot to 32 at the top, so the rungs' width has to suit both the lowest and
    // the highest.
    for (const float y : {-56.0f, -20.0f, 16.0f, 52.0f}) t.Stuff(Box({0, y}, 36, 7, 4), {.color = Rgb(0xf0b06a)});
    for (const float side : {-1.0f, 1.0f}) t.Stuff(Tube({{side * 42, -88, 9}, {side * 32, 88, 9}}), kWood);
}
void Picture(Thing& t) {  // a painted landscape
    t.Stuff(Box({}, 84, 72, 8), kGold);
    t.Stuff(Box({}, 64, 52, 4), {.color = Rgb(0x8ed0ff)}, 0.3f);
    // The landscape is painted from back to front: sun, near and far hills, then the water across
    // their feet.
    t.Mark(Ball({30, 24}, 13, 13), Rgb(0xfff4c0), 1);
    t.Mark(Ball({-30, -22}, 52, 28), Rgb(0x5aa85a), 1);
    t.Mark(Ball({40, -34}, 50, 24), Rgb(0x3a8a5a), 1);
    t.Mark(Box({0, -46}, 70, 10, 1), Rgb(0x3a6ad8), 1);
}
void Parcel(Thing& t) {
    t.Stuff(Box({0, -22}, 70, 52, 7), {.color = Rgb(0xc88a4a)}, 0.6f);
    t.Mark(Box({0, -22}, 12, 60, 1), Rgb(0xf4d8a0), 1);
    t.Mark(Box({42, -50}, 16, 10, 2), Rgb(0x8a5424), 1);
    // The two flaps mirror each other and share the point (0, 34), where they meet in the middle.
    t.Stuff(Soft({{-70, 30}, {-88, 58}, {-14, 62}, {0, 34}}, 5), {.color = Rgb(0xe0a868)}, 0.5f);
    t.Stuff(Soft({{70, 30}, {88, 58}, {14, 62}, {0, 34}}, 5), {.color = Rgb(0xe0a868)}, 0.5f);
}
void Window(Thing& t) {
    t.Stuff(Soft({{-64, -80}, {64, -80}, {64, 30}, {42, 74}, {0, 88}, {-42, 74}, {-64, 30}}, 8), kWood);
    // The pane repeats the frame's outline about 14 further in, which leaves an even wooden
    // border.
    t.Stuff(Soft({{-50, -66}, {50, -66}, {50, 26}, {32, 62}, {0, 74}, {-32, 62}, {-50, 26}}, 8),
            {.color = Rgb(0x2c4a9a), .gloss = 0.6f, .glow = 0.4f}, 0.3f);
    t.Mark(Ball({22, 36}, 15, 15), Rgb(0xfff0b0), 1);
    // Turns the full moon into a crescent by covering its upper right with a disc in the pane's
    // colour. If the pane's colour changes, this one must change with it.
    t.Mark(Ball({30, 42}, 13, 13), Rgb(0x2c4a9a), 1);
    // The bars follow the moon so that they pass in front of it.
    t.Stuff(Box({0, 0}, 6, 74, 2), kWood);
    t.Stuff(Box({0, -12}, 52, 6, 2), kWood);
    t.Stuff(Box({0, -84}, 78, 10, 5), kWood);
}
void Roof(Thing& t) {
    // The chimney goes in first, so the roof hides its foot.
    t.Stuff(Box({46, 52}, 13, 32, 4), {.color = Rgb(0xa85a48)});
    t.Stuff(Soft({{-70, 4}, {70, 4}, {66, -78}, {-66, -78}}, 8), {.color = Rgb(0xffe8c4)}, 0.7f);
    t.Stuff(Soft({{0, 86}, {94, 0}, {78, -18}, {-78, -18}, {-94, 0}}, 12), Shiny(0xe8484a, 0.4f));
    for (const float y : {26.0f, 2.0f}) t.Mark(Tube({{-90, y, 2}, {90, y, 2}}), Rgb(0xa02a34), 1);
    t.Stuff(Box({0, -50}, 17, 18, 4), {.color = Rgb(0xffd24a), .glow = 0.9f});
}
void Weathercock(Thing& t) {
    t.Stuff(Tube({{0, -90, 6}, {0, -20, 6}}), kIron);
    t.Stuff(Tube({{-72, -52, 5}, {72, -52, 5}}), kIron);
    // The point of the arrow, at the right end of the crossbar.
    t.Stuff(Soft({{60, -34}, {94, -52}, {60, -70}}, 4), kIron);
    t.Stuff(Around({{-50, 74},
                    {-24, 60},
                    {-6, 22},
                    {22, 18},
                    {38, 56},
                    {66, 82},
                    {84, 52},
                    {72, 10},
                    {40, -20},
                    {0, -28},
                    {-34, -10},
                    {-46, 26},
                    {-60, 50}}),
            kGold);
    // The wing, in a darker gold, lies within the body's outline and so has to come after it.
    t.Mark(Around({{4, 10}, {34, 14}, {50, 30}, {36, -8}, {10, -12}}), Rgb(0xc8801c), 2);
    // The comb overlaps the top of the head, with its lowest points at 74 and 66, so no gap opens
    // between them.
    t.Stuff(Around({{-52, 74}, {-58, 92}, {-44, 84}, {-38, 98}, {-30, 82}, {-18, 88}, {-24, 66}}), Shiny(0xf0484a));
    t.Stuff(Soft({{-60, 62}, {-84, 52}, {-60, 46}}, 3), Shiny(0xff9a3a));
    t.Draw(Ball({-46, 62}, 5, 5), Rgb(0x2a1224));
}

THINGS({"broom", Broom}, {"door", Door}, {"coat", Coat}, {"pot", Pot}, {"sofa", Sofa}, {"ladder", Ladder},
       {"picture", Picture}, {"parcel", Parcel}, {"window", Window}, {"roof", Roof}, {"weathercock", Weathercock})

}  // namespace
}  // namespace things
