#include "ui/kit_check.h"

#include <unordered_set>

#include "engine/platform/files.h"
#include "engine/scene/atlas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "engine/ui/text_styles.h"

namespace game {
namespace {

using engine::TextStyle;

bool HasItsOwnStyle(const engine::Text& text) {
    const engine::NamedTextStyle* named = engine::FindTextStyle(text.StyleName());
    if (!named) return true;
    // Each screen may set the alignment, line breaks, ellipsis, italics and transparency of its texts.
    TextStyle own = text.Style(), style = named->Style();
    for (TextStyle* compared : {&own, &style}) {
        compared->align_x = {};
        compared->align_y = {};
        compared->wrap = compared->ellipsis = compared->italic = false;
        compared->color.a = 1;
    }
    const auto* control = text.GetObject()->GetInParents<engine::Control>();
    // The colour of a caption depends on its control's state.
    if (control && control->Caption() == &text) own.color = style.color;
    return own != style;
}

// Returns the names of all sprites in the atlases.
const std::unordered_set<std::string>& Surfaces() {
    static const auto* surfaces = [] {
        auto* names = new std::unordered_set<std::string>;
        constexpr std::string_view kFolder = "atlases/", kEnding = ".json";
        for (const std::string& file : engine::Package().List()) {
            if (!file.starts_with(kFolder) || !file.ends_with(kEnding)) continue;
            const auto atlas =
                engine::SpriteAtlas::Load(file.substr(kFolder.size(), file.size() - kFolder.size() - kEnding.size()));
            for (const std::string& sprite : atlas->SpriteNames()) names->insert(atlas->Get(sprite).Name());
        }
        return names;
    }();
    return *surfaces;
}

// Returns whether the sprite is a panel that isn't in any atlas. Panels are filled shapes with a border or large round
// corners; other shapes are lights, lines, pills and parts of pictures.
bool IsItsOwnSurface(const engine::Sprite& sprite) {
    if (!sprite || !sprite.Content()->IsShape()) return false;
    const engine::Shape& shape = sprite.Content()->shape;
    constexpr float kLargeCorner = 24, kPill = 1000;
    const bool is_panel = shape.border_width > 0 || (shape.radius >= kLargeCorner && shape.radius < kPill);
    return is_panel && shape.fill.top.a > 0 && !Surfaces().contains(sprite.Name());
}

}  // namespace

std::string FindOwnLook(const engine::Object& object) {
    if (const auto* text = object.Get<engine::Text>(); text && HasItsOwnStyle(*text))
        return "its text has a size or a colour of its own. Give it a \"style\" of text_styles.json";
    if (const auto* image = object.Get<engine::Image>(); image && IsItsOwnSurface(image->Sprite()))
        return "it has a surface of its own, \"" + image->Sprite().Name() + "\". Use one from atlases/ui.json";
    return "";
}

}  // namespace game
