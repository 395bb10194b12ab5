/*
 * Copies the loaded texts into a cache by id and answers lookups from it in the current language.
 * Loading has two stages, the texts of the package and then the full table. Both fill the cache
 * before they choose the language, because a language counts only if the cache has a text in it.
 * Numbers take their decimal mark and percent pattern from the same lookups.
 */
#include "content/localisation/localisation_manager.h"

#include <algorithm>
#include <charconv>

#include "content/config/client_config.h"
#include "content/global.h"
#include "core/game_session.h"
#include "core/text/string_util.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"

namespace game {

SYSTEM(LocalisationManager)

namespace {

constexpr const char* kLanguagePreference = "Language";

}  // namespace

// ---- Texts ----

std::optional<std::string> LocalisationManager::LocaliseTextFromId(const std::string& locId) const {
    const LocalisationTableEntry* entry = CachedData.Find(locId);
    const std::string* text = entry ? entry->In(CurrentLanguage) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

std::optional<std::string> LocalisationManager::LocaliseTextFromId(const std::string& locId, int count) const {
    std::optional<std::string> text = LocaliseTextFromId(locId);
    if (!text) return text;
    const size_t start = text->find('['), end = text->find(']', start);
    if (start == text->npos || end == text->npos) return text;
    const std::vector<std::string> forms = engine::Split(text->substr(start + 1, end - start - 1), '|');
    // Only the first pair of brackets is examined. A tag such as "[player]" has a single part and
    // stays untouched.
    if (forms.size() < 3 || !engine::Contains(forms[0], "plural")) return text;
    // With a count of 3, "[plural|one day|{0} days]" becomes "{0} days", and the caller still has
    // to fill in {0}. Zero and negative counts take the singular.
    return text->replace(start, end - start + 1, forms[count < 2 ? 1 : 2]);
}

std::vector<std::string> LocalisationManager::GetKeysThatContain(std::string_view search) const {
    std::vector<std::string> keys;
    for (const auto& [id, entry] : CachedData)
        if (engine::Contains(id, search)) keys.push_back(id);
    return keys;
}

bool LocalisationManager::IsGroupLoaded(std::string_view filename) const {
    return LocalisationTable::Instance()->IsManifestEntryLoaded(filename);
}

std::string LocalisationManager::LocalizeDecimal(double value, int decimalPlaces) const {
    // Round to 15 digits, so a calculated 28.999999999999996 becomes 29. Never write an exponent.
    char digits[400];
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::general, 15);
    const double rounded = engine::ParseNumber<double>(std::string_view(digits, end.ptr - digits)).value_or(value);
    const std::string text(digits, std::to_chars(digits, std::end(digits), rounded, std::chars_format::fixed).ptr);
    const size_t point = text.find('.');
    if (point == text.npos) return text;
    std::string fraction = text.substr(point + 1, size_t(decimalPlaces));
    // If all digits are zeros, npos + 1 wraps to 0 and empties the fraction: with one decimal,
    // 2.04 becomes "2", and -0.04 becomes "0" rather than "-0".
    fraction.resize(fraction.find_last_not_of('0') + 1);
    if (fraction.empty()) return text.starts_with("-0.") ? "0" : text.substr(0, point);
    return text.substr(0, point) + LocaliseTextFromId("LOC_DEC").value_or("") + fraction;
}

std::string LocalisationManager::LocalizePercent(float part) const {
    // The decimals are cut, not rounded: 0.6667 becomes 66.67 and then "66.6".
    return StringUtil::BuildStringFormat(LocaliseTextFromId("LOC_ITEM_PCT_OFF").value_or("{0}%"),
                                         LocalizeDecimal(double(part * 100), 1));
}

// ---- The language ----

void LocalisationManager::ChooseLanguage() {
    static const engine::OrderedMap<std::string, Language> of_device = {
        {"English", Language::English}, {"French", Language::French},   {"German", Language::German},
        {"Italian", Language::Italian}, {"Spanish", Language::Spanish}, {"Portuguese", Language::PortugueseBr}};
    CurrentLanguage = Language::English;
    std::vector<std::string> names = engine::Device().other_languages;
    // The main language goes first, so the others matter only if it isn't listed above or has no
    // texts.
    names.insert(names.begin(), engine::Device().language);
    for (const std::string& name : names) {
        const Language* language = of_device.Find(name);
        if (!language || !HasTextsIn(*language)) continue;
        CurrentLanguage = *language;
        break;
    }
    if (!engine::Preferences::Has(kLanguagePreference)) return;
    const auto wish = Language(engine::Preferences::GetInt(kLanguagePreference));
    // A stored number without a column in the table, such as that of Japanese, has no texts and
    // leaves the choice made above.
    if (HasTextsIn(wish)) CurrentLanguage = wish;
}

bool LocalisationManager::HasTextsIn(Language language) const {
    return std::ranges::any_of(CachedData, [language](const auto& each) {
        const std::string* text = each.second.In(language);
        return text && !text->empty();
    });
}

void LocalisationManager::SetLanguage(Language language) {
    if (language == CurrentLanguage) return;
    CurrentLanguage = language;
    // Stored before the reload is raised, because ChooseLanguage reads it from the preferences
    // when the texts are loaded again.
    engine::Preferences::SetInt(kLanguagePreference, int(language));
    GameSession::ReloadGame.Raise();
}

// ---- Loading ----

engine::Routine LocalisationManager::LoadInitial() {
    if (IsInitialLoaded) co_return;
    co_await LocalisationTable::Instance()->LoadInitialTexts();
    LoadCacheFromTable();
    ChooseLanguage();
    IsInitialLoaded = true;
}

engine::Routine LocalisationManager::Load() {
    if (IsLoaded) co_return;
    co_await LocalisationTable::Instance()->LoadTableAsync();
    LoadCacheFromTable();
    for (const LanguageData& language : Global::CConfig->SupportedLanguages)
        SupportedLanguages[language.Language] = language.Loc;
    // Chosen again, since the full table can have texts in a language that the package lacks.
    ChooseLanguage();
    IsLoaded = true;
}

void LocalisationManager::LoadCacheFromTable() {
    // Starts from nothing, so that texts of unloaded groups disappear. Pointers to cached entries
    // don't outlast this.
    CachedData.Clear();
    for (const auto& [name, table] : LocalisationTable::Instance()->Data)
        for (const auto& [pid, entry] : table.Data) CachedData.TryAdd(entry->ID, *entry);
}

}  // namespace game
