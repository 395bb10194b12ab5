#pragma once
// All texts that players read, by their id and in the language of the game.
//
//   label->SetContent(LocalisationManager::Convert()->LocaliseTextFromId("LOC_APP_TITLE").value_or(""));
//
// Fixed texts of a screen need no code: see text_localiser.h.

#include <optional>

#include "content/localisation/localisation_table.h"

namespace game {

class LocalisationManager final : public MonoSingleton<LocalisationManager> {
public:
    static LocalisationManager* Convert() { return Instance(); }

    // ---- Texts ----

    // Returns nullopt for an unknown id. A text without a translation is empty: other languages aren't used instead.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId) const;
    // In texts such as "[plural|one day|{0} days]", also chooses the singular (for a `count` below 2) or the plural.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId, int count) const;

    bool Exists(const std::string& locId) const { return CachedData.Contains(locId); }
    std::vector<std::string> GetKeysThatContain(std::string_view search) const;
    bool IsGroupLoaded(std::string_view filename) const;

    // Replaces tags with names: "[player]", "[leader]", "[mid|7]". All tags are listed in
    // src/data/rules/dynamic_text.cpp. Unknown ones stay as they are.
    std::string ParseDynamicTag(std::string_view input) const;
    std::string GetDynamicString(std::string_view token) const;  // for a single tag, with its brackets

    // Writes a number with the decimal mark of the language. Cuts off decimals beyond `decimalPlaces`, and final zeros.
    std::string LocalizeDecimal(double value, int decimalPlaces) const;
    std::string LocalizePercent(float part) const;  // "12.5%" for 0.125

    // ---- The language ----

    Language CurrentLanguage = Language::English;
    engine::OrderedMap<Language, std::string> SupportedLanguages;  // with the text ids of their names
    void SetLanguage(Language language);                           // reloads the game if this isn't the current one

    // ---- Loading ----

    engine::TaskHandle LoadInitialLocalisationData() { return Start(LoadInitial()); }  // the texts in the package
    engine::TaskHandle LoadLocalisationData() { return Start(Load()); }
    bool IsInitialLoaded = false, IsLoaded = false;

    engine::OrderedMap<std::string, LocalisationTableEntry> CachedData;  // by text id
    void LoadCacheFromTable();  // if two texts have the same id, the first one counts

    DESCRIBE(LocalisationManager)

private:
    engine::Routine LoadInitial();
    engine::Routine Load();
    void ChooseLanguage();  // the player's choice, the device's languages, or English: the first that has texts
    bool HasTextsIn(Language language) const;
};

}  // namespace game
