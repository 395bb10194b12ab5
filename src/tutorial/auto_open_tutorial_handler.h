#pragma once
// Starts tutorials on the map or in the town without any action of the player, when their turn comes in the queue of
// the AutoOpenStateSystem. The component is on the object of that system.

#include "engine/core/object.h"
#include "frame/auto_open_screen.h"

namespace game {

struct TutorialData;

class AutoOpenTutorialHandler final : public engine::Component, public IAutoOpenScreen {
public:
    const TutorialData* GetAutoOpenTut() const;  // the first incomplete one that suits the player; null: none
    bool CheckForAutoOpenTutorials() const { return GetAutoOpenTut(); }
    void RunAutoOpenTutorials();  // no-op while another tutorial runs
    void OnTutorialComplete(const std::string& tutorialID);

    bool AutoOpen() override;

private:
    engine::Routine WaitForEnd();
    void Finish();

    const TutorialData* PendingTutorial = nullptr;  // the tutorial that was started from here, until it ends

    DESCRIBE(AutoOpenTutorialHandler, base(engine::Component))
};

}  // namespace game
