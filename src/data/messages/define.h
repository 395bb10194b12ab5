#pragma once
// How the catalogue of messages is written: a line for the definition, one for what the client asks, one for what the
// server answers or sends by itself. Fields stand there as in any struct.
//
//   MESSAGE(MTime,
//       REQUEST(std::string UserID; bool ForceServerUpdate = false; double ExistingTime = 0;)
//       REPLY(double CurrentTime = 0;))

#include "core/base/message.h"

#define MESSAGE(Name, ...)                  \
    struct Name : MessageDefinition<Name> { \
        using Self = Name;                  \
        __VA_ARGS__                         \
    };
#define REQUEST(...)              \
    struct CMsg : ClientMessage { \
        using Definition = Self;  \
        __VA_ARGS__               \
    };
#define REPLY(...)                \
    struct SMsg : ServerMessage { \
        using Definition = Self;  \
        __VA_ARGS__               \
    };
