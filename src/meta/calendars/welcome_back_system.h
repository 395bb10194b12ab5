#pragma once
// Greets a player who has been away for long with a reward.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "start/auto_open_screen.h"

namespace game {

class WelcomeBackSystem final : public MonoSingleton<WelcomeBackSystem>, public IAutoOpenScreen {
public:
    bool DoWelecome() const {  // whether the reward is due
        NOT_BUILT("the reward for coming back");
        return false;
    }
    void ShowWelecomBack() {}

    bool AutoOpen() override {
        ShowWelecomBack();
        return true;
    }

    DESCRIBE(WelcomeBackSystem)
};

}  // namespace game
