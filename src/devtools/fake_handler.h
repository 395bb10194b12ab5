#pragma once
// Answers one kind of request in place of the server, and stores the requests. With several instances, only the newest
// one answers.
//
//   auto* handler = Object::Create("Handler")->Add<FakeHandler<MKeyData>>();
//   handler->Reply = [](const MKeyData::CMsg&) { return MKeyData::SMsg{.KeyCount = 5}; };

#include <functional>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"

namespace game {

template <class M>
class FakeHandler final : public ListenerHandlerComponent<IMessageHandler<M, MsgSender::Client>> {
public:
    std::function<typename M::SMsg(const typename M::CMsg&)> Reply;  // null: requests get no reply
    std::vector<typename M::CMsg> Requests;

private:
    // Replies a frame later, as the server does.
    engine::Routine Handle(M::CMsg request) override {
        Requests.push_back(request);
        co_await engine::NextFrame();
        if (Reply) Dispatcher::Send(Reply(request));
    }
};

}  // namespace game
