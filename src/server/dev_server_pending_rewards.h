#pragma once
// The server's side of the stash.

#include <string>

namespace game {

class DevServerPendingRewards {
public:
    static std::string GetNewPID();  // 32 hexadecimal digits in five groups; never the same twice
};

}  // namespace game
