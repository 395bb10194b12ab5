#pragma once
// Terms of a battle. Content files store many of them by name.

#include "engine/data/enums.h"

namespace game {

// The side of a creature, a team or an effect. The player's side is the left one.
DESCRIBED_ENUM(CombatOrientation, Left, Right, Invalid)

DESCRIBED_ENUM(EffectCategory, Default, Orb, PowerUp, MonsterSpecial, LeaderAbility)

// The text or number that rises from a creature when it is hit, healed, or affected in another way.
DESCRIBED_ENUM(FlyingNumberType, Basic, Critical, Poison, Heal, ElementalWeak, ElementalStrong, Miss, Blocked, Stunned,
               Confused, DangerZone, BigHit, Invalid, Drained, PowerRune, Feared)

// Whose special the big button shows: the player's own, that of their creature, or that of the opponent's creature.
// Inactive: none is ready.
DESCRIBED_ENUM(SpecialType, Invalid, Protagonist, Monster, Opponent, Inactive)

}  // namespace game
