/*
 * Fills the map of player effects from its JSON file, keyed by name.
 */
#include "content/tables/player_effects_data_table.h"

namespace game {

SYSTEM(PlayerEffectsDataTable)

engine::Routine PlayerEffectsDataTable::Load() {
    if (IsLoaded) co_return;
    const std::string path = "config/player_effects.json";
    for (const PlayerEffect& effect : ParseDataList<PlayerEffect>(co_await ReadTableFile(path), path))
        PlayerEffects.TryAdd(effect.Name, effect);
    // Set last, so it is never true while rows are still missing.
    IsLoaded = true;
}

}  // namespace game
