/*
 * Declares message structs that change a player's possessions, creatures, progress, arena standing
 * and quests on demand, each pairing a request with a reply. CHEAT builds them all and gives each
 * a compile-time constant that marks it. Some replies return what changed, such as reward lists or
 * new progress indices; where REPLY is empty, the answer has no data, and changed records have to
 * reach the client in another way. Success starts as false in these replies, so a handler must set
 * it when the work is done. MCheatSkipBattle repeats the battle ids, tier and path flag in its
 * reply, which can therefore be handled without the request.
 */
#pragma once
// Requests from developers, most of which change a player's records. The server only handles them in the developers'
// version of the game: see devtools/developer_mode.h.

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

// An enum class declared without its enumerators is already a complete type with int underneath,
// so the requests below can hold it by value. The full definition must keep int, or the two
// declarations clash. A field set with {} holds the value 0, whichever enumerator that is, if
// there is one.
enum class QuestGroupType;
// The header for monster messages declares this too; repeating it is allowed, so both headers can
// be included together in either order.
enum class RuneType;

// Puts the constant in front of the other arguments, so it becomes a member of M itself and not of
// the nested request or reply: MCheatPlus::ForDevelopers is true, and no instance is needed to
// read it. The dots are needed because REQUEST and REPLY expand before MESSAGE is scanned, and
// commas between fields, as in "Currency = -1, Amount = -1", then count as separators; __VA_ARGS__
// joins the pieces again. Macros ignore namespaces, so CHEAT stays defined in whatever includes
// this header.
#define CHEAT(M, ...) MESSAGE(M, static constexpr bool ForDevelopers = true; __VA_ARGS__)

// clang-format off

// ---- Possessions ----

CHEAT(MCheatCurrency,
    REQUEST(bool Reset = false; int Currency = -1, Amount = -1, ObjectId = -1;)  // Currency -1: several kinds at once
    REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatAddManaStone, REQUEST(game::ElementType ElementType = {}; int Amount = 0;) REPLY(RewardData Result;))
CHEAT(MCheatRune,
    REQUEST(bool Reset = false; RuneType Type = {}; int Amount = 0;)
    REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatMedals, REQUEST(int Amount = 0;) REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatEggs, REQUEST() REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatIncubator, REQUEST() REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatPendingRewards, REQUEST() REPLY())
CHEAT(MCheatFinishDailySubscription,
    REQUEST(unsigned DailySubscriptionPID = 0;)
    REPLY(bool Success = false; unsigned RemovedDailySubscriptionPID = 0;))
CHEAT(MUserDeactivateBoosterCheat,
    REQUEST(unsigned BoosterPID = 0;)
    REPLY(unsigned BoosterPID = 0; bool Success = false;))

// ---- Creatures ----

CHEAT(MCheatAllMonsters, REQUEST(bool Bosses = false;) REPLY(std::vector<RewardData> Results; int Remaining = 0;))
CHEAT(MCheatMaterialMonsters,
    REQUEST(bool Quality = false;)
    REPLY(std::vector<RewardData> Results; int Remaining = 0;))
CHEAT(MCheatGetMonsters,
    ANONYMOUS_REQUEST(std::string Name; ContentRarity Rarity = {}; MonsterGrade Grade = {}; int Count = 0;)
    REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatMonstersMaxLevel, REQUEST() REPLY())
CHEAT(MCheatMonstersMaxRarity, REQUEST() REPLY())
CHEAT(MCheatPlus, REQUEST() REPLY(std::vector<int> MIDs;))

// ---- Progress ----

CHEAT(MCheatPlayerLevel, REQUEST(int Levels = 0;) REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatUserAlmostLevelUp, REQUEST() REPLY(std::vector<RewardData> Results;))
CHEAT(MCheatNextChapter, REQUEST(bool LeaveLastNodeLocked = false;) REPLY())
CHEAT(MCheatNextCavern, REQUEST(bool LeaveLastNodeLocked = false;) REPLY())
CHEAT(MCheatAllCaverns, REQUEST() REPLY())
CHEAT(MCheatUnlockNode, REQUEST(int NodeIndex = 0;) REPLY(std::vector<RewardData> BattleRewards; int NodeIndex = 0;))
CHEAT(MCheatSkipBattle,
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

CHEAT(MCheatPvP, REQUEST() REPLY(std::string Data;))
CHEAT(MCheatPvPTrophies,
    REQUEST(int Trophies = 0;)
    REPLY(int Trophies = 0; unsigned CurrentLeaugePID = 0; std::vector<unsigned> ClaimMilestonePIDs;))
CHEAT(MCheatAddSeasonTrophies,
    REQUEST(int SeasonTrophies = 0;)
    REPLY(int SeasonTrophies = 0; bool PlayFightInSeason = false; int LastDailyReceiveDay = 0;))
CHEAT(MCheatAddFakeSeasonPlayers, REQUEST() REPLY())
CHEAT(MPvPFindRegion, REQUEST() REPLY(std::string CountryCode;))

// ---- Quests and events ----

CHEAT(MCheatQuestAlmostComplete, REQUEST(QuestGroupType Type = {};) REPLY())
CHEAT(MCheatResetQuest, REQUEST(QuestGroupType Type = {};) REPLY())
CHEAT(MCheatChallengeAlmostComplete, REQUEST(bool complete = false;) REPLY())
CHEAT(MCheatResetChallengeEvents, REQUEST() REPLY())
CHEAT(MCheatResetSeasonalEvents, REQUEST() REPLY())
CHEAT(MCheatResetLoginCalendars, REQUEST() REPLY())

// ---- The whole player ----

CHEAT(MCheatTime, REQUEST(int TimeToAdd = 0; bool Reset = false;) REPLY())
CHEAT(MCheatCohort, REQUEST(std::string Cohort, CohortGroup;) REPLY(std::string Cohort, CohortGroup;))
CHEAT(MCheatResetUser, REQUEST() REPLY())
CHEAT(MCheatCacheCurrentSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
CHEAT(MCheatLoadCachedSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
CHEAT(MCheatDeleteCachedSave, REQUEST(std::string SaveId;) REPLY(bool Success = false;))
CHEAT(MCheatGetCachedSaveList, REQUEST(std::string Filter;) REPLY(std::string SaveNameList, Filter;))

// clang-format on

}  // namespace game
