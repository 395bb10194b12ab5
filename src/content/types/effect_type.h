#pragma once
// All effects that can occur in a battle: those of blocks, specials, leaders, runes and consumables, and
// status effects such as a stun. Content files store their names.

#include "engine/data/enums.h"

namespace game {

// clang-format off
DESCRIBED_ENUM(EffectType,
    Orb_Dark, Orb_Light, Orb_Fire, Orb_Water, Orb_Earth, Orb_All, DangerZone, Heal, Shield, DoT, Stun, Confuse, Fear,
    Cleave, Blind, DecreasePower, DecreaseAbility, IncreaseSpecialMeter, DecreaseSpecialMeter, EnemySpecialMeter,
    SoftCurrencyGain, HardCurrencyGain, ProtagonistSpecialMale, ProtagonistSpecialFemale, CriticalCheat,
    SpecialDamageOne, SpecialDamageOneIncreasePowerAll, SpecialDamageOneDecreasePowerAll,
    SpecialDamageOneIncreaseAbilityAll, SpecialDamageOneDecreaseAbilityAll, SpecialDamageOneIncreaseAccuracyAll,
    SpecialDamageOneDecreaseAccuracyAll, SpecialDamageOneStunOne, SpecialDamageOneDoTOne, SpecialHealAll,
    SpecialHealAllRegenAll, SpecialHealAllShieldAll, SpecialHealAllCleanseAll, StatusAll, LeaderAbilityIncreaseHealth,
    LeaderAbilityIncreasePower, LeaderAbilityIncreaseAbility, LeaderAbilityIncreaseFireBlockBoost,
    LeaderAbilityIncreaseWaterBlockBoost, LeaderAbilityIncreaseEarthBlockBoost, LeaderAbilityIncreaseLightBlockBoost,
    LeaderAbilityIncreaseDarkBlockBoost, LeaderAbilityIncreaseHealingBlockBoost, LeaderAbilityIncreaseFireBlockChance,
    LeaderAbilityIncreaseWaterBlockChance, LeaderAbilityIncreaseEarthBlockChance, LeaderAbilityIncreaseLightBlockChance,
    LeaderAbilityIncreaseDarkBlockChance, LeaderAbilityIncreaseHealingBlockChance, LeaderAbilityDecreaseEnemyPower,
    LeaderAbilityDecreaseEnemyAbility, LeaderAbilityIncreaseMonsterSpecialMeter, LeaderAbilityDecreaseEnemySpecialMeter,
    LeaderAbilityStun, LeaderAbilityDoT, LeaderAbilityBlind, LeaderAbilityFear, LeaderAbilityConfuse,
    LeaderAbilityCleave, LeaderAbilityIncreaseHealthPower, LeaderAbilityIncreaseHealthAbility,
    LeaderAbilityIncreasePowerAbility, LeaderAbilityIncreaseHealthPowerAbility,
    LeaderAbilityIncreaseDarkBlockChanceDecreaseEnemySpecialMeter,
    LeaderAbilityIncreaseLightBlockChanceIncreaseMonsterSpecialMeter, LeaderAbilityIncreasePowerDecreaseEnemyPower,
    LeaderAbilityFearIncreaseMonsterSpecialMeterDecreaseEnemySpecialMeter,
    LeaderAbilityBlindIncreaseWaterBlockChanceIncreaseWaterBlockBoost,
    LeaderAbilityCleaveIncreasePowerIncreaseFireBlockChance,
    LeaderAbilityStunIncreaseEarthBlockChanceIncreaseEarthBlockBoost,
    LeaderAbilityDoTIncreaseFireBlockBoostDecreaseEnemyAbility,
    LeaderAbilityConfuseIncreaseAbilityIncreaseWaterBlockChance,
    LeaderAbilityIncreaseHealthIncreaseHealingBlockChanceDecreaseEnemyPower,
    LeaderAbilityFearIncreasePowerIncreaseDarkBlockBoost,
    LeaderAbilityIncreaseEarthBlockChanceIncreaseMonsterSpecialMeter, LeaderAbilityIncreasePowerIncreaseFireBlockChance,
    LeaderAbilityIncreaseFireBlockBoostDecreaseEnemyPower, LeaderAbilityIncreaseAbilityIncreaseWaterBlockBoost,
    LeaderAbilityIncreasePowerIncreaseWaterBlockChance, LeaderAbilityEarthBlockBoostIncreaseHealth,
    LeaderAbilityIncreaseAbilityIncreaseHealingBlockChance,
    LeaderAbilityIncreaseAbilityIncreaseLightBlockBoostIncreaseMonsterSpecialMeter,
    LeaderAbilityIncreaseHealthIncreaseAbilityIncreaseWaterBlockBoost,
    LeaderAbilityIncreaseLightBlockBoostIncreaseHealingBlockChance,
    LeaderAbilityIncreaseHealingBlockChanceLeaderAbilityDecreaseEnemyAbility,
    LeaderAbilityIncreaseHealthIncreaseAbilityIncreaseHealingBlockChance,
    LeaderAbilityIncreaseAbilityDecreaseEnemyAbility, LeaderAbilityIncreaseWaterBlockChanceIncreaseHealingBlockChance,
    LeaderAbilityIncreaseHealthIncreaseAbility, LeaderAbilityIncreaseHealthIncreaseHealingBlockChance,
    LeaderAbilityIncreaseHealthStunDecreaseEnemySpecialMeter,
    LeaderAbilityIncreaseAbilityIncreaseLightBlockChanceIncreaseHealingBlockChance,
    LeaderAbilityIncreaseDarkBlockChanceIncreaseDarkBlockBoost, RuneSpecialCharge, RuneHealingSpawn, RuneSpecialEffect,
    RuneElementSpawn, ConsumableShield, ConsumableStatBoost, ConsumableHealLow, ConsumableHealHigh, ConsumableHealFull,
    ConsumableHealTeamHigh, ConsumableSpecialCharge, ConsumableCure, ConsumableElementSwap, ConsumableNewBoard,
    ConsumableBoardClear, Invalid)
// clang-format on

}  // namespace game
