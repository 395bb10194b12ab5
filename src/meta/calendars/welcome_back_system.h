#pragma once
// Greets a player who comes back after a long absence, with a present.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/player.h"
#include "engine/scene/reference.h"
#include "engine/ui/popup.h"
#include "frame/auto_open_screen.h"

namespace game {

class WelcomeBackSystem final
    : public ListenerHandlerSingleton<WelcomeBackSystem, IMessageHandler<MUserWelcomeBack, MsgSender::Server>,
                                      IMessageHandler<MUserPlaysToday, MsgSender::Server>>,
      public IAutoOpenScreen {
public:
    bool DoWelecome() const;  // whether a greeting is due: once after a long absence, if the town is open
    void ShowWelecomBack();
    void Close();

    bool AutoOpen() override;
    void Update() override;  // tells the server if the player is still playing on a new day

    DESCRIBE(WelcomeBackSystem, base(engine::Component), fields(ui, rewardRoot), method(Close))

private:
    engine::Routine Handle(MUserWelcomeBack::SMsg reply) override;
    engine::Routine Handle(MUserPlaysToday::SMsg reply) override;

    engine::Ref<engine::Popup> ui;
    engine::Ref<engine::Object> rewardRoot;
    bool RewardGivenThisSession = false;
    double noted_day_ = 0;
};

}  // namespace game
