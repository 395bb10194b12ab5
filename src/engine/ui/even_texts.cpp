/*
 * Finds the smallest factor that any of the children's texts needs to fit its width, and applies
 * it to all of them.
 */
#include "engine/ui/even_texts.h"

#include <algorithm>

#include "engine/ui/text.h"
#include "engine/ui/text_styles.h"

namespace engine {

void EvenTexts::AfterLayout() {
    constexpr float kMinScale = 0.66f;           // much as for Text::Shrinks()
    std::vector<std::pair<Text*, float>> texts;  // with the font size of their style
    float scale = 1;
    for (const Object* child : GetObject()->Children()) {
        const Object* words = child->Child(path_);
        Text* text = words && words->ActiveInHierarchy() ? words->Get<Text>() : nullptr;
        const NamedTextStyle* named = text ? FindTextStyle(text->StyleName()) : nullptr;
        if (!named) continue;
        texts.emplace_back(text, named->size);
        TextStyle style = text->Style();
        // Measures at the style's full size: the text may still be shrunk from an earlier layout,
        // and couldn't grow back otherwise.
        style.size = named->size;
        TextLayout whole;
        whole.Set(text->Content(), style);
        // A text that needs 250 in a width of 200 gives 0.8. The lower limit of 1 avoids dividing
        // by 0 for an empty text.
        scale = std::min(scale, text->GetRect()->Size().x / std::max(whole.PreferredSize().x, 1.0f));
    }
    for (const auto& [text, size] : texts) text->SetFontSize(size * std::max(scale, kMinScale));
}

}  // namespace engine
