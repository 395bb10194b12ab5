#pragma once
// The messages between the client and the game server, which runs in the same process.
//
// A definition, such as MTime, is only a key. It contains the request CMsg, the reply or push SMsg, or both. The
// definitions are in data/messages/ and core/messages/session.h. The handler owns the message, but may share the
// records in it with the sender.
//
//   Dispatcher::Send(MTime::CMsg{.UserID = id});
//
//   class Clock final : public ListenerHandlerSingleton<Clock, IMessageHandler<MTime, MsgSender::Server>> {
//       engine::Routine Handle(MTime::SMsg reply) override;
//   };

#include <string_view>
#include <type_traits>

#include "engine/core/task.h"

namespace game {

// The sender of the messages that a handler receives.
namespace MsgSender {
struct Client {};  // requests, for the server
struct Server {};  // replies and pushes, for the client's systems
}  // namespace MsgSender

struct IInternalMessage {};
struct ClientMessage : IInternalMessage {};
struct ServerMessage : IInternalMessage {};

template <class T>
struct MessageDefinition {};

namespace message {

template <class M, class S>
struct Body;
template <class M>
struct Body<M, MsgSender::Client> {
    using Type = typename M::CMsg;
};
template <class M>
struct Body<M, MsgSender::Server> {
    using Type = typename M::SMsg;
};

template <class M>
concept HasRequest = requires { typename M::CMsg; };
template <class M>
concept HasReply = requires { typename M::SMsg; };

template <class T>
using Sender = std::conditional_t<std::is_base_of_v<ClientMessage, T>, MsgSender::Client, MsgSender::Server>;

}  // namespace message

// The type of the messages of definition M that sender S sends.
template <class M, class S>
using MessageBody = typename message::Body<M, S>::Type;

struct IHandlerBaseMessages {
    virtual ~IHandlerBaseMessages() = default;
};

}  // namespace game
