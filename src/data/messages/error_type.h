#pragma once
// Why a request was refused, or the game can't go on. Players read the number in the message about it.

#include "engine/data/enums.h"

namespace game {

enum class ErrorType {
    Generic,
    ServerBackendConnectionFailure,
    ClientVerificationFailed,
    NoResponseFromBackend,
    ErrorFromBackend
};

}  // namespace game
