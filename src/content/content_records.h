#pragma once
// Records of the content tables.

#include "content/content_layer.h"
#include "data/vocabulary.h"
#include "rewards/reward_container.h"

namespace game {

class ContentMonsterData : public ContentDataObject {
    DESCRIBE(ContentMonsterData, base(ContentDataObject))
};
class ContentTBDraftData : public ContentDataObject {
    DESCRIBE(ContentTBDraftData, base(ContentDataObject))
};
class ContentFactionData : public ContentDataObject {
    DESCRIBE(ContentFactionData, base(ContentDataObject))
};

class ContentAchievementData : public ContentDataObject {
public:
    int Threshold = 0;  // the progress that completes it
    DESCRIBE(ContentAchievementData, base(ContentDataObject), fields(Threshold))
};

// ---- What a player carries, and the gachas that give it ----

enum class GachaType { Daily, Premium, Faction, Weekly, Elemental };
DESCRIBE_ENUM(GachaType, Daily, Premium, Faction, Weekly, Elemental)

class ContentGachaData : public ContentDataObject {
public:
    GachaType Type = GachaType::Daily;
    DESCRIBE(ContentGachaData, base(ContentDataObject), fields(Type))
};

class ContentBoosterData : public ContentDataObject {
public:
    BoosterType Type = BoosterType::None;
    double TimeInSeconds = 0;
    DESCRIBE(ContentBoosterData, base(ContentDataObject), fields(Type, TimeInSeconds))
};

enum class RuneType {
    Invalid,
    Health,
    Power,
    Class,
    RuneSpecialCharge,
    RuneHealingSpawn,
    RuneSpecialEffect,
    RuneElementSpawn,
    All
};
DESCRIBE_ENUM(RuneType, Invalid, Health, Power, Class, RuneSpecialCharge, RuneHealingSpawn, RuneSpecialEffect,
              RuneElementSpawn, All)

class ContentRuneData : public ContentDataObject {
public:
    RuneType _Type = RuneType::Invalid;
    ContentRarity Rarity = ContentRarity::Common;

    static unsigned GetRunePID(RuneType type, ContentRarity rarity) {  // 0 when there is none
        for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
            if (rune->_Type == type && rune->Rarity == rarity) return pid;
        return 0;
    }

    DESCRIBE(ContentRuneData, base(ContentDataObject))
};

// ---- The arena ----

// From the bottom up.
enum class LeagueCategory {
    Training,
    BronzeI,
    BronzeII,
    BronzeIII,
    SilverI,
    SilverII,
    SilverIII,
    GoldI,
    GoldII,
    GoldIII,
    Champion
};
DESCRIBE_ENUM(LeagueCategory, Training, BronzeI, BronzeII, BronzeIII, SilverI, SilverII, SilverIII, GoldI, GoldII,
              GoldIII, Champion)

class ContentLeagueData : public ContentDataObject {
public:
    int MinTrophies = 0, MaxTrophies = 0;
    int MaxDailyKeys = 0;
    int RerollCost = 0;  // of other opponents
    int RoundsInFight = 0;
    std::string LeagueCategory, FallbackLeagueCategory;  // itself, and where its players start the next season

    game::LeagueCategory GetLeagueCategory() const {
        return engine::ParseEnum(LeagueCategory, LeagueCategory::Training);
    }
    game::LeagueCategory GetFallbackLeagueCategory() const {
        return engine::ParseEnum(FallbackLeagueCategory, LeagueCategory::Training);
    }

    DESCRIBE(ContentLeagueData, base(ContentDataObject),
             fields(MinTrophies, MaxTrophies, MaxDailyKeys, RerollCost, RoundsInFight, LeagueCategory,
                    FallbackLeagueCategory))
};

class ContentTrophyRoadData : public ContentDataObject {
public:
    int TrophiesRequired = 0;
    RewardContainer Rewards;
    DESCRIBE(ContentTrophyRoadData, base(ContentDataObject), fields(TrophiesRequired, Rewards))
};

// What the ranks from one to another get, each day and at the end of the season.
struct RankReward {
    int MinRank = 0, MaxRank = 0;
    int DailyReward = 0;  // a ZXObjectType
    int DailyRewardAmount = 0;
    RewardContainer SeasonReward;
    DESCRIBE(RankReward, fields(MinRank, MaxRank, DailyReward, DailyRewardAmount, SeasonReward))
};

class ContentSeasonLeaderboardData : public ContentDataObject {
public:
    std::vector<LeagueCategory> Categories;  // whose players it ranks
    std::vector<RankReward> RankRewards;
    DESCRIBE(ContentSeasonLeaderboardData, base(ContentDataObject), fields(Categories, RankRewards))
};

}  // namespace game
