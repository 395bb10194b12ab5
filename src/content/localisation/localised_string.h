#pragma once
// A text together with its translations. It is stored as a map by language; English is required.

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
