#pragma once
// The parts of an effect in a battle. Content files store these by name.

#include "engine/data/enums.h"

namespace game {

// clang-format off
DESCRIBED_ENUM(ModifierType,
    Attack, Damage, PureDamage, AttackBasedDamage, Heal, MaxHealth, Shield, SpecialMeter, Stun, Confuse, Fear,
    OrbAttack, Accuracy, Ability, Cleanse, ProtagonistDamage, FireBlockBoost, WaterBlockBoost, EarthBlockBoost,
    LightBlockBoost, DarkBlockBoost, AllBlockBoost, FireBlockChance, WaterBlockChance, EarthBlockChance,
    LightBlockChance, DarkBlockChance, HealBlockChance, OnHitEffect, ElementSwap, NewBoard, BoardClear, Invalid)
// clang-format on

// How to read the value of a modifier: as an amount, a percentage, a share of the maximum health, or a text.
DESCRIBED_ENUM(ModifierValueType, Number, Percentage, HealthMax, String, Invalid)

// Which creatures a modifier affects, seen from the team that causes the effect. Self is that team's creature on the
// field; but for runes that act from the start of the battle, it is their wearer. DropCollection is the puzzle board.
DESCRIBED_ENUM(ModifierScope, None, Self, Team, Opponent, OpposingTeam, OffscreenTeam, OffscreenOpponents,
               DropCollection)

// How several lasting modifiers of a kind on one creature add up: only the highest acts, or all do.
DESCRIBED_ENUM(ModifierStackType, Highest, All, Invalid)

// A lasting modifier acts whenever its phase comes. For functions that clear stacks, Invalid means all phases.
DESCRIBED_ENUM(ModifierLifetimePhase, Invalid, TurnStart, TurnEnd, OnHit, CollectionProcess, CollectionSpawn)

DESCRIBED_ENUM(ModifierPhase, Instant, EffectAnimation, SpecialAnimation, CEPA, Invalid)

// Where the picture of a modifier belongs on the creature. At present, nothing reads this.
DESCRIBED_ENUM(ModifierFXVerticalOrientation, Top, Bottom, Invalid)

// Conditions of modifiers: what is compared, for which creatures, and how.
DESCRIBED_ENUM(ModifierMatchType, Element, Category, Rarity, ActiveRarity, Rune, CombatantActive, Invalid)
DESCRIBED_ENUM(ModifierMatchScope, Self, Team, Opponent, OpposingTeam, Leader, OpposingLeader, PlayerCurrent,
               EnemyCurrent, All, Invalid)
DESCRIBED_ENUM(ModifierMatchOperator, Equals, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual, NotEqual)

}  // namespace game
