#pragma once
// Refers to a row of the content, such as something for sale. Scenes and templates write the row's name, and need not
// know its number:
//
//   "ShopPackItem": { "ContentPID": "one_speckled_egg", ... }
//
// Files in bundles must have the number instead, because the installed game may be older than the name.

#include "engine/data/codec.h"

namespace game {

struct RowNumber {
    unsigned value = 0;  // the row's PID; 0: none
    operator unsigned() const { return value; }
};

}  // namespace game

template <>
struct engine::Codec<game::RowNumber> {
    static void Read(game::RowNumber& value, Reader& in);
    static void Write(const game::RowNumber& value, Writer& out) { out.Put(std::uint64_t(value.value)); }
};
