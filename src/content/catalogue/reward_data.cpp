/*
 * Compares a reward's time limits with the current time; at the exact limit, it isn't over yet.
 */
#include "content/catalogue/reward_data.h"

#include "online/clock/timer_manager.h"

namespace game {

bool RewardData::IsExpired() const {
    return TimerManager::GetTime() > ExpirationTime;
}
bool RewardData::IsToBeRemoved() const {
    return RemovalTotal() != 0 && TimerManager::GetTime() > RemovalTotal();
}

}  // namespace game
