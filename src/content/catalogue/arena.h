#pragma once
// The arena: its leagues, the rewards of a season, the trophy road, and invented opponents.

#include "content/catalogue/content_data_object.h"
#include "loot/reward_container.h"

namespace game {

// From the lowest to the highest.
DESCRIBED_ENUM(LeagueCategory, Training, BronzeI, BronzeII, BronzeIII, SilverI, SilverII, SilverIII, GoldI, GoldII,
               GoldIII, Champion)

class ContentLeagueData : public ContentDataObject {
public:
    std::string LeagueName;
    std::string LeagueCategory, FallbackLeagueCategory;  // this league; the league to which players can drop
    int MinTrophies = 0, MaxTrophies = 0;                // if the files give equal values: no upper limit
    int GoldVictory = 0, MaxDailyGold = 0;               // coins for a victory, and the most in a day
    int KeysVictory = 0, MaxDailyKeys = 0;
    float LostTrophiesMult = 0;                    // a defeat costs this share of the trophies at stake
    float MinSliderValue = 0, MaxSliderValue = 0;  // its range on the slider of the trophy road
    int RerollCost = 0;                            // price of another opponent
    int RoundsInFight = 0;
    int AICollectionLevel = 0;  // how well opponents play the board: a row of board/opponents.json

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

// Rewards for the ranks from MinRank to MaxRank, each day and at the end of the season. In a leaderboard, the last
// entry also applies to players without a rank.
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
    std::vector<LeagueCategory> Categories;  // the leagues whose players it ranks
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

// The former format of milestones. No table uses it any more.
class Legacy_ContentTrophyRoadData : public ContentDataObject {
public:
    int TrophiesRequired = 0;
    std::string Rewards;
    DESCRIBE(Legacy_ContentTrophyRoadData, base(ContentDataObject), fields(TrophiesRequired, Rewards))
};

// ---- Invented players ----

// The teams of an opponent, for up to three rounds. A team has a line for each creature, with its rarity, element and
// level: "Rare,Fire,12". The level only counts if the player has no team; otherwise it follows from the player's.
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

// Players for the top of the leaderboard. Nothing shows them yet.
class ContentLeaderboardPlayerData : public ContentDataObject {
public:
    std::string Avatar, League, Name, Region;
    int Trophies = 0;
    DESCRIBE(ContentLeaderboardPlayerData, base(ContentDataObject), fields(Avatar, League, Name, Region, Trophies))
};

// Tells on which continent a player's country is.
class ContentContinentsData : public ContentDataObject {
public:
    std::string Continent, CountryName, CountryCode;
    DESCRIBE(ContentContinentsData, base(ContentDataObject), fields(Continent, CountryName, CountryCode))
};

}  // namespace game
