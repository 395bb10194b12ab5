#pragma once
// The messages about the connection between client and server: clock, account, and errors.

#include "core/messages/define.h"
#include "core/messages/error_type.h"

namespace game {

// clang-format off

// Synchronises the client's clock with the server's. Both times are in seconds since year 1.
MESSAGE(MTime,
    REQUEST(bool ForceServerUpdate = false; double ExistingTime = 0;)
    REPLY(double CurrentTime = 0;))

// Sent if the server refuses a request, or fails; usually instead of the normal reply. IsOutOfDate means that a rule of
// the game forbids the request, probably because the client's data was out of date. Then nothing has changed.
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
