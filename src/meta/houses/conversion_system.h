#pragma once
// The screen of the houses that a player can join, with what they paid out at the end of a season.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "start/auto_open_screen.h"

namespace game {

class ConversionSystem final : public MonoSingleton<ConversionSystem>, public IAutoOpenScreen {
public:
    bool HasSeasonEndedWithParticipation() const {  // and its reward is still to be claimed
        NOT_BUILT("rewards of a season");
        return false;
    }
    void ShowConversionState() {}

    bool AutoOpen() override {
        ShowConversionState();
        return true;
    }

    DESCRIBE(ConversionSystem)
};

}  // namespace game
