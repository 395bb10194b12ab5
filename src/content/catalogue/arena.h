#pragma once
// The arena: its leagues, what a season pays, the trophy road, and opponents who are always there.

#include "content/catalogue/content_data_object.h"
#include "loot/reward_container.h"

namespace game {

// From the bottom up.
DESCRIBED_ENUM(LeagueCategory, Training, BronzeI, BronzeII, BronzeIII, SilverI, SilverII, SilverIII, GoldI, GoldII,
               GoldIII, Champion)

class ContentLeagueData : public ContentDataObject {
public:
    std::string LeagueName;
    std::string LeagueCategory, FallbackLeagueCategory;  // itself, and where its players start the next season
    int MinTrophies = 0, MaxTrophies = 0;                // equal in the files: without end
    int GoldVictory = 0, MaxDailyGold = 0;               // coins for a victory, as long as there are fewer that day
    int KeysVictory = 0, MaxDailyKeys = 0;
    float LostTrophiesMult = 0;
    float MinSliderValue = 0, MaxSliderValue = 0;  // its stretch of the trophy road
    int RerollCost = 0;                            // of other opponents
    int RoundsInFight = 0;
    int AICollectionLevel = 0;  // how well its players use the board: a row of board/opponents.json

    game::LeagueCategory GetLeagueCategory() const {
        return engine::ParseEnum(LeagueCategory, game::LeagueCategory::Training);
    }
    game::LeagueCategory GetFallbackLeagueCategory() const {
        return engine::ParseEnum(FallbackLeagueCategory, game::LeagueCategory::Training);
    }

    DESCRIBE(ContentLeagueData, base(ContentDataObject), after_read(OnAfterDeserialize),
             fields(GoldVictory, MaxDailyGold, KeysVictory, MaxDailyKeys, MinTrophies, MaxTrophies, LeagueName,
                    LostTrophiesMult, MinSliderValue, MaxSliderValue, LeagueCategory, FallbackLeagueCategory,
                    RerollCost, RoundsInFight, AICollectionLevel))

private:
    void OnAfterDeserialize() {
        if (MinTrophies == MaxTrophies) MaxTrophies = std::numeric_limits<int>::max();
    }
};

class ContentArenaSeasonData : public ContentDataObject {
public:
    double Duration = 0;  // seconds
    DESCRIBE(ContentArenaSeasonData, base(ContentDataObject), fields(Duration))
};

// What the ranks from one to another get, each day and at the end of the season.
struct RankReward {
    int MinRank = 0, MaxRank = 0;
    int DailyReward = 0;  // a ZXObjectType
    int DailyRewardAmount = 0;
    RewardContainer SeasonReward;
    DESCRIBE(RankReward, fields(MinRank, MaxRank, DailyReward, DailyRewardAmount, SeasonReward))
};

DESCRIBED_ENUM(SeasonLeaderboardCategory, Bronze, Silver, Gold, Champion)

class ContentSeasonLeaderboardData : public ContentDataObject {
public:
    game::SeasonLeaderboardCategory SeasonLeaderboardCategory{};
    std::vector<LeagueCategory> Categories;  // whose players it ranks
    std::vector<RankReward> RankRewards;
    DESCRIBE(ContentSeasonLeaderboardData, base(ContentDataObject),
             fields(SeasonLeaderboardCategory, Categories, RankRewards))
};

// A milestone of the trophy road.
class ContentTrophyRoadData : public ContentDataObject {
public:
    std::string PID_STR;
    int TrophiesRequired = 0;
    RewardContainer Rewards;
    DESCRIBE(ContentTrophyRoadData, base(ContentDataObject), fields(PID_STR, TrophiesRequired, Rewards))

protected:
    void OnPreProcess() override { TakePID(PID_STR); }
};

// How milestones were written before; no table has them any more.
class Legacy_ContentTrophyRoadData : public ContentDataObject {
public:
    int TrophiesRequired = 0;
    std::string Rewards;
    DESCRIBE(Legacy_ContentTrophyRoadData, base(ContentDataObject), fields(TrophiesRequired, Rewards))
};

// ---- Players who aren't there ----

// Teams to fight: a line for each creature, "Rare,Fire,12".
class ContentFakePlayerPvPData : public ContentDataObject {
public:
    int Trophies = 0;
    std::string TeamA, TeamB, TeamC;
    std::string ToString() const { return std::to_string(Trophies) + " " + TeamA + " " + TeamB + " " + TeamC; }
    DESCRIBE(ContentFakePlayerPvPData, base(ContentDataObject), fields(Trophies, TeamA, TeamB, TeamC))
};

class ContentFakePlayerProfileData : public ContentDataObject {
public:
    std::string Name, Region, Avatar;
    DESCRIBE(ContentFakePlayerProfileData, base(ContentDataObject), fields(Name, Region, Avatar))
};

// At the top of the leaderboard.
class ContentLeaderboardPlayerData : public ContentDataObject {
public:
    std::string Avatar, League, Name, Region;
    int Trophies = 0;
    DESCRIBE(ContentLeaderboardPlayerData, base(ContentDataObject), fields(Avatar, League, Name, Region, Trophies))
};

class ContentContinentsData : public ContentDataObject {
public:
    std::string Continent, CountryName, CountryCode;
    DESCRIBE(ContentContinentsData, base(ContentDataObject), fields(Continent, CountryName, CountryCode))
};

}  // namespace game
