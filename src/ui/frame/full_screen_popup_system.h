#pragma once
// Announcements that cover the whole screen. What they show, and when, comes with the content.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "start/auto_open_screen.h"

namespace game {

class FullScreenPopupSystem final : public MonoSingleton<FullScreenPopupSystem>, public IAutoOpenScreen {
public:
    engine::Routine Setup() { co_return; }
    bool IsInitialised() const { return true; }  // it knows what there is to show
    bool CheckForPopup() {
        NOT_BUILT("full-screen announcements");
        return false;
    }
    bool ShowPopup() { return false; }  // false when none is pending

    bool AutoOpen() override { return ShowPopup(); }

    DESCRIBE(FullScreenPopupSystem)
};

}  // namespace game
