#pragma once
// Passes requests and replies to their handlers, inside the process. There is one handler for each definition and
// direction: the last one that was registered. There are no queues, ids or time-outs. Messages without a handler are
// dropped; for requests an error is logged, since something may be waiting for the reply. While the dispatcher is
// inactive or disabled, it drops all messages.

#include <vector>

#include "core/base/message.h"
#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

template <class M, class S>
class IMessageHandler;

class Dispatcher final : public MonoSingleton<Dispatcher> {
public:
    DESCRIBE(Dispatcher)

    // Runs the handler up to its first wait, then returns. The reply may already have arrived by then.
    template <class T>
    static void Send(T message) {
        using M = typename T::Definition;
        using S = message::Sender<T>;
        if (Dispatcher* dispatcher = Instance()) dispatcher->template SendInternal<M, S>(std::move(message));
    }

    template <class M, class S>
    void RegisterListener(IMessageHandler<M, S>* handler) {
        Handlers& handlers = Table<S>();
        if (handlers.size() <= Number<M>) handlers.resize(Number<M> + 1);
        handlers[Number<M>] = handler;
    }

    // Does nothing if another handler has replaced this one. Doesn't restore a handler that this one had replaced.
    template <class M, class S>
    void RemoveListener(IMessageHandler<M, S>* handler) {
        Handlers& handlers = Table<S>();
        if (Number<M> < handlers.size() && handlers[Number<M>] == handler) handlers[Number<M>] = nullptr;
    }

    // Whether the server is working on a request. It may have charged the player, but not yet delivered the goods.
    bool IsServerBusy() const;

    // For tests and trials: which messages are sent, and whether they have a handler.
    struct Definition {
        std::string_view name;
        bool has_request, has_reply;
    };
    struct SentMessage {
        std::string_view name;
        bool is_request, has_handler;
    };
    static const std::vector<Definition>& Definitions();  // all messages that any code sends or handles
    engine::Event<const SentMessage&> MessageSent;

private:
    // Indexed by the number of the definition; null if there is no handler.
    using Handlers = std::vector<IHandlerBaseMessages*>;

    static uint32_t Enter(Definition definition);
    template <class M>
    static inline const uint32_t Number = Enter({M::Name(), message::HasRequest<M>, message::HasReply<M>});
    template <class S>
    Handlers& Table() {
        return std::is_same_v<S, MsgSender::Client> ? ClientListeners : ServerListeners;
    }

    template <class M, class S>
    void SendInternal(MessageBody<M, S>&& message) {
        const Handlers& handlers = Table<S>();
        IHandlerBaseMessages* handler = Number<M> < handlers.size() ? handlers[Number<M>] : nullptr;
        if (!IsActiveAndEnabled()) return;
        Report({M::Name(), std::is_same_v<S, MsgSender::Client>, handler != nullptr});
        if (!handler) return;
        try {
            Run(static_cast<IMessageHandler<M, S>*>(handler)->Handle(std::move(message)), handler,
                std::is_same_v<S, MsgSender::Client>);
        } catch (...) {  // Handle() threw before there was a task that could report the error
            engine::event::LogFailure();
        }
    }
    void Report(const SentMessage& message) const;
    void Run(engine::Routine work, IHandlerBaseMessages* handler, bool is_request);

    Handlers ClientListeners;                   // for requests
    Handlers ServerListeners;                   // for replies and pushes
    std::vector<engine::TaskHandle> requests_;  // tasks that handle requests; some may have finished
};

// Handles the messages of definition M from sender S. To implement it, add it to the bases of a listener.
template <class M, class S>
class IMessageHandler : public IHandlerBaseMessages {
public:
    virtual engine::Routine Handle(MessageBody<M, S> message) = 0;

    static void Register(IMessageHandler* handler) {
        if (Dispatcher* dispatcher = Dispatcher::Instance()) dispatcher->RegisterListener<M, S>(handler);
    }
    static void Remove(IMessageHandler* handler) {
        if (Dispatcher* dispatcher = Dispatcher::Existing()) dispatcher->RemoveListener<M, S>(handler);
    }
};

}  // namespace game
