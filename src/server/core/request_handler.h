#pragma once
// The frame of every request that the server answers. A handler only has the rules: load, check, refuse or change,
// reply. Then all that it has changed is stored in one write, and the reply goes out.
//
//   class DevServerKeys final : public ServerClass<DevServerKeys, MKeyRecharge, MTeamUpdate> {          // .h
//   public:
//       DESCRIBE(DevServerKeys)
//
//   private:
//       Reply<MKeyRecharge> Serve(MKeyRecharge::CMsg request, PlayerRecords player) override;
//       Reply<MTeamUpdate> Serve(MTeamUpdate::CMsg request, PlayerRecords player) override;
//   };
//
//   SERVER_CLASS(DevServerKeys)                                                                         // .cpp
//
//   Reply<MKeyRecharge> DevServerKeys::Serve(MKeyRecharge::CMsg request, PlayerRecords player) {
//       const auto keys = co_await player.LoadData<UserKeyData>();
//       if (keys->lkrt > request.LastRechargeTime) throw Refusal(ErrorType::BattleInsufficientKeys);
//       keys->keys += 1;
//       co_return MKeyRecharge::SMsg{.RechargeOK = true, .Keys = keys->keys};
//   }
//
// - A refusal is for what the player can't have, or no longer: a client can be a moment late. Nothing of the request is
//   stored; the player is told, and the game loads afresh what there is. What he can easily come too late for has an
//   answer of its own. Any other exception ends the game with a message.
// - A message that has no reply: `co_return;` at the end, or nothing at all.
// - Rewards and prices: co_await DevServerRewards::ApplyRewards(player, rewards).
// - Whatever is waited for before the first LoadData holds nobody up: tables, the clock, the cloud.
// - Work that no request asks for, such as the count of a quest, uses PlayerRecords by itself.

#include <stdexcept>

#include "core/base/listeners.h"
#include "core/messages/define.h"
#include "core/messages/error_type.h"
#include "devtools/developers_game.h"
#include "server/core/player_records.h"

namespace game {

struct Refusal : std::runtime_error {
    explicit Refusal(ErrorType error);
    ErrorType error;
};

template <class M>
inline constexpr bool kHasReply = requires {
    typename M::SMsg;
};

namespace server {
template <class M>
struct ReplyOf {
    using Type = void;
};
template <class M>
requires kHasReply<M>
struct ReplyOf<M> {
    using Type = typename M::SMsg;
};

const std::string& CurrentUser();
void Refuse(std::exception_ptr reason, const std::string& messageID);
void AddClass(std::string_view name, void (*make)());

// In a player's game nobody answers the messages of developers.
template <class M>
bool Knows() {
    if constexpr (requires { M::ForDevelopers; })
        return DevelopersGame::IsOn;
    else
        return true;
}
}  // namespace server

template <class M>
using Reply = engine::Task<typename server::ReplyOf<M>::Type>;

template <class M>
class RequestHandler : public IMessageHandler<M, MsgSender::Client> {
public:
    static void Register(RequestHandler* handler) {
        if (server::Knows<M>()) IMessageHandler<M, MsgSender::Client>::Register(handler);
    }

protected:
    using Request = typename M::CMsg;
    virtual Reply<M> Serve(Request request, PlayerRecords player) = 0;

private:
    engine::Routine Handle(Request request) final {
        const PlayerRecords player(UserOf(request));
        std::exception_ptr refused;
        try {
            if constexpr (kHasReply<M>) {
                auto reply = co_await Serve(std::move(request), player);
                co_await player.PushData();
                Dispatcher::Send(std::move(reply));
            } else {
                co_await Serve(std::move(request), player);
                co_await player.PushData();
            }
        } catch (...) {
            refused = std::current_exception();
        }
        if (!refused) co_return;
        player.GiveUp();
        server::Refuse(refused, MessageID<Request>());
    }

    static std::string UserOf(const Request& request) {
        if constexpr (requires { request.UserID; })
            return request.UserID;
        else
            return server::CurrentUser();
    }
};

// A part of the server. All of them are made when the game starts.
template <class T, class... M>
using ServerClass = ListenerHandlerSingleton<T, RequestHandler<M>...>;

#define SERVER_CLASS(Type)                                      \
    SYSTEM(Type)                                                \
    static const bool ENGINE_JOIN(server_class_, __COUNTER__) = \
        (server::AddClass(#Type, &Type::ForceInitSingleton), true);

}  // namespace game
