#pragma once
// The screen on which new creatures hatch. Fill in the creatures, then change to State::Hatch:
//
//   HatchSystem& hatch = *HatchSystem::Instance();
//   hatch.PendingMonsters = {monster};
//   StateManager::ChangeState<State::Hatch>();          // usually returns to the previous screen afterwards

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "data/monsters/monster_data.h"
#include "navigation/state_handlers.h"

namespace game {

class EggHatch;

class HatchSystem final
    : public ListenerHandlerSingleton<HatchSystem, IStateHandler<State::Hatch>, IStateDataHandler<State::Hatch>> {
public:
    std::vector<std::shared_ptr<MonsterData>> PendingMonsters;
    unsigned PendingEggPID = 0;  // the player's egg; 0: none, and the shell shows the creature's rarity
    bool Waiting = false;        // for the server's reply; until then, the egg doesn't open
    State::Type SourceState;     // the screen that was open before; usually the one to return to
    State::Type SourceStateOverride = State::Invalid();  // if set: the screen to return to this time

    engine::Ref<EggHatch> EggHatchRef;  // null while the screen isn't loaded

    engine::Routine HatchEgg(std::vector<std::shared_ptr<MonsterData>> monsters, unsigned eggPID);

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Hatch, State::Type previousState) override;
    void OnExitState(State::Hatch, State::Type nextState) override;

    DESCRIBE(HatchSystem, base(engine::Component))

private:
    void Leave(bool in_tutorial);
};

}  // namespace game
