#pragma once
// Routes every request and reply inside the process. One handler per definition and direction, the last one
// registered; no queue, no ids, no time-outs. A message that nobody handles is dropped, and the log names it if it is a
// request: somebody may wait for the reply.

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

    // Runs the handler up to its first wait before it returns: a reply may have arrived by then.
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

    // Only the registered handler can remove itself; one that it replaced does not come back.
    template <class M, class S>
    void RemoveListener(IMessageHandler<M, S>* handler) {
        Handlers& handlers = Table<S>();
        if (Number<M> < handlers.size() && handlers[Number<M>] == handler) handlers[Number<M>] = nullptr;
    }

    // Whether the server still works on a request: it may be between a debit and what was paid for.
    bool IsServerBusy() const;

    // For trials: what is said, and whether anybody takes it.
    struct Definition {
        std::string_view name;
        bool has_request, has_reply;
    };
    struct Saying {
        std::string_view name;
        bool is_request, is_heard;
    };
    static const std::vector<Definition>& Definitions();  // that anybody sends or takes
    engine::Event<const Saying&> Said;

private:
    // By the number of the definition; null where nobody listens.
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
        } catch (...) {  // it failed before it became a task
            engine::event::LogFailure();
        }
    }
    void Report(const Saying& saying) const;
    void Run(engine::Routine work, IHandlerBaseMessages* handler, bool is_request);

    Handlers ClientListeners;                   // of requests: the server's classes
    Handlers ServerListeners;                   // of replies and pushes: the client's systems
    std::vector<engine::TaskHandle> requests_;  // that the server works on
};

// Takes the messages of definition M that S sends. Implement it by naming it in a listener's base list.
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
