/*
 * Builds random identifiers in the usual GUID layout: 32 lowercase hex digits in groups of
 * 8-4-4-4-12, 36 characters with hyphens.
 */
#include "server/dev_server_pending_rewards.h"

#include <random>

namespace game {

std::string DevServerPendingRewards::GetNewPID() {
    std::random_device random;
    std::string pid;
    for (int size : {8, 4, 4, 4, 12}) {
        if (!pid.empty()) pid += '-';
        for (int i = 0; i < size; ++i) pid += "0123456789abcdef"[random() % 16];
    }
    return pid;
}

}  // namespace game
