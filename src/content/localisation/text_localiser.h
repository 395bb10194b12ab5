#pragma once
// Components that put texts in the player's language on the screen. A TextLocaliser sits on every fixed text, and holds
// its id.

#include <string>

#include "content/localisation/language.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

// Fills in its text as soon as all texts are loaded, and then rests: another language starts the game afresh.
class TextLocaliser final : public engine::Component {
public:
    bool Initialised = false;
    std::string localisedID;

    // Localises now, once and for all.
    void InitFromCode();
    // For another id than before. An unknown one leaves what the text shows, or shows itself where that is nothing;
    // none at all clears it.
    void LocaliseText();

    void Awake() override;

private:
    engine::Routine LocaliseWhenLoaded();

    DESCRIBE(TextLocaliser, base(engine::Component), fields(localisedID))
};

// On an entry of the list of languages, beside a TextLocaliser: whoever fills the list writes a text id into the entry,
// and it shows the name of the language.
class LanguageOption final : public engine::Component {
public:
    void OnEnable() override { Start(ShowName()); }

private:
    engine::Routine ShowName();

    DESCRIBE(LanguageOption, base(engine::Component))
};

// On a button that chooses a language.
class LanguageChanger final : public engine::Component {
public:
    game::Language Language = game::Language::English;
    void ChangeLanguage();

    DESCRIBE(LanguageChanger, base(engine::Component), fields(Language), method(ChangeLanguage))
};

}  // namespace game
