#pragma once
// The base of classes that answer requests from developers. It works like request_handler.h, except that a failure
// doesn't end the game: it is logged and shown to the developer, and nothing is stored.

#include <optional>

#include "data/messages/cheats.h"
#include "engine/base/log.h"
#include "server/core/request_handler.h"

namespace game {

// With nullopt, no reply is sent.
template <class M>
using CheatReply = engine::Task<std::optional<typename M::SMsg>>;

template <class M>
class CheatHandler : public IMessageHandler<M, MsgSender::Client> {
public:
    static void Register(CheatHandler* handler) {
        if (server::HandlesMessage<M>()) IMessageHandler<M, MsgSender::Client>::Register(handler);
    }

protected:
    using Request = typename M::CMsg;
    virtual CheatReply<M> Serve(Request request, PlayerRecords player) = 0;

private:
    engine::Routine Handle(Request request) final {
        std::string user;
        if constexpr (requires { request.UserID; }) user = request.UserID;
        const PlayerRecords player(user.empty() ? server::CurrentUser() : user);
        std::optional<typename M::SMsg> reply;
        try {
            reply = co_await Serve(std::move(request), player);
            co_await player.PushData();
        } catch (const std::exception& error) {
            engine::LogError(std::string(M::Name()) + " can't be done: " + error.what());
            DeveloperMode::Tell(std::string("That can't be done: ") + error.what());
            player.Rollback();
            reply.reset();
        }
        if (reply) Dispatcher::Send(std::move(*reply));
    }
};

}  // namespace game
