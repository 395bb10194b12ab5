#pragma once
// The way into the arena, among the places below every screen. Doorstop keeps the door: he wants to see a level, and
// three creatures.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "navigation/state_handlers.h"

namespace game {

struct TutorialData;

class ArenaButton final : public ListenerHandlerSingleton<ArenaButton, IStateHandler<State::All>> {
public:
    void ToPvPArena();
    static const TutorialData* GetTutorial();  // his first words; null while the player has too few creatures
    static void Welcome();                     // he says them to whoever comes in for the first time, on whatever way
    void ArenaLockState();
    void ArenaUnlockState();

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(ArenaButton, base(engine::Component), fields(LockImage, FirstVisit), method(ToPvPArena))

private:
    void OnAwake() override;
    static bool IsOpen();
    static bool IntroduceDoorstop();
    static void Announce();

    engine::Ref<engine::Object> LockImage, FirstVisit;  // a badge, until he comes in for the first time
    engine::TaskHandle announcing_;
};

}  // namespace game
