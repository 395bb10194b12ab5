/*
 * Reads the shared text styles from the package when a name is first looked up there, and finds
 * them by name. FindTextStyle splits a name with a slash, looks up both halves through itself and
 * keeps the mixture. Callers get pointers into tables that live as long as the program.
 */
#include "engine/ui/text_styles.h"

#include <map>

#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

using Styles = OrderedMap<std::string, NamedTextStyle>;
constexpr const char* kFile = "text_styles.json";

// Read once. If reading fails, an empty table takes its place and the file isn't tried again.
const Styles& NamedStyles() {
    static const Styles* styles = [] {
        const FileContent file = Package().Read(kFile);
        std::unique_ptr<Styles> read = file ? FromAsset<Styles>(file.bytes, kFile) : nullptr;
        if (!file) LogError(file.text);
        return read ? read.release() : new Styles;
    }();
    return *styles;
}

}  // namespace

// Leaves out align_y and shrinks, so whoever applies the style must read those two from the
// NamedTextStyle.
TextStyle NamedTextStyle::Style() const {
    TextStyle style;
    style.size = size;
    style.color = color;
    style.bold = bold;
    style.line_spacing = line_spacing;
    style.outline_width = outline;
    style.outline = outline_color;
    style.underlay = shadow_color;
    style.underlay_offset = {0, -4};
    style.wrap = wraps;
    return style;
}

const NamedTextStyle* FindTextStyle(const std::string& name) {
    if (name.empty()) return nullptr;
    static std::map<std::string, NamedTextStyle> mixed;  // a map, so that earlier results stay valid
    if (const auto known = mixed.find(name); known != mixed.end()) return &known->second;
    // Splits at the first slash, so "A/B/C" is A in the colour of "B/C", which is that of C.
    // Failed mixtures aren't kept and are looked up again each time.
    if (const size_t slash = name.find('/'); slash != std::string::npos) {
        const NamedTextStyle *style = FindTextStyle(name.substr(0, slash)),
                             *color = FindTextStyle(name.substr(slash + 1));
        if (!style || !color) return nullptr;
        NamedTextStyle& both = mixed[name] = *style;
        both.color = color->color;
        return &both;
    }
    const NamedTextStyle* found = NamedStyles().Find(name);
    if (found) return found;
    std::string known;
    for (const auto& [other, style] : NamedStyles()) known += " " + other;
    LogError("There is no text style '" + name + "'. Those of text_styles.json are:" + known);
    return nullptr;
}

}  // namespace engine
