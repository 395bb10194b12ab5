#pragma once
// The server's side of the stash.

#include "engine/base/cipher.h"

namespace game {

class DevServerPendingRewards {
public:
    static std::string GetNewPID() { return engine::NewGuid(); }
};

}  // namespace game
