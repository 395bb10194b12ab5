#pragma once
// The connection between the client and the server: its clock, its account, and what went wrong.

#include "core/messages/define.h"
#include "core/messages/error_type.h"

namespace game {

// clang-format off

// The clocks of both sides, in seconds of game time.
MESSAGE(MTime,
    REQUEST(bool ForceServerUpdate = false; double ExistingTime = 0;)
    REPLY(double CurrentTime = 0;))

// Comes in place of a request's own reply when the server refuses it. IsOutOfDate: a rule of the game forbids it, so
// nothing is broken and nothing has changed; the client didn't know yet how things stand.
MESSAGE(MDBAccessError,
    REPLY(ErrorType Error = ErrorType::Generic; std::string MessageID; bool IsOutOfDate = false;))

MESSAGE(MUserReconnection, REQUEST(std::string DeviceID;) REPLY(bool Success = false;))
MESSAGE(MUvoSessionExpired, REPLY())
MESSAGE(MUserMigrateUserId, ANONYMOUS_REQUEST(std::vector<uint8_t> PreviousUserId, UserId;) REPLY())
MESSAGE(MUvoBindUser,
    REQUEST(std::vector<uint8_t> Account, Type, Token;)
    REPLY(bool Success = false, AccountInUse = false;))

// clang-format on

}  // namespace game
