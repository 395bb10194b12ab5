#pragma once
// Messages about battles on the map, and the teams and consumables for them.

#include <optional>

#include "content/catalogue/reward_data.h"
#include "content/types/board_event.h"
#include "core/messages/define.h"
#include "data/records/monster_token_progression.h"

namespace game {

enum class MedalQuality;

// clang-format off

MESSAGE(MBattleEnter,
    REQUEST(int BattleID = 0; BattleTier Difficulty = BattleTier::Normal;)
    REPLY(std::vector<RewardData> Results; std::vector<unsigned> AppliedBoostersInBattle;))

// With this seed, the server rolls the loot of a victory. The client rolls the same and can show it early, except that
// the server makes some of the creatures shiny.
MESSAGE(MBattleRewardSeed, REQUEST() REPLY(int RandomSeed = 0;))

MESSAGE(MBattleResult,  // only for victories on the map
    REQUEST(
        int BattleID = 0, NextBattleID = 0;
        BattleTier DifficultyTier = BattleTier::Normal;
        std::vector<int> CompleteChallengeIDs;
        ElementType TeamElement = ElementType::None, FriendlingElement = ElementType::None;
        MonsterCategory TeamCategory = MonsterCategory::None;
        std::vector<BoardEventWrapper> BoardEvents;
        std::vector<BattleScopeWrapper> DamageTracked;
        std::string MonsterUIDs;  // the team, joined with "|"
        std::vector<BlockType> BlocksDestroyedTypes;
        std::vector<int> BlocksDestroyedValues;  // how many blocks of each type
        bool RewardBonus = false;
        std::vector<unsigned> MonstersDefeated;
        MedalQuality MedalAchieved = {};
        int UserDisplayedRating = 0;
        bool Key = false;
        std::vector<unsigned> AppliedBoostersInBattle;)
    REPLY(
        bool Success = false;
        int CurrentChapterIndex = 0, CurrentSubchapterIndex = 0, CurrentStoryBattleIndex = 0;
        std::vector<RewardData> BattleRewards, CommonBattleRewards, CurrencyDecrements;
        std::optional<int> Keys;  // how many the player has now; some may have recharged during the request
        std::vector<int> CompleteChallengeIDs;
        std::string Quests;
        MedalQuality MedalAchieved = {};
        std::optional<game::MonsterTokenOnNode> MonsterTokenOnNode;
        bool CanGetMonsterTokenFromAd = false, CanDoubleManaStoneFromBooster = false;))

MESSAGE(MBattleDefeat,  // for defeats on the map
    REQUEST(
        ElementType FriendlingElement = ElementType::None;
        std::vector<BoardEventWrapper> BoardEvents;
        std::vector<BattleScopeWrapper> DamageTracked;
        std::vector<BlockType> BlocksDestroyedTypes;
        std::vector<int> BlocksDestroyedValues;))

MESSAGE(MBattleRaid,  // gives rewards of a battle without a fight, for a ticket
    REQUEST(int BattleID = 0; BattleTier DifficultyTier = BattleTier::Normal; int UserDisplayedRating = 0;)
    REPLY(
        std::vector<RewardData> CurrencyDecrements, CommonRewards, ChestRewards, LevelUpRewards;
        std::string Chest;
        bool UsedKey = false, Lucky = false;
        std::optional<game::MonsterTokenOnNode> MonsterTokenOnNode;))

MESSAGE(MBattleRewardAd,  // gives more rewards for watching an ad
    REQUEST(
        int BattleID = 0;
        BattleTier DifficultyTier = BattleTier::Normal;
        int UserDisplayedRating = 0;
        bool CanGetMonsterToken = false, CanDoubleManaStone = false;)
    REPLY(std::vector<RewardData> BattleAdRewards; bool Success = false;))

MESSAGE(MBattleChallenges,
    REQUEST(std::vector<int> ChallengeIDs, ChallengeValues;)
    REPLY(std::vector<int> ChallengeIDs; std::vector<std::string> Rewards; std::vector<int> RewardValues;))

MESSAGE(MReviveAttempt, REQUEST() REPLY(int ReviveCost = 0; std::vector<RewardData> Results;))

// ---- Teams and consumables ----

MESSAGE(MTeamUpdate, REQUEST(std::string Teams;))  // "|" between teams, "," between creatures
MESSAGE(MEquippedConsumables, REQUEST(std::vector<unsigned> ConsumablePIDs;))

// clang-format on

}  // namespace game
