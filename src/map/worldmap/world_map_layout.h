#pragma once
// Where things are on the world map: the way that winds through all of the land, and beside it the names of the parts
// and the side nodes. Both the painter of the land and the parts of the screen use these places.
//
// Lengths are in pixels of a picture that is kPartHeight high; y is measured from the bottom of the first part, x from
// the middle of the land. Parts are counted from 1, through all chapters.

#include "engine/base/math.h"

namespace game::WorldMapLayout {

constexpr float kPartHeight = 900;
constexpr engine::Vec2 kNameSize{500, 150};

inline float BottomOf(int part) {
    return float(part - 1) * kPartHeight;
}
float WayAt(float y);
engine::Vec2 NameOf(int part);                  // the middle of its name
constexpr int kSideNodes = 3;                   // the most that a part has room for
engine::Vec2 SideNodeOf(int part, int number);  // from 0 on

}  // namespace game::WorldMapLayout
