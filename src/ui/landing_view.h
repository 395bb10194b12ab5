#pragma once
// The news: a sheet of panels over the map and the hub. It opens by itself after the game was updated.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"
#include "start/auto_open_screen.h"

namespace game {

class LandingView final : public MonoSingleton<LandingView> {
public:
    engine::Event<> OnShowLanding, OnHideLanding;
    void ShowPopup() { NOT_BUILT("the news"); }

    DESCRIBE(LandingView)
};

class ShowLandingButton final : public MonoSingleton<ShowLandingButton>, public IAutoOpenScreen {
public:
    bool IsAnyAnnouncement() {  // once for each version of the game
        NOT_BUILT("the news");
        return false;
    }
    void ShowAnnouncement() {}

    bool AutoOpen() override {
        ShowAnnouncement();
        return true;
    }

    DESCRIBE(ShowLandingButton)
};

}  // namespace game
