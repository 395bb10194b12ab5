#pragma once
// Components that show texts in the player's language. Fixed texts of a screen have a TextLocaliser with their id.

#include <string>

#include "content/localisation/language.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

// Sets its text as soon as all texts are loaded, then disables itself: a change of the language reloads the game.
class TextLocaliser final : public engine::Component {
public:
    bool Initialised = false;
    std::string localisedID;

    // Sets the text right now, instead of waiting.
    void InitFromCode();
    // Call this after a change of localisedID. If the id is unknown, the shown text stays; if there was none, "#id#" is
    // shown. An empty id clears the text.
    void LocaliseText();

    void Awake() override;

private:
    engine::Routine LocaliseWhenLoaded();

    DESCRIBE(TextLocaliser, base(engine::Component), fields(localisedID))
};

// An entry in the list of languages, with a TextLocaliser. The code that fills the list writes a text id into the
// entry; this component replaces the id with the name of the language.
class LanguageOption final : public engine::Component {
public:
    void OnEnable() override { Start(ShowName()); }

private:
    engine::Routine ShowName();

    DESCRIBE(LanguageOption, base(engine::Component))
};

// For a button that chooses a language.
class LanguageChanger final : public engine::Component {
public:
    game::Language Language = game::Language::English;
    void ChangeLanguage();

    DESCRIBE(LanguageChanger, base(engine::Component), fields(Language), method(ChangeLanguage))
};

}  // namespace game
