/*
 * Sends the server a request to convert currency, shows a wait until the reply, then applies the
 * rewards and calls the stored callback with the result.
 */
#include "shop/currency_converter.h"

#include "data/layer/reward_receiver.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"

namespace game {

SYSTEM(CurrencyConverter)

void CurrencyConverter::Convert(int type, int amount, std::function<void(bool success)> done) {
    done_ = std::move(done);
    ServerWait::Show();
    Dispatcher::Send(
        MConvertCurrency::CMsg{.UserID = OrvaneAccounts::UserID(), .DesiredType = type, .DesiredQuantity = amount});
}

engine::Routine CurrencyConverter::Handle(MConvertCurrency::SMsg reply) {
    ServerWait::Hide();
    for (const RewardData& reward : reply.Results) RewardReceiver::ApplyReward(reward);
    // The rewards are already applied when the callback runs. done_ is emptied first, so the
    // callback can start another Convert().
    if (const auto done = std::exchange(done_, nullptr)) done(reply.Success);
    co_return;
}

}  // namespace game
