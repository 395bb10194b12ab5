#pragma once
// Arbitrary texts that the game stores for a player, by key. Files hold each one as "key|value".

#include "engine/base/ordered_map.h"
#include "engine/data/codec.h"

namespace game {

class GenericValues {
public:
    // Returns false, and logs an error, for a key that couldn't be read back: an empty one, or one with a bar.
    bool Set(const std::string& key, std::string value);
    const std::string* Find(const std::string& key) const { return values_.Find(key); }  // null when there is none

    auto begin() const { return values_.begin(); }
    auto end() const { return values_.end(); }

private:
    friend engine::Codec<GenericValues>;
    engine::OrderedMap<std::string, std::string> values_;
};

}  // namespace game

template <>
struct engine::Codec<game::GenericValues> {
    static void Read(game::GenericValues& values, Reader& in);
    static void Write(const game::GenericValues& values, Writer& out);
};
