#pragma once
// What the effects of a battle are made of. Content files hold these by name.

#include "engine/data/enums.h"

namespace game {

// clang-format off
DESCRIBED_ENUM(ModifierType,
    Attack, Damage, PureDamage, AttackBasedDamage, Heal, MaxHealth, Shield, SpecialMeter, Stun, Confuse, Fear,
    OrbAttack, Accuracy, Ability, Cleanse, ProtagonistDamage, FireBlockBoost, WaterBlockBoost, EarthBlockBoost,
    LightBlockBoost, DarkBlockBoost, AllBlockBoost, FireBlockChance, WaterBlockChance, EarthBlockChance,
    LightBlockChance, DarkBlockChance, HealBlockChance, OnHitEffect, ElementSwap, NewBoard, BoardClear, Invalid)
// clang-format on

// How to read its value: an amount, per cent, a part of the greatest health; or it is a text.
DESCRIBED_ENUM(ModifierValueType, Number, Percentage, HealthMax, String, Invalid)

// Whom it reaches, seen from the creature that the effect is for; or the puzzle board.
DESCRIBED_ENUM(ModifierScope, None, Self, Team, Opponent, OpposingTeam, OffscreenTeam, OffscreenOpponents,
               DropCollection)

// How several of a kind on one creature add up.
DESCRIBED_ENUM(ModifierStackType, Highest, All, Invalid)

// The moment at which a lasting one acts again. When stacks are cleared, Invalid stands for all of them.
DESCRIBED_ENUM(ModifierLifetimePhase, Invalid, TurnStart, TurnEnd, OnHit, CollectionProcess, CollectionSpawn)

DESCRIBED_ENUM(ModifierPhase, Instant, EffectAnimation, SpecialAnimation, CEPA, Invalid)

// Where its picture sits on the creature.
DESCRIBED_ENUM(ModifierFXVerticalOrientation, Top, Bottom, Invalid)

// Conditions: what is looked at, of whom, and how it compares.
DESCRIBED_ENUM(ModifierMatchType, Element, Category, Rarity, ActiveRarity, Rune, CombatantActive, Invalid)
DESCRIBED_ENUM(ModifierMatchScope, Self, Team, Opponent, OpposingTeam, Leader, OpposingLeader, PlayerCurrent,
               EnemyCurrent, All, Invalid)
DESCRIBED_ENUM(ModifierMatchOperator, Equals, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual, NotEqual)

}  // namespace game
