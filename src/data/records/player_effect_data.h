#pragma once
// An effect on the player, and when it ends.

#include "content/tables/player_effect.h"
#include "core/record/data_object.h"

namespace game {

class PlayerEffectData final : public BaseDataObject<PlayerEffectData> {
public:
    PlayerEffectData() = default;
    explicit PlayerEffectData(const game::PlayerEffect& effect);  // starts now

    Property<std::string> EffectName{this, "EffectName"};
    Property<float> Value{this, "Value"};
    Property<double> ExpiryTime{this, "ExpiryTime"};  // server time; 0: never

    // Returns the effect's definition; null if the table isn't loaded yet, or doesn't have this name.
    const game::PlayerEffect* PlayerEffect() const;

    DESCRIBE(PlayerEffectData, stored(EffectName, "_EffectName"), stored(Value, "_Value"),
             stored(ExpiryTime, "_ExpiryTime"))
};

}  // namespace game
