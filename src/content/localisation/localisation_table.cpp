/*
 * Loads the tables of texts and swaps the story's dialogues by chapter. Whenever a group arrives
 * or goes, the LocalisationManager rebuilds its cache of copies, so that lookups match the loaded
 * tables.
 */
#include "content/localisation/localisation_table.h"

#include "content/localisation/localisation_manager.h"
#include "tutorial/dialogue/dialogue_data_table.h"

namespace game {

SYSTEM(LocalisationTable)

const std::string* LocalisationTableEntry::In(Language language) const {
    switch (language) {
        case Language::English:
            return &ENGLISH;
        case Language::French:
            return &FRENCH;
        case Language::German:
            return &GERMAN;
        case Language::PortugueseBr:
            return &PORTUGUESE_BR;
        case Language::Spanish:
            return &SPANISH;
        case Language::Italian:
            return &ITALIAN;
        // Languages without a column end here, and HasTextsIn therefore never accepts them.
        default:
            return nullptr;
    }
}

engine::TaskHandle LocalisationTable::LoadInitialTexts() {
    return LoadFiles({{.Filename = "client/localisation_data/loc_Initial.json", .Group = "Initial"}});
}

engine::Routine LocalisationTable::LoadDialogue(engine::TaskHandle before, int chapterIndex) {
    // Waiting for the previous call keeps two swaps from mixing their groups.
    co_await before;
    co_await engine::Until([] { return DialogueDataTable::Instance()->Initialised; });
    const std::string group = "Chapter" + engine::ToText(std::max(chapterIndex, 1));
    if (group == LoadedChapter) co_return;
    if (!LoadedChapter.empty()) {
        // The statements go before their texts, and below they come back only after the new texts
        // are loaded.
        DialogueDataTable::Instance()->ClearStatementsForGroup(LoadedChapter);
        UnloadGroup(LoadedChapter);
    }
    // Set before the wait, so it already names the new chapter during loading.
    LoadedChapter = group;
    co_await LoadGroup(group);
    DialogueDataTable::Instance()->LoadStatementsForGroup(group);
}

void LocalisationTable::ClearDataForStringID(std::string_view id, bool rebuildCache) {
    for (auto& [name, table] : Data)
        for (size_t i = table.Data.Size(); i-- > 0;)
            if (table.Data.At(i).second->ID == id) table.Data.Remove(table.Data.At(i).first);
    if (rebuildCache) LocalisationManager::Instance()->LoadCacheFromTable();
}

void LocalisationTable::OnGroupLoaded(const std::string& group) {
    LocalisationManager::Instance()->LoadCacheFromTable();
}

void LocalisationTable::OnGroupUnloaded(const std::string& group) {
    LocalisationManager::Instance()->LoadCacheFromTable();
}

}  // namespace game
