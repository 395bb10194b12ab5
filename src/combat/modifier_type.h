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

}  // namespace game
