#pragma once
// All texts of the game, in every language. The dialogues of the story are loaded chapter by chapter.

#include <string_view>

#include "content/localisation/language.h"
#include "content/tables/multi_data_table.h"

namespace game {

// A text in all languages.
struct LocalisationTableEntry : DataTableEntryBase {
    std::string ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR;
    const std::string* In(Language language) const;  // null if the table has no column for it

    DESCRIBE(LocalisationTableEntry, base(DataTableEntryBase),
             fields(ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR))
};

class LocalisationTable final : public MultiDataTableBase<LocalisationTable, LocalisationTableEntry> {
public:
    // Loads the few texts that come with the program, so that the start can already show them. They stay loaded.
    engine::TaskHandle LoadInitialTexts();

    // Replaces the loaded dialogues with those of this chapter; chapter 0 has those of chapter 1. Calls wait for each
    // other, so the last one wins.
    engine::TaskHandle LoadDialogueForChapter(int chapterIndex) {
        return loading_dialogue_ = Start(LoadDialogue(loading_dialogue_, chapterIndex));
    }
    std::string LoadedChapter;  // such as "Chapter2", even while it is still loading; empty before the first one

    // Removes the text with this id. The LocalisationManager still has it until its cache is rebuilt.
    void ClearDataForStringID(std::string_view id, bool rebuildCache);

    DESCRIBE(LocalisationTable)

protected:
    std::string ManifestFilePath() const override { return "client/localisation_data/localisation_data.manifest"; }
    void OnGroupLoaded(const std::string& group) override;
    void OnGroupUnloaded(const std::string& group) override;

private:
    engine::Routine LoadDialogue(engine::TaskHandle before, int chapterIndex);

    engine::TaskHandle loading_dialogue_;
};

}  // namespace game
