#pragma once
// Buys the revival that a player can choose after a defeat.

#include <functional>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace game {

class CombatReviver final : public ListenerHandlerComponent<IMessageHandler<MReviveAttempt, MsgSender::Server>> {
public:
    engine::Ref<engine::Button> ReviveButton;
    engine::Ref<engine::Text> ReviveCostText;
    // Both become true when the server allows the revival. ServerConnector handles a refusal.
    bool SReviveAttemptReceived = false;
    bool CanRevive = false;

    // Asks the server, and calls SuccessCallback if it allows the revival. Otherwise CanRevive stays false, and the
    // player gets a message.
    engine::Routine DoRevive(std::function<void()> SuccessCallback);

    void OnStart() override;

    engine::Routine Handle(MReviveAttempt::SMsg reply) override;

    DESCRIBE(CombatReviver, base(Component), optional(ReviveButton, ReviveCostText))
};

}  // namespace game
