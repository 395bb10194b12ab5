#pragma once
// The server's clock.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/session.h"
#include "engine/base/date.h"
#include "engine/base/not_built.h"

namespace game {

class DevServerTime final : public ListenerHandlerSingleton<DevServerTime, IMessageHandler<MTime, MsgSender::Client>> {
public:
    DESCRIBE(DevServerTime)

private:
    engine::Routine Handle(MTime::CMsg request) override {
        NOT_BUILT("the time of the cloud: the device's clock counts");
        Dispatcher::Send(MTime::SMsg{.CurrentTime = engine::UtcNow().TotalSeconds()});
        co_return;
    }
};

}  // namespace game
