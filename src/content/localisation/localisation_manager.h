#pragma once
// Every text that a player reads, by its id and in the language of the game.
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

    // None for an id that isn't there; no other language steps in.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId) const;
    // With "[plural|one day|{0} days]" settled for a count.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId, int count) const;

    bool Exists(const std::string& locId) const { return CachedData.Contains(locId); }
    std::vector<std::string> GetKeysThatContain(std::string_view search) const;
    bool IsGroupLoaded(std::string_view filename) const;

    // Fills in names: "[player]", "[leader]", "[mid|7]". All of them stand in src/data/rules/dynamic_text.cpp. What
    // can't be filled in stays.
    std::string ParseDynamicTag(std::string_view input) const;
    std::string GetDynamicString(std::string_view token) const;  // one of them, with its brackets

    // With at most so many decimals, no zeros at the end, and the language's decimal mark.
    std::string LocalizeDecimal(double value, int decimalPlaces) const;
    std::string LocalizePercent(float part) const;  // "12.5%" for 0.125

    // ---- The language ----

    Language CurrentLanguage = Language::English;
    engine::OrderedMap<Language, std::string> SupportedLanguages;  // to choose from, with the text ids of their names
    void SetLanguage(Language language);                           // and starts the game afresh in it

    // ---- Loading ----

    engine::TaskHandle LoadInitialLocalisationData() { return Start(LoadInitial()); }  // what comes with the program
    engine::TaskHandle LoadLocalisationData() { return Start(Load()); }
    bool IsInitialLoaded = false, IsLoaded = false;

    engine::OrderedMap<std::string, LocalisationTableEntry> CachedData;  // by text id
    void LoadCacheFromTable();                                           // of two texts with one id the first stays

    DESCRIBE(LocalisationManager)

private:
    engine::Routine LoadInitial();
    engine::Routine Load();
    void ChooseLanguage();  // the player's, else that of the device, else English: the first that has texts
    bool HasTextsIn(Language language) const;
};

}  // namespace game
