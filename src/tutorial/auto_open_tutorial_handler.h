#pragma once
// Lets a tutorial begin by itself on the map or in the town, when its turn comes among the screens that open there. It
// sits on the object of the AutoOpenStateSystem.

#include "engine/core/object.h"
#include "frame/auto_open_screen.h"

namespace game {

struct TutorialData;

class AutoOpenTutorialHandler final : public engine::Component, public IAutoOpenScreen {
public:
    const TutorialData* GetAutoOpenTut() const;  // the first that may run now; null when there is none
    bool CheckForAutoOpenTutorials() const { return GetAutoOpenTut(); }
    void RunAutoOpenTutorials();  // nothing while another tutorial runs
    void OnTutorialComplete(const std::string& tutorialID);

    bool AutoOpen() override;

private:
    engine::Routine WaitForEnd();
    void Finish();

    const TutorialData* PendingTutorial = nullptr;  // the one that it has begun, while that runs

    DESCRIBE(AutoOpenTutorialHandler, base(engine::Component))
};

}  // namespace game
