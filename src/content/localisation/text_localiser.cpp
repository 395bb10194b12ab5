/*
 * Puts texts into components once the LocalisationManager has them. A TextLocaliser does this once
 * and disables itself; a LanguageOption hands its label's content to the TextLocaliser beside it
 * as an id.
 */
#include "content/localisation/text_localiser.h"

#include "content/localisation/localisation_manager.h"
#include "engine/ui/text.h"

namespace game {

REGISTER(TextLocaliser, LanguageOption, LanguageChanger)

void TextLocaliser::Awake() {
    // Runs on an object that is always active, since this one may be inactive when the texts arrive.
    if (!Initialised && KernelInstance::Instance()) KernelInstance::Instance()->StartFor(this, LocaliseWhenLoaded());
}

engine::Routine TextLocaliser::LocaliseWhenLoaded() {
    co_await engine::Until([] { return !LocalisationManager::IsNull(); });
    Initialised = true;
    // Checks for the manager again, since it can disappear during the wait.
    co_await engine::Until([] { return !LocalisationManager::IsNull() && LocalisationManager::Instance()->IsLoaded; });
    LocaliseText();
    SetEnabled(false);
}

void TextLocaliser::InitFromCode() {
    // Keeps a later Awake from starting the wait.
    Initialised = true;
    LocaliseText();
    SetEnabled(false);
}

void TextLocaliser::LocaliseText() {
    auto* text = Get<engine::Text>();
    if (!text) return;
    if (localisedID.empty()) return text->SetContent("");
    const LocalisationManager* texts = LocalisationManager::Instance();
    if (const auto found = texts ? texts->LocaliseTextFromId(localisedID) : std::nullopt)
        text->SetContent(*found);
    else if (text->Content().empty())
        text->SetContent("#" + localisedID + "#");
}

engine::Routine LanguageOption::ShowName() {
    // Leaves the code that fills the list a frame to write the id.
    co_await engine::NextFrame();
    auto* localiser = Get<TextLocaliser>();
    const auto* text = Get<engine::Text>();
    if (!localiser || !text) co_return;
    localiser->localisedID = text->Content();
    // When the entry is enabled again, the label already holds the name. Unless that is an id
    // itself, LocaliseText finds nothing and leaves it.
    localiser->LocaliseText();
}

void LanguageChanger::ChangeLanguage() {
    LocalisationManager::Instance()->SetLanguage(Language);
}

}  // namespace game
