#pragma once

#include "engine/data/enums.h"

namespace game {

// What a badge on a button means: there is something new behind it, or something that the player can do.
DESCRIBED_ENUM(IGNType, Invalid = -1, DailyGachaAvailable, AchievementUnlocked, NewMonsterAvailable, QuestCompleted,
               StashedReward, NewMessage, IncubationFinished, MonsterFullySocketed, AchievementTab, QuestWeeklyTab,
               QuestDailyTab, MonsterCanLevel, DailyBonusAvailable, NewShopItem, MonsterUpgradeable, Tutorial,
               CanIncubateEgg, NewDraftAvailable, HardDifficultyUnlocked, ExtremeDifficultyUnlocked, CraftRuneAvailable,
               CraftChargeRuneAvailable, CraftHealingRuneAvailable, CraftSpecialEffectRuneAvailable,
               CraftElementSpawnRuneAvailable, CraftUncommonRuneAvailable, CraftRareRuneAvailable,
               CraftLegendaryRuneAvailable, CraftMythicalRuneAvailable, ShopSale, MonsterDexTab, WeeklyGachaAvailable,
               SeasonalSummonAvaliable, SeasonalBoostAvaliable, SeasonalEventEnd, BoosterAdded,
               ChallengeEventChallengeToClaim, ChallengeEventNewChallengeAvaliable, ChallengeEventReadyToSummon,
               ChallengeEventEnd, PlayArenaSeason, PendingPvPSeasonRewards, FreeGachaAvailable)

}  // namespace game
