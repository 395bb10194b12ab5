#pragma once
// Brings the records of an older version of the game up to date, before anybody reads them.

#include "engine/base/not_built.h"
#include "engine/core/task.h"

namespace game {

class SaveUpgradeController {
public:
    static engine::Routine RunSaveUpgrade() {
        NOT_BUILT("older saves stay as they are");
        co_return;
    }
    static bool IsRunning() { return false; }  // between two writes
};

}  // namespace game
