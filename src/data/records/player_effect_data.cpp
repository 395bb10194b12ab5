/*
 * Turns an effect's definition into a record with an end time, and finds the definition again by
 * name.
 */
#include "data/records/player_effect_data.h"

#include "content/tables/player_effects_data_table.h"
#include "online/clock/timer_manager.h"

namespace game {

PlayerEffectData::PlayerEffectData(const game::PlayerEffect& effect) {
    EffectName.SetSilently(effect.Name);
    Value.SetSilently(effect.Value);
    // A duration of 60 that starts at 1000 ends at 1060; one of 0 or less is stored as 0.
    ExpiryTime.SetSilently(effect.Duration > 0 ? TimerManager::GetTime() + effect.Duration : 0);
}

const game::PlayerEffect* PlayerEffectData::PlayerEffect() const {
    if (PlayerEffectsDataTable::IsNull() || !PlayerEffectsDataTable::Instance()->IsLoaded) return nullptr;
    return PlayerEffectsDataTable::Instance()->GetEffectData(EffectName);
}

}  // namespace game
