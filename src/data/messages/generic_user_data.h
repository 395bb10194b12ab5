#pragma once
// What the game notes down about a player by a name of its own, without a field in the record.

#include <string>

#include "data/messages/define.h"

namespace game {

// clang-format off
MESSAGE(MWriteGenericUserData,
    REQUEST(std::string UserID, Key, Value;)
    REPLY())
// clang-format on

}  // namespace game
