#pragma once
// Tells the player what has changed for him since an older version of the game.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "start/auto_open_screen.h"

namespace game {

class UpgradeMessagesView final : public MonoSingleton<UpgradeMessagesView>, public IAutoOpenScreen {
public:
    bool HasPendingMessages() {
        NOT_BUILT("messages about older saves");
        return false;
    }
    void DisplayMessages() {}

    bool AutoOpen() override {
        DisplayMessages();
        return true;
    }

    DESCRIBE(UpgradeMessagesView)
};

}  // namespace game
