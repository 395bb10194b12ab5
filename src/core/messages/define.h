#pragma once
// How message definitions are written. Each one has a REQUEST, which the client sends, or a REPLY, which the server
// sends, or both. A REPLY without a REQUEST belongs to no particular request.
//
//   MESSAGE(MKeyRecharge,
//       REQUEST(int64_t LastRechargeTime = 0;)
//       REPLY(bool RechargeOK = false; int64_t LastRechargeTime = 0; int Keys = 0;))
//
//   Dispatcher::Send(MKeyRecharge::CMsg{.UserID = id, .LastRechargeTime = time});
//
// Every request begins with the UserID of the player, except an ANONYMOUS_REQUEST. Fields without a constructor, such
// as numbers, need an initial value; otherwise the definition doesn't compile. A request may contain records that the
// client still uses, so the server must not change these.

#include <string>
#include <vector>

#include "core/base/message.h"

namespace game {

// Returns the name of a request or reply for the log: "MBattleResult+CMsg".
template <class T>
std::string MessageID() {
    return std::string(T::Definition::Name()) + (std::is_base_of_v<ClientMessage, T> ? "+CMsg" : "+SMsg");
}

namespace message {
// C++ can't create a constant object if one of its fields would stay uninitialised.
template <class T>
concept Filled = requires { new const T; };

template <class M>
constexpr bool IsFilled() {
    if constexpr (requires { typename M::CMsg; })
        if (!Filled<typename M::CMsg>) return false;
    if constexpr (requires { typename M::SMsg; })
        if (!Filled<typename M::SMsg>) return false;
    return true;
}
}  // namespace message

}  // namespace game

#define MESSAGE(M, ...)                            \
    struct M : MessageDefinition<M> {              \
        using Self = M;                            \
        static constexpr std::string_view Name() { \
            return #M;                             \
        }                                          \
        __VA_ARGS__                                \
    };                                             \
    static_assert(::game::message::IsFilled<M>(), "Every field of a message needs its first value");

#define REQUEST(...) ANONYMOUS_REQUEST(std::string UserID; __VA_ARGS__)
#define ANONYMOUS_REQUEST(...)    \
    struct CMsg : ClientMessage { \
        using Definition = Self;  \
        __VA_ARGS__               \
    };
#define REPLY(...)                \
    struct SMsg : ServerMessage { \
        using Definition = Self;  \
        __VA_ARGS__               \
    };
