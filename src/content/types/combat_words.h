#pragma once
// Words of the fight. Content files hold many of them by name.

#include "engine/data/enums.h"

namespace game {

// The side of a creature, a team or an effect. The player's is the left one.
DESCRIBED_ENUM(CombatOrientation, Left, Right, Invalid)

DESCRIBED_ENUM(EffectCategory, Default, Orb, PowerUp, MonsterSpecial, LeaderAbility)

// What flies up from a creature that was hit, healed or otherwise touched.
DESCRIBED_ENUM(FlyingNumberType, Basic, Critical, Poison, Heal, ElementalWeak, ElementalStrong, Miss, Blocked, Stunned,
               Confused, DangerZone, BigHit, Invalid, Drained, PowerRune, Feared)

// Whose special the big button is for.
DESCRIBED_ENUM(SpecialType, Invalid, Protagonist, Monster, Opponent, Inactive)

}  // namespace game
