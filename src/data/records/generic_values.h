#pragma once
// Texts of all kinds that the game remembers for a player, by key. Files hold each as "key|value".

#include "engine/base/ordered_map.h"
#include "engine/data/codec.h"

namespace game {

class GenericValues {
public:
    // False, and a log line, for a key that could not be read back: an empty one, or one with a bar.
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
