/*
 * Compares a reward's times with the clock; a removal total of 0 means that it is never due for
 * removal.
 */
#include "data/records/reward_data.h"

#include "core/clock/timer_manager.h"

namespace game {

bool RewardData::IsExpired() const {
    return TimerManager::GetTime() > ExpirationTime;
}
bool RewardData::IsToBeRemoved() const {
    return RemovalTotal() != 0 && TimerManager::GetTime() > RemovalTotal();
}

}  // namespace game
