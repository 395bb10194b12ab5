#pragma once
// How the catalogue of messages is written. Each definition says what the client asks and what the server replies, or
// sends by itself:
//
//   MESSAGE(MKeyRecharge,
//       REQUEST(int64_t LastRechargeTime = 0;)
//       REPLY(bool RechargeOK = false; int64_t LastRechargeTime = 0; int Keys = 0;))
//
//   Dispatcher::Send(MKeyRecharge::CMsg{.UserID = id, .LastRechargeTime = time});
//
// Every request begins with the UserID of the player whom it is about, except an ANONYMOUS_REQUEST. A field without
// its first value doesn't compile. Records travel as copies: neither side keeps or changes what it has sent.

#include <string>
#include <vector>

#include "core/base/message.h"

namespace game {

// "MBattleResult+CMsg": how the message about a critical error names a request.
template <class T>
std::string MessageID() {
    return std::string(T::Definition::Name()) + (std::is_base_of_v<ClientMessage, T> ? "+CMsg" : "+SMsg");
}

namespace message {
// C++ makes no constant object of a type with a field that lacks its first value.
template <class T>
concept Filled = requires {
    new const T;
};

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

#define MESSAGE(M, ...)                                         \
    struct M : MessageDefinition<M> {                           \
        using Self = M;                                         \
        static constexpr std::string_view Name() { return #M; } \
        __VA_ARGS__                                             \
    };                                                          \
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
