#pragma once
// The button of the arena, in the bottom bar. Doorstop, the creature that guards the door, lets newcomers in once they
// have reached a certain level and have three creatures.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "navigation/state_handlers.h"

namespace game {

struct TutorialData;

class ArenaButton final : public ListenerHandlerSingleton<ArenaButton, IStateHandler<State::All>> {
public:
    void ToPvPArena();
    static const TutorialData* GetTutorial();  // the welcome for newcomers; null while the player has too few creatures
    static void Welcome();                     // shows this welcome on the first visit, however the player got there
    void ArenaLockState();
    void ArenaUnlockState();

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(ArenaButton, base(engine::Component), fields(LockImage), method(ToPvPArena))

private:
    void OnAwake() override;
    static bool IsOpen();
    static bool IntroduceDoorstop();

    engine::Ref<engine::Object> LockImage;
};

}  // namespace game
