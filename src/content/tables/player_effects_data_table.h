/*
 * Keeps the player effects in a map and looks them up by name. Initialise() starts the read and
 * returns its handle; wait for that before calling GetEffectData(), which searches only what is
 * already loaded.
 */
#pragma once
// All effects on players, by name.

#include "content/tables/data_table.h"
#include "content/tables/player_effect.h"

namespace game {

class PlayerEffectsDataTable final : public MonoSingleton<PlayerEffectsDataTable> {
public:
    engine::OrderedMap<std::string, PlayerEffect> PlayerEffects;
    bool IsLoaded = false;

    engine::TaskHandle Initialise() { return Start(Load()); }
    const PlayerEffect* GetEffectData(const std::string& name) const { return PlayerEffects.Find(name); }

    DESCRIBE(PlayerEffectsDataTable)

private:
    engine::Routine Load();
};

}  // namespace game
