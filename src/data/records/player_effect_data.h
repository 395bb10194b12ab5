#pragma once
// An effect that the player has, and until when.

#include "content/tables/player_effect.h"
#include "core/record/data_object.h"

namespace game {

class PlayerEffectData final : public BaseDataObject<PlayerEffectData> {
public:
    PlayerEffectData() = default;
    explicit PlayerEffectData(const game::PlayerEffect& effect);  // from now on

    Property<std::string> EffectName{this, "EffectName"};
    Property<float> Value{this, "Value"};
    Property<double> ExpiryTime{this, "ExpiryTime"};  // game time; 0: never

    // What the table says of it; null while the table is not there, and for names that it doesn't have.
    const game::PlayerEffect* PlayerEffect() const;

    DESCRIBE(PlayerEffectData, stored(EffectName, "_EffectName"), stored(Value, "_Value"),
             stored(ExpiryTime, "_ExpiryTime"))
};

}  // namespace game
