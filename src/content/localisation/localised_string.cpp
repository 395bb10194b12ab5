/*
 * Reads and writes a text with its translations as a map by language.
 */
#include "content/localisation/localised_string.h"

namespace engine {

using Texts = OrderedMap<game::Language, std::string>;

void Codec<game::LocalisedString>::Read(game::LocalisedString& text, Reader& in) {
    if (in.IsMap() && in.Find("English")) return Codec<Texts>::Read(text.Localisation, in);
    in.Report("expected a text in several languages, English among them");
    // Without English the whole input counts as broken, and the text keeps its old content.
    in.GetContext().broken = true;
}

void Codec<game::LocalisedString>::Write(const game::LocalisedString& text, Writer& out) {
    // Sorts the languages by their enum order, whatever order the map has.
    Texts in_order;
    for (game::Language language : EnumValues<game::Language>())
        if (const std::string* one = text.Localisation.Find(language)) in_order[language] = *one;
    Codec<Texts>::Write(in_order, out);
}

}  // namespace engine
