#pragma once
// What the people of the story say. The dialogues of a chapter are there while the player is in it.

#include <string>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class DialogueDataTable final : public MonoSingleton<DialogueDataTable> {
public:
    bool Initialised = true;
    engine::Routine LoadDialoguesData() { co_return; }

    void LoadStatementsForGroup(const std::string& group) { NOT_BUILT("the dialogues of the story"); }
    void ClearStatementsForGroup(const std::string& group) {}

    DESCRIBE(DialogueDataTable)
};

}  // namespace game
