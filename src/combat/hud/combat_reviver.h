#pragma once
// Buys the revive that a beaten player may choose.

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
    bool SReviveAttemptReceived = false;  // the server has answered
    bool CanRevive = false;               // it allows the revival

    // Asks the server. The call comes when it was granted; when no answer comes, nothing changes and CanRevive is
    // false.
    engine::Routine DoRevive(std::function<void()> SuccessCallback);

    void OnStart() override;

    engine::Routine Handle(MReviveAttempt::SMsg reply) override;

    DESCRIBE(CombatReviver, base(Component), fields(ReviveButton, ReviveCostText))
};

}  // namespace game
