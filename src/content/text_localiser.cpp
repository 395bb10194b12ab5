/*
 * Fills the text component beside it once from localisedID, then disables itself.
 */
#include "content/text_localiser.h"

#include "content/localisation_manager.h"
#include "engine/ui/text.h"

namespace game {

REGISTER(TextLocaliser)

void TextLocaliser::InitFromCode() {
    Initialised = true;
    LocaliseText();
    SetEnabled(false);
}

void TextLocaliser::LocaliseText() {
    auto* text = Get<engine::Text>();
    if (!text) return;
    if (localisedID.empty()) return text->SetContent("");
    const LocalisationManager* texts = LocalisationManager::Instance();
    // Without a manager or a text for the ID, the existing content stays; only an empty ID clears
    // it.
    if (const auto found = texts ? texts->LocaliseTextFromId(localisedID) : std::nullopt) text->SetContent(*found);
}

}  // namespace game
