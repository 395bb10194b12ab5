#pragma once
// How the tools of the game's makers change a player's records.

#include "data/messages/define.h"
#include "rewards/reward_data.h"

namespace game {

enum class QuestGroupType;
enum class RuneType;

// clang-format off

// ---- Things to own ----

MESSAGE(MCheatCurrency,
    REQUEST(bool Reset = false; int Currency = -1, Amount = -1, ObjectId = -1;)  // all kinds, and a lot of them
    REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatAddManaStone, REQUEST(game::ElementType ElementType = {}; int Amount = 0;) REPLY(RewardData Result;))
MESSAGE(MCheatRune,
    REQUEST(bool Reset = false; RuneType Type = {}; int Amount = 0;)
    REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatMedals, REQUEST(int Amount = 0;) REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatEggs, REQUEST() REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatIncubator, REQUEST() REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatPendingRewards, REQUEST() REPLY())
MESSAGE(MCheatFinishDailySubscription,
    REQUEST(unsigned DailySubscriptionPID = 0;)
    REPLY(bool Success = false; unsigned RemovedDailySubscriptionPID = 0;))
MESSAGE(MUserDeactivateBoosterCheat,
    REQUEST(unsigned BoosterPID = 0;)
    REPLY(unsigned BoosterPID = 0; bool Success = false;))

// ---- Creatures ----

MESSAGE(MCheatAllMonsters, REQUEST(bool Bosses = false;) REPLY(std::vector<RewardData> Results; int Remaining = 0;))
MESSAGE(MCheatMaterialMonsters,
    REQUEST(bool Quality = false;)
    REPLY(std::vector<RewardData> Results; int Remaining = 0;))
MESSAGE(MCheatGetMonsters,
    ANONYMOUS_REQUEST(std::string Name; ContentRarity Rarity = {}; MonsterGrade Grade = {}; int Count = 0;)
    REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatMonstersMaxLevel, REQUEST() REPLY())
MESSAGE(MCheatMonstersMaxRarity, REQUEST() REPLY())
MESSAGE(MCheatPlus, REQUEST() REPLY(std::vector<int> MIDs;))

// ---- Progress ----

MESSAGE(MCheatPlayerLevel, REQUEST(int Levels = 0;) REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatUserAlmostLevelUp, REQUEST() REPLY(std::vector<RewardData> Results;))
MESSAGE(MCheatNextChapter, REQUEST(bool LeaveLastNodeLocked = false;) REPLY())
MESSAGE(MCheatNextCavern, REQUEST(bool LeaveLastNodeLocked = false;) REPLY())
MESSAGE(MCheatAllCaverns, REQUEST() REPLY())
MESSAGE(MCheatUnlockNode, REQUEST(int NodeIndex = 0;) REPLY(std::vector<RewardData> BattleRewards; int NodeIndex = 0;))
MESSAGE(MCheatSkipBattle,
    REQUEST(
        std::string MonsterUIDs;
        std::vector<int> CompleteChallengeIDs;
        int BattleID = 0, NextBattleID = 0;
        BattleTier DifficultyTier = {};
        bool IsMainPathBattle = false;
        int UserDisplayedRating = 0;)
    REPLY(
        std::vector<RewardData> BattleRewards;
        int BattleID = 0, NextBattleID = 0;
        BattleTier DifficultyTier = {};
        bool IsMainPathBattle = false;
        int CurrentChapterIndex = 0, CurrentSubchapterIndex = 0, CurrentStoryBattleIndex = 0;
        std::vector<int> CompleteChallengeIDs;))

// ---- Arena ----

MESSAGE(MCheatPvP, REQUEST() REPLY(std::string Data;))
MESSAGE(MCheatPvPTrophies,
    REQUEST(int Trophies = 0;)
    REPLY(int Trophies = 0; unsigned CurrentLeaugePID = 0; std::vector<unsigned> ClaimMilestonePIDs;))
MESSAGE(MCheatAddSeasonTrophies,
    REQUEST(int SeasonTrophies = 0;)
    REPLY(int SeasonTrophies = 0; bool PlayFightInSeason = false; int LastDailyReceiveDay = 0;))
MESSAGE(MCheatAddFakeSeasonPlayers, REQUEST() REPLY())
MESSAGE(MPvPFindRegion, REQUEST() REPLY(std::string CountryCode;))

// ---- Quests and events ----

MESSAGE(MCheatQuestAlmostComplete, REQUEST(QuestGroupType Type = {};) REPLY())
MESSAGE(MCheatResetQuest, REQUEST(QuestGroupType Type = {};) REPLY())
MESSAGE(MCheatChallengeAlmostComplete, REQUEST(bool complete = false;) REPLY())
MESSAGE(MCheatResetChallengeEvents, REQUEST() REPLY())
MESSAGE(MCheatResetSeasonalEvents, REQUEST() REPLY())
MESSAGE(MCheatResetLoginCalendars, REQUEST() REPLY())

// ---- The whole player ----

MESSAGE(MCheatTime, REQUEST(int TimeToAdd = 0; bool Reset = false;) REPLY())
MESSAGE(MCheatCohort, REQUEST(std::string Cohort, CohortGroup;) REPLY(std::string Cohort, CohortGroup;))
MESSAGE(MCheatResetUser, REQUEST() REPLY())
MESSAGE(MCheatCacheCurrentSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
MESSAGE(MCheatLoadCachedSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
MESSAGE(MCheatDeleteCachedSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
MESSAGE(MCheatGetCachedSaveList, REQUEST(std::string Filter;) REPLY(std::string SaveNameList, Filter;))

// clang-format on

}  // namespace game
