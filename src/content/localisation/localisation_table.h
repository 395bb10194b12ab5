#pragma once
// All texts of the game, in every language. The dialogues of the story are loaded chapter by chapter.

#include <string_view>

#include "content/localisation/language.h"
#include "content/tables/multi_data_table.h"

namespace game {

// One text.
struct LocalisationTableEntry : DataTableEntryBase {
    std::string ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR;
    const std::string* In(Language language) const;  // null for a language that has no column

    DESCRIBE(LocalisationTableEntry, base(DataTableEntryBase),
             fields(ENGLISH, GERMAN, ID, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR))
};

class LocalisationTable final : public MultiDataTableBase<LocalisationTable, LocalisationTableEntry> {
public:
    // The few texts that come with the program, for everything that is shown before the others are there.
    engine::TaskHandle LoadInitialTexts();

    // Makes the dialogues of this chapter the loaded ones. Of several calls at once the last one has its way.
    engine::TaskHandle LoadDialogueForChapter(int chapterIndex) {
        return loading_dialogue_ = Start(LoadDialogue(loading_dialogue_, chapterIndex));
    }
    std::string LoadedChapter;  // "Chapter2"; empty before the first

    // Takes the text with this id out, for whoever keeps it himself. The manager still has it until its cache is
    // rebuilt.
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
