#pragma once
// Shows the number of the player's next battle on the map, or of the last one if all are won.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

class CurrentBattleNodeUI final : public ListenerHandlerSingleton<CurrentBattleNodeUI, IStateHandler<State::Map>> {
public:
    engine::Ref<engine::Text> BattleId;

    void OnEnterState(State::Map, State::Type previousState) override;
    void OnExitState(State::Map, State::Type nextState) override;

    DESCRIBE(CurrentBattleNodeUI, base(engine::Component), fields(BattleId))
};

}  // namespace game
