/*
 * Holds when the current screen's name equals TargetState exactly, so upper and lower case matter.
 */
#include "navigation/current_state_conditional.h"

#include "navigation/state_manager.h"

namespace game {

REGISTER(CurrentStateConditional)

bool CurrentStateConditional::InternalCheckCondition() const {
    return StateManager::CurrentState().Name() == TargetState;
}

}  // namespace game
