#pragma once
// Effects on a player: a shield in battle, better rewards, stronger creatures. At present, nothing in the game gives
// them to a player.

#include <string>

#include "engine/data/describe.h"

namespace game {

struct PlayerEffect {
    enum class EffectType { Invalid, Battle_Shield, Battle_RewardBoost, Battle_StatBoost };
    enum class EffectScope { Invalid, Battle };
    enum class EffectPersistence { Temporary, Persistent };  // Temporary ones end with the session
    // What happens if the player already has an effect of this type and persistence.
    enum class EffectMultipleResolution {
        Stack,
        Replace,
        ReplaceIfGreater,
        ReplaceIfGreaterOrEqual,
        ReplaceIfLesser,
        ReplaceIfLesserOrEqual
    };

    std::string Name;
    float Value = 0;
    double Duration = 0;  // seconds; 0: unlimited
    EffectType Type = EffectType::Invalid;
    EffectScope Scope = EffectScope::Invalid;
    EffectPersistence Persistence = EffectPersistence::Temporary;
    EffectMultipleResolution Resolution = EffectMultipleResolution::Stack;

    DESCRIBE(PlayerEffect, fields(Name, Persistence, Scope, Type, Resolution, Value, Duration))
};
DESCRIBE_ENUM(PlayerEffect::EffectType, Invalid, Battle_Shield, Battle_RewardBoost, Battle_StatBoost)
DESCRIBE_ENUM(PlayerEffect::EffectScope, Invalid, Battle)
DESCRIBE_ENUM(PlayerEffect::EffectPersistence, Temporary, Persistent)
DESCRIBE_ENUM(PlayerEffect::EffectMultipleResolution, Stack, Replace, ReplaceIfGreater, ReplaceIfGreaterOrEqual,
              ReplaceIfLesser, ReplaceIfLesserOrEqual)

}  // namespace game
