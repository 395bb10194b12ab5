#pragma once
// Exchanges gems for the amount that the player lacks of another currency, and tells the caller the result.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/rewards.h"

namespace game {

class CurrencyConverter final
    : public ListenerHandlerSingleton<CurrencyConverter, IMessageHandler<MConvertCurrency, MsgSender::Server>> {
public:
    void Convert(int type, int amount, std::function<void(bool success)> done);

    DESCRIBE(CurrencyConverter)

private:
    engine::Routine Handle(MConvertCurrency::SMsg reply) override;

    std::function<void(bool)> done_;
};

}  // namespace game
