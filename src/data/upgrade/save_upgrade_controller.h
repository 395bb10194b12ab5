#pragma once
// Upgrades the records of an older version before the game reads them. Each step from one version to the next is stored
// completely or not at all. If the game is closed in between, the next start continues with the next step.

#include "engine/core/task.h"

namespace game {

class SaveUpgradeController {
public:
    // Finishes when the player's save has the current version. If it can't be upgraded, the game ends with an error.
    static engine::Async<void> RunSaveUpgrade();
    static int ServerSaveVersion();  // the version that this game writes
};

}  // namespace game
