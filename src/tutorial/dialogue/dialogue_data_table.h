#pragma once
// All conversations of the story, by their ids. Those of a chapter have their words only while the player is in it.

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
    engine::Routine LoadDialoguesData();  // when the player's records are there
    void CreateDialogues(const DialoguesData& data);

    engine::OrderedMap<std::string, std::shared_ptr<Dialogue>> Dialogues;
    std::shared_ptr<Dialogue> GetDialogue(const std::string& DialogueID) const;  // null: none

    // What its people say, in the language of the game.
    void LoadStatementsForGroup(const std::string& group);
    void ClearStatementsForGroup(const std::string& group);

    static const ContentCharacterData* FindSpeaker(std::string_view interfaceID);  // null: nobody has that name
    // Who "protagonist", "starter_monster", "faction_leader" and "opp_faction_leader" are for this player by now.
    static void HandleSpecialCharacterName(StatementBase& statement);

    DESCRIBE(DialogueDataTable)
};

}  // namespace game
