#pragma once
// Shows new creatures, with or without the egg that they come from. Fill in who comes, then change to State::Hatch:
//
//   HatchSystem& hatch = *HatchSystem::Instance();
//   hatch.PendingMonsters = {monster};
//   StateManager::ChangeState<State::Hatch>();          // and afterwards back to where the player was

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
    unsigned PendingEggPID = 0;                          // 0: no egg of the player's
    bool Waiting = false;                                // the server hasn't said yet that they are his
    State::Type SourceState;                             // where to go afterwards
    State::Type SourceStateOverride = State::Invalid();  // another place, this once

    engine::Ref<EggHatch> EggHatchRef;  // while it is loaded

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
