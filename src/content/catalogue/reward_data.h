#pragma once
// Something that the player gets, or pays if the quantity is negative: coins, keys, a creature, experience. Loot tables
// and reward texts turn into lists of these, which the server applies and sends to the client.

#include <string>

#include "content/types/vocabulary.h"
#include "engine/data/describe.h"

namespace game {

// Where a reward came from. Records store the number, so the order must not change.
enum class RewardSourceType {
    Invalid,
    Shop,
    Collection,
    Gacha,
    CurrencyConversion,
    LevelUp,
    Battle,
    LoginEvent,
    Achievement,
    Fusion,
    Evolution,
    Challenge,
    Revive,
    DailyBonus,
    Quest,
    Set,
    Cheats,
    System,
    MonsterLevelUp,
    MonsterUpgrade,
    MonsterConversion,
    MonsterEquip,
    MonsterIncubate,
    Crafting,
    MonsterEnlist,
    ResourceGenerator,
    FactionSeason,
    Founder,
    TeamBuilding,
    Bundle,
    BattleAd,
    Raid,
    DailyShop,
    Stash,
    Arena,
    CalendarLogin,
    TeamBuildingChallenge,
    TeamBuildingDraft,
    EggShop,
    MonsterSummon,
    DailyQuest,
    WeeklyQuest,
    SeasonalEvent,
    WelcomeBack,
    Booster,
    BoosterBundle,
    ChallengeEvent,
    SeasonalLeaderboard,
    PendingDailySeasonReward,
    DailySeasonRewardOnEndTime,
    SellEgg,
    KeyRegenerate,
    WildMonsterSummon,
    EnablePushNotification,
    DailySubscription,
    RerollPlayer
};

struct RewardData {
    int RewardType = 0;  // a ZXObjectType; rewards of type -1 are ignored
    int Quantity = 0;
    unsigned ObjectId = 0;  // which object of that type
    // Seconds; the first two are server time. A pending reward that the player hasn't collected by ExpirationTime is
    // in the stash from then until RemovalTotal().
    double ExpirationTime = 0, RemovalTime = 0, RemovalSpan = 0;
    std::string RewardMetaData;
    RewardSourceType TrackingSource = RewardSourceType::Invalid;
    std::string TrackingSourceData;

    bool HasBeenMerged = false;  // already counted in another reward; this field and the next one aren't stored
    BoosterType AppliedBoosterType = BoosterType::None;

    bool IsExpired() const;
    double RemovalTotal() const { return RemovalTime + RemovalSpan; }  // 0: never removed
    bool IsToBeRemoved() const;
    RewardData Clone() const {
        RewardData copy = *this;
        copy.HasBeenMerged = false;
        return copy;
    }

    DESCRIBE(RewardData, required(RewardType), required(Quantity), required(ObjectId), required(ExpirationTime),
             fields(RemovalTime, RemovalSpan), required(RewardMetaData), required(TrackingSource),
             required(TrackingSourceData))
};

}  // namespace game
