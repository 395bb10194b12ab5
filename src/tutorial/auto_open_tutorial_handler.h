#pragma once
// Lets a tutorial begin by itself on the map or in the hub. It sits on the object of the AutoOpenStateSystem.

#include "engine/base/not_built.h"
#include "engine/core/object.h"
#include "start/auto_open_screen.h"

namespace game {

struct TutorialData;

class AutoOpenTutorialHandler final : public engine::Component, public IAutoOpenScreen {
public:
    const TutorialData* GetAutoOpenTut() const {  // the first that may run now; null when there is none
        NOT_BUILT("tutorials that begin by themselves");
        return nullptr;
    }
    void RunAutoOpenTutorials() {}  // nothing while another tutorial runs

    bool AutoOpen() override {
        if (!GetAutoOpenTut()) return false;
        RunAutoOpenTutorials();
        return true;
    }

private:
    DESCRIBE(AutoOpenTutorialHandler, base(engine::Component))
};

}  // namespace game
