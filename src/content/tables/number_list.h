#pragma once
// Integers that are stored as one text, "40,30,30". Parts that aren't numbers are skipped.

#include <vector>

#include "engine/data/codec.h"

namespace game {

struct NumberList : std::vector<int> {
    using std::vector<int>::vector;
};

}  // namespace game

template <>
struct engine::Codec<game::NumberList> {
    static void Read(game::NumberList& numbers, Reader& in);
    static void Write(const game::NumberList& numbers, Writer& out);
};
