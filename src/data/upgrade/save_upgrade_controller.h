#pragma once
// Upgrades the records of an older version before the game reads them. Each step from one version to the next is stored
// completely or not at all. If the game is closed in between, the next start continues with the next step.

#include "engine/core/task.h"

namespace game {

class SaveUpgradeController {
public:
    // Finishes when there is nothing left to upgrade, for example because the player is new. If the save can't be
    // upgraded, this never finishes, and the game ends with an error.
    static engine::Async<void> RunSaveUpgrade();
    static int ServerSaveVersion();  // the version that this game writes
};

}  // namespace game
