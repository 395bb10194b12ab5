#pragma once
// The base of all classes that answer requests. A handler contains only the rules: load, check, refuse or change,
// return a reply. After that, all changes are stored in one write, and the reply is sent.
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
// - Throw a Refusal if the player can't have what was requested, or no longer can: the client may be a moment late.
//   Nothing is stored, the player gets a message, and the game reloads. If this can easily happen, give the reply a
//   field for it instead. Any other exception ends the game with an error message.
// - A handler without a reply and without any co_await must end with `co_return;`, which makes it a coroutine.
// - To give rewards or take a price: co_await DevServerRewards::ApplyRewards(player, rewards).
// - Await tables, the clock and the cloud before the first LoadData: from then on, other requests wait for this one.
// - Work that belongs to no request, such as counting the progress of achievements, creates its own PlayerRecords.

#include "core/base/listeners.h"
#include "core/messages/define.h"
#include "core/messages/error_type.h"
#include "devtools/developer_mode.h"
#include "engine/core/expected_failure.h"
#include "server/core/player_records.h"

namespace game {

struct Refusal : engine::ExpectedFailure {
    explicit Refusal(ErrorType error);
    ErrorType error;
};

template <class M>
inline constexpr bool kHasReply = requires { typename M::SMsg; };

namespace server {
template <class M>
struct ReplyOf {
    using Type = void;
};
template <class M>
requires kHasReply<M> struct ReplyOf<M> {
    using Type = typename M::SMsg;
};

const std::string& CurrentUser();
void Refuse(std::exception_ptr reason, const std::string& messageID);
void AddClass(std::string_view name, void (*make)());

// Whether the server handles this message. In the game that players get, messages for developers have no handler.
template <class M>
bool HandlesMessage() {
    if constexpr (requires { M::ForDevelopers; })
        return DeveloperMode::IsOn;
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
        if (server::HandlesMessage<M>()) IMessageHandler<M, MsgSender::Client>::Register(handler);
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
        player.Rollback();
        server::Refuse(refused, MessageID<Request>());
    }

    static std::string UserOf(const Request& request) {
        if constexpr (requires { request.UserID; })
            return request.UserID;
        else
            return server::CurrentUser();
    }
};

// The base of each part of the server. All parts are created when the game starts.
template <class T, class... M>
using ServerClass = ListenerHandlerSingleton<T, RequestHandler<M>...>;

#define SERVER_CLASS(Type)                                      \
    SYSTEM(Type)                                                \
    static const bool ENGINE_JOIN(server_class_, __COUNTER__) = \
        (server::AddClass(#Type, &Type::ForceInitSingleton), true);

}  // namespace game
