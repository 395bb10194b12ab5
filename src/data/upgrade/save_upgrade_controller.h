#pragma once
// Brings the records of an older version of the game up to date, before anybody reads them. Each step from one version
// to the next is stored whole or not at all, so whoever breaks it off goes on at the next start where he was.

#include "engine/core/task.h"

namespace game {

class SaveUpgradeController {
public:
    // Over when the player's save is of today's version. What can't be brought there ends the game with a message.
    static engine::Async<void> RunSaveUpgrade();
    static int ServerSaveVersion();  // that this version of the game writes
};

}  // namespace game
