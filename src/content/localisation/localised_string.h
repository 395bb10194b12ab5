#pragma once
// A text that carries all its languages with it. Records hold it as a map, by the names of the languages; English must
// be among them.

#include <string>

#include "content/localisation/language.h"
#include "engine/data/codec.h"

namespace game {

struct LocalisedString {
    engine::OrderedMap<Language, std::string> Localisation;
};

}  // namespace game

template <>
struct engine::Codec<game::LocalisedString> {
    static void Read(game::LocalisedString& text, Reader& in);
    static void Write(const game::LocalisedString& text, Writer& out);
};
