#pragma once
// All dialogues of the story, by id. Texts of dialogues that belong to a chapter are loaded for one chapter at a time.

#include <memory>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "tutorial/dialogue/dialogue.h"

namespace game {

class StatementBase;

class DialogueDataTable final : public MonoSingleton<DialogueDataTable> {
public:
    bool Initialised = false;
    engine::Routine LoadDialoguesData();  // waits for the player's records
    void CreateDialogues(const DialoguesData& data);

    engine::OrderedMap<std::string, std::shared_ptr<Dialogue>> Dialogues;
    std::shared_ptr<Dialogue> GetDialogue(const std::string& DialogueID) const;  // null: none

    // Call CreateStatements() and ClearStatements() for all dialogues with this LoadGroup.
    void LoadStatementsForGroup(const std::string& group);
    void ClearStatementsForGroup(const std::string& group);

    static const ContentCharacterData* FindSpeaker(std::string_view interfaceID);  // null: none
    // Replaces "protagonist", "starter_monster", "faction_leader" and "opp_faction_leader" with an InterfaceID.
    static void HandleSpecialCharacterName(StatementBase& statement);

    DESCRIBE(DialogueDataTable)
};

}  // namespace game
