#pragma once
// Every text that a player reads, by its id and in the language of the game.
//
//   label->SetText(LocalisationManager::Convert()->LocaliseTextFromId("LOC_APP_TITLE").value_or(""));

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

enum class Language {
    English,
    French,
    German,
    Japanese,
    Korean,
    Mandarin,
    Russian,
    PortugueseBr,
    Spanish,
    Italian,
    Max
};
DESCRIBE_ENUM(Language, English, French, German, Japanese, Korean, Mandarin, Russian, PortugueseBr, Spanish, Italian,
              Max)

// One text in every language.
struct LocalisationTableEntry {
    std::string ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR;
    const std::string* In(Language language) const;  // none for a language that has no column

    DESCRIBE(LocalisationTableEntry, fields(ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR))
};

class LocalisationManager final : public MonoSingleton<LocalisationManager> {
public:
    DESCRIBE(LocalisationManager)
    static LocalisationManager* Convert() { return Instance(); }

    // None for an id that isn't there; no other language steps in.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId) const;
    // With "[plural|one day|{0} days]" settled for a count.
    std::optional<std::string> LocaliseTextFromId(const std::string& locId, int count) const;

    bool Exists(const std::string& locId) const { return CachedData.Contains(locId); }
    std::vector<std::string> GetKeysThatContain(std::string_view search) const;

    // With at most so many decimals, no zeros at the end, and the language's decimal mark.
    std::string LocalizeDecimal(double value, int decimalPlaces) const;

    Language CurrentLanguage = Language::English;
    engine::OrderedMap<std::string, LocalisationTableEntry> CachedData;
};

}  // namespace game
