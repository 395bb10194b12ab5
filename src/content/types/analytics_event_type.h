/*
 * Names the kinds of analytics events, numbered from 0 after Invalid, so inserting one in the
 * middle renumbers those behind it.
 */
#pragma once

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(AnalyticsEventType, Invalid = -1, PlayerLevelUp, BattleFinish, GachaRoll, NodeUnlock, BlockSwap,
               Tutorial, DailyBonusMonster, ItemReceived, RuneEquip, MonsterUpgrade, HatcherySkip, MonsterDonate,
               ItemSpent, PlayerConverted, BattleRaided, RateApp, ArenaBattleFinish, PremiumPurchase, Booster, OnLaunch,
               ItemExpired)

}  // namespace game
