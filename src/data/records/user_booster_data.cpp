/*
 * Keeps the player's stock of boosters apart from the active ones, which are stored with the time
 * at which they expire. Whether a booster is active is worked out from that time at each query.
 * Activating one doesn't take it from the stock; that is a separate call to RemoveBooster.
 */
#include "data/records/user_booster_data.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game {

bool UserBoosterData::IsBoosterActivated(unsigned boosterPid) const {
    return GetExpiryTimeOfActiveBooster(boosterPid) > TimerManager::GetTime();
}

bool UserBoosterData::IsBoosterActivated(BoosterType boosterType) const {
    // The first booster of this type in the table decides the answer.
    for (const auto& [pid, booster] : ContentLayer::GetTableContents<ContentBoosterData>())
        if (booster->Type == boosterType) return IsBoosterActivated(pid);
    engine::LogError("There is no booster of the type " + std::string(engine::EnumName(boosterType)));
    return false;
}

double UserBoosterData::GetExpiryTimeOfActiveBooster(unsigned boosterPID) const {
    const PIDToExpirationTime* booster = ActiveBoosters.Find(boosterPID);
    // 0 stands for a booster that was never activated; as it lies before the current time, the
    // booster counts as inactive.
    return booster ? booster->ExpirationTime : 0;
}

void UserBoosterData::AddBooster(unsigned pid, int count) {
    AddCount(Boosters, pid, count);
    NotifyPropertyChanged("Boosters");
}

void UserBoosterData::RemoveBooster(unsigned pid, int count) {
    RemoveCount(Boosters, pid, count);
    NotifyPropertyChanged("Boosters");
}

void UserBoosterData::AddActiveBooster(unsigned pid) {
    // A booster that is already listed keeps its expiration time, so a second activation doesn't
    // extend it.
    if (ActiveBoosters.Contains(pid)) return;
    const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(pid);
    if (!booster) return engine::LogError("There is no booster " + engine::ToText(pid));
    // Activated at 1000 with a duration of 600 seconds, it expires at 1600.
    ActiveBoosters[pid] = {pid, TimerManager::GetTime() + booster->TimeInSeconds};
    NotifyPropertyChanged("Activated Boosters");
}

}  // namespace game
