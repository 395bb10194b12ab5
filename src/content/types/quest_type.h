#pragma once
// What quests ask for. This has a header of its own, because a new type would otherwise recompile most of the game.

#include "engine/data/enums.h"

namespace game {

// What each type counts is in src/meta/quests/quest_objective_constants.cpp.
DESCRIBED_ENUM(QuestType, Completion, DailySpin, DailyHatch, Battle, IncubateEgg, CraftRunes, EquipRunes,
               LevelUpMonsters, CompleteDraftChallenge, ArenaBattle, WatchAds, BuyDailyItem, UpgradeMonsters,
               UseBattleItems, PremiumHatch, HatcheryHatch, SpecialAttacks, FactionDonate, DefeatMonsters,
               DestroyBlocks, DefeatBattle)

}  // namespace game
